/*
 * Searches the sources for quoted page paths and checks that each one exists under src as a page
 * or a folder.
 */
import { existsSync, globSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

test('every route that the app opens leads to a page', () => {
  const files = globSync('src/**/*.{ts,vue}').filter(file => !/test(ing)?\.ts$/.test(file))
  const opened = files.flatMap(file =>
    [...readFileSync(file, 'utf8').matchAll(/['"`]\/?(pages\/[\w/]+)['"`?]/g)].map(([, route]) => route!),
  )
  // A pattern that matched nothing would let the check below pass on an empty list.
  expect(opened.length).toBeGreaterThan(100)
  // Or to a folder, whose pages are named where they are opened.
  const missing = opened.filter(route => !existsSync(`src/${route}.vue`) && !existsSync(`src/${route}`))
  expect([...new Set(missing)]).toEqual([])
})
