/*
 * Gathers the page components by file path, loaded at once.
 */
import type { Component } from 'vue'

type PageFile = { default: Component }

/** All pages, each at its route. */
export const files = import.meta.glob<PageFile>(
  ['/src/pages/**/*.vue', '!/src/pages/dev/**', '!/src/pages/login/index.vue'],
  { eager: true },
)
// These come as loaders; the top-level await holds importers back until they are in.
if (import.meta.env.DEV)
  for (const [path, load] of Object.entries(import.meta.glob<PageFile>('/src/pages/dev/*.vue')))
    files[path] = await load()
