import { expect, test } from 'vitest'
import { findMaxValueIndex } from './gifts'
import { sortList } from './specifications'
import { unitFormat } from './units'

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

test('specifications: signs, Chinese by sound, letters, numbers by value', () => {
  const texts = ['10寸', 'XL', '2寸', '红', '（大）', '黑', 'M', '']
  const sorted = sortList(texts.map(specification => ({ specification })))
  expect(sorted.map(sku => sku.specification)).toEqual(['（大）', '', '黑', '红', 'M', 'XL', '2寸', '10寸'])
})

test.each([
  [[4, 6, 6], 1],
  [[0, 0], -1],
])('of gift tiers that give %s the winner is %i', (totals, winner) => {
  const tiers = totals.map(total => ({
    numCount: 12,
    giftCount: 10,
    giftProductList: [{ giftCount: total }],
  }))
  expect(findMaxValueIndex(tiers)).toBe(winner)
})
