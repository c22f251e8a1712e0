/*
 * Checks the arithmetic and list helpers behind goods lines with literal input, so nothing needs
 * to be mocked or reset between the cases.
 */
import { expect, test } from 'vitest'
import { findMaxValueIndex } from './gifts'
import { mergeArrays, removeByValue } from './lists'
import { sortList } from './specifications'
import { unitFormat } from './units'

test.each([
  [25, '2箱1个'],
  ['24', '2箱0个'],
  [0, '0箱0个'],
  [0.3, '0箱0个'],
  [-25, '-2箱-1个'],
])('%s 个 over 箱 of 12 is %s', (quantity, text) => {
  // The smaller unit stands first on purpose: the result must come from sorting by ratio, which
  // may be text or number.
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

test('picking a product anew replaces its lines and keeps those of others', () => {
  const line = (productId: string, setCount: number | string) => ({ productId, setCount })
  const kept = line('tea', 1)
  const lines = [line('cup', 5), kept, line('pot', '0.00')]
  const picked = [line('cup', 2), line('cup', 0)]
  // The picked line with count 0 is dropped, and so is the pot, whose '0.00' equals zero as a
  // number.
  expect(mergeArrays(picked, lines, 'cup')).toEqual([picked[0], kept])
  // The text '5' matches the number 5; 7 matches nothing and must leave the list alone, so three
  // lines become two.
  removeByValue(lines, 'setCount', '5')
  removeByValue(lines, 'setCount', 7)
  expect(lines).toHaveLength(2)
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
  // On a tie of 6 the earlier tier wins; when no tier gives anything, the answer is -1.
  expect(findMaxValueIndex(tiers)).toBe(winner)
})
