/*
 * Checks how a quantity is told in a larger unit and a remainder: unitFormat names both units in
 * each case, while stockText may stay with the main unit.
 */
import { expect, test } from 'vitest'
import { stockText, unitFormat } from './units'

test.each([
  [25, '2箱1个'],
  ['24', '2箱0个'],
  [0, '0箱0个'],
  [0.3, '0箱0个'],
  [-25, '-2箱-1个'],
])('%s 个 over 箱 of 12 is %s', (quantity, text) => {
  const units = [
    { unitName: '个', ratio: '1', isMain: 1 },
    { unitName: '箱', ratio: 12, isMain: 0 },
  ]
  expect(unitFormat(quantity, units)).toBe(text)
})

// 25 over 12 splits into 2 and 1; a fraction in the count or in the ratio keeps the main unit.
test.each([
  [25, '12', '2箱1公斤'],
  [12.5, '12', '12.5公斤'],
  [4, '2.5', '4公斤'],
])('%s 公斤 in stock, where a 箱 holds %s, are told as %s', (count, ratio, text) => {
  const sysProductUnitList = [
    { unitName: '公斤', ratio: 1, isMain: 1 },
    { unitName: '箱', ratio, isMain: 0 },
  ]
  expect(stockText(count, { unitName: '公斤', sysProductUnitList })).toBe(text)
})
