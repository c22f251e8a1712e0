/*
 * Runs the rules of a combo on one small example: what its tiers give, why it cannot be taken yet,
 * and how its lines get into a document. `taken` turns a text such as "12 水, 3 伞" into lines, the
 * functions of combo.ts work on these, and `told` turns lines back into such a text, so that one
 * string shows both counts and order. Each call of `combo` builds new objects, and a test replaces
 * the fields whose rule it is about.
 */
import { expect, test } from 'vitest'
import { testLine } from '../testLine'
import { comboProblem, combosOf, giftTiers, givenParts, putCombo, type Combo } from './combo'

/**
 * `taken` names no unit, so its lines match these rows in `linesOf` only while 'u' is the unit
 * that `testLine` gives.
 */
const row = (productId: string) => ({
  productId,
  skuId: productId,
  productName: productId,
  productUnitId: 'u',
  unitName: '瓶',
  comboPrice: 0,
  remark: null,
})
/** Water at 2.50, of which 6 have to be taken, and tea at 4.00; the first tier gives a cup, the second 3 umbrellas. */
const combo = (fields: Partial<Combo> = {}): Combo => ({
  comboId: 'c',
  name: '夏',
  giftType: 1,
  giftRule: 1,
  productList: [
    { ...row('水'), comboCount: 6, comboPrice: 2.5 },
    { ...row('茶'), comboCount: 0, comboPrice: 4 },
  ],
  giftList: [
    { giftId: 'a', giftCount: 5, giftAmount: 100 },
    { giftId: 'b', giftCount: 10, giftAmount: 200 },
  ],
  giftProductList: [
    { ...row('杯'), giftId: 'a', giftCount: 1 },
    { ...row('伞'), giftId: 'b', giftCount: 3 },
  ],
  ...fields,
})
const tierOf: Record<string, string> = { 杯: 'a', 伞: 'b' }
const priceOf: Record<string, number> = { 水: 2.5, 茶: 4 }
/** "12 水, 3 伞" */
const taken = (text: string) =>
  text
    .split(', ')
    .filter(Boolean)
    .map(part => {
      const [count, name] = part.split(' ') as [string, string]
      // Goods need null here, not undefined: `linesOf` compares strictly with null for a row
      // without a tier.
      const giftId = tierOf[name] ?? null
      return testLine({
        productId: name,
        skuId: name,
        productName: name,
        count: Number(count),
        price: priceOf[name] ?? 0,
        giftFlag: giftId ? 1 : 0,
        combo: { comboId: 'c', name: '夏', giftId },
      })
    })
const told = (lines: { productName: string; count?: unknown }[]) =>
  lines.map(({ count, productName }) => `${count} ${productName}`).join(', ')

// At 15 goods the first tier gives 3 × 1 and the second 1 × 3: on a tie the earlier tier wins. At
// 25 it is 5 against 2 × 3 = 6.
test.each([
  [4, '', ''],
  [9, '1 杯', '1 杯'],
  [12, '3 伞', '2 杯, 3 伞'],
  [15, '3 杯', '3 杯, 3 伞'],
  [25, '6 伞', '5 杯, 6 伞'],
])('%i goods earn "%s" where only the best tier gives, "%s" where every one does', (count, best, every) => {
  const earned = (giftRule: number) =>
    giftTiers(combo({ giftRule }), taken(`${count} 水`))
      .flatMap(({ isReached, gifts }) => (isReached ? gifts : []))
      .map(gift => `${gift.most} ${gift.productName}`)
      .join(', ')
  expect([earned(1), earned(2)]).toEqual([best, every])
})

// 450 holds 200 twice, yet it earns 5 umbrellas and not 10.
test.each([
  [99.99, '', ''],
  [100, '2 杯', '2 杯'],
  [450, '5 伞', '2 杯, 5 伞'],
])('goods for %d earn "%s" or "%s", once', (price, best, every) => {
  const [cup, umbrella] = combo().giftProductList!
  const giftProductList = [
    { ...cup!, giftCount: 2 },
    { ...umbrella!, giftCount: 5 },
  ]
  const goods = taken('1 水').map(line => ({ ...line, price }))
  const earned = (giftRule: number) =>
    giftTiers(combo({ giftType: 2, giftRule, giftProductList }), goods)
      .flatMap(({ isReached, gifts }) => (isReached ? gifts : []))
      .map(gift => `${gift.most} ${gift.productName}`)
      .join(', ')
  expect([earned(1), earned(2)]).toEqual([best, every])
})

// 12 tea are enough for both tiers but leave the water below its 6. At 12 water only umbrellas are
// earned, so a cup neither counts as a gift nor stands in the way.
test.each([
  ['', '请添加本品数量'],
  ['5 水', '起订量未达标'],
  ['12 茶', '起订量未达标'],
  ['6 水', '请添加赠品数量'],
  ['12 水, 1 杯', '请添加赠品数量'],
  ['12 水, 2 伞', '赠品数量未选完'],
  ['12 水, 4 伞', '赠品数量未选完'],
  ['12 水, 3 伞, 1 杯', undefined],
])('of "%s" the user is told %s', (parts, problem) => {
  expect(comboProblem(combo(), taken(parts))).toBe(problem)
})

test('each gift has an allowance of its own, and a combo without tiers gives none', () => {
  const two = { ...combo().giftProductList![1]!, giftId: 'a' }
  const mixed = combo({
    giftList: combo().giftList!.slice(0, 1),
    giftProductList: [combo().giftProductList![0]!, two],
  })
  // 2 cups and 2 umbrellas add up to the 4 gifts that are due, 1 and 3, so comparing sums alone
  // would let them pass.
  const parts = taken('6 水, 2 杯, 2 伞').map(line =>
    line.combo!.giftId ? { ...line, combo: { ...line.combo!, giftId: 'a' } } : line,
  )
  expect(comboProblem(mixed, parts)).toBe('赠品数量未选完')
  expect(comboProblem(combo({ giftList: null, giftProductList: null }), taken('6 水'))).toBeUndefined()
})

test('a changed combo keeps its place, its gifts stand last, and those that are not earned stay behind', () => {
  const [first, last] = ['面', '米'].map(productName => testLine({ productName }))
  const lines = [first!, ...taken('12 水, 3 伞'), last!]
  // 7 water reach the first tier once and the second not at all, so the umbrellas drop out. The
  // order comes from the combo's own lists, not from this text.
  const changed = putCombo(lines, 'c', givenParts(combo(), taken('1 杯, 3 伞, 7 水')))
  expect(told(changed)).toBe('1 面, 7 水, 1 杯, 1 米')
  expect(combosOf(changed)).toMatchObject([{ comboId: 'c', goods: [{ count: 7 }], gifts: [{ count: 1 }] }])
  expect(told(putCombo(changed, 'c', []))).toBe('1 面, 1 米')
  expect(told(putCombo([first!], 'c', taken('1 茶')))).toBe('1 面, 1 茶')
})
