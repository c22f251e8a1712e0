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
  const missing = opened.filter(route => !existsSync(`src/${route}.vue`) && !toCome.includes(route))
  expect([...new Set(missing)]).toEqual([])
})
