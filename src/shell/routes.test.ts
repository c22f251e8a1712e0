import { existsSync, globSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/** Pages that the app opens already and that are still to be written, folder by folder; a line goes when they are there. */
const toCome = readFileSync('src/shell/pagesToCome.txt', 'utf8')
  .split('\n')
  .flatMap(line => {
    const [folder, ...names] = line.split(' ')
    return names.map(name => `pages/${folder}/${name}`)
  })

test('every route that the app opens leads to a page, or to one that is to come', () => {
  const files = globSync('src/**/*.{ts,vue}').filter(file => !/test(ing)?\.ts$/.test(file))
  const opened = files.flatMap(file =>
    [...readFileSync(file, 'utf8').matchAll(/['"`]\/?(pages\/[\w/]+)['"`?]/g)].map(([, route]) => route!),
  )
  expect(opened.length).toBeGreaterThan(100)
  // Or to a folder, whose pages are named where they are opened.
  const isThere = (route: string) => existsSync(`src/${route}.vue`) || existsSync(`src/${route}`)
  const missing = opened.filter(route => !isThere(route) && !toCome.includes(route))
  expect([...new Set(missing)]).toEqual([])
  expect(toCome.filter(isThere)).toEqual([])
})
