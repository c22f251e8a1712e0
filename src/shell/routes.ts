import type { Component } from 'vue'

export type PageFile = { default: Component }

/**
 * All pages, each a file of its own at its route that comes when the page is first opened. The table grows with the
 * app, so it comes after the start.
 */
export const files = import.meta.glob<PageFile>([
  '/src/pages/**/*.vue',
  '!/src/pages/dev/**',
  '!/src/pages/login/index.vue',
])
if (import.meta.env.DEV) Object.assign(files, import.meta.glob('/src/pages/dev/*.vue'))
