/*
 * Checks the money arithmetic of a bill with worked numbers, from the amounts of a line through
 * both kinds of discount to what is due. Each case passes its own input to functions that return
 * new values, so the order of the tests does not matter.
 */
import { expect, test } from 'vitest'
import { billDiscount, discountIn, lineAmounts, priceFromAmount, settlement, totals } from './money'
import { testLine } from './testLine'

const line = (count: string | number, price: string | number, taxRate = 0) =>
  testLine({ count, price, taxRate })

// 1.005 is stored as slightly less in binary, so plain number rounding would give 1 instead of
// 1.01.
test.each([
  ['with tax', line(2, 10.5, 13), { amt: 21, taxAmt: 2.73, realAmt: 23.73 }],
  ['rounded at each step', line(3, 9.99, 13), { amt: 29.97, taxAmt: 3.9, realAmt: 33.87 }],
  ['half a cent goes up, on the decimal value', line(1, 1.005), { amt: 1.01 }],
  ['an emptied field counts as 0', line('', '12.', 0), { amt: 0 }],
])('the amounts of a line: %s', (_, given, amounts) => {
  expect(lineAmounts(given)).toMatchObject(amounts)
})

test('totals add up what the lines show, gifts and all units', () => {
  // The tax of 3.9 comes from the first line alone: 29.97 + 0.1 + 0.2 + 3.9 = 34.17.
  expect(totals([line(3, 9.99, 13), line(0.1, 1), line(0.2, 1), line(1, 0)])).toEqual({
    amt: 30.27,
    realAmt: 34.17,
    count: 4.3,
  })
})

test.each([
  [120.6, 108.54, [90, 12.06]],
  [100, 100, [100, 0]],
  [0, 0, [100, 0]],
])('a rate and an amount tell the same discount: %d for %d', (fullPrice, price, told) => {
  // A full price of 0 gives the rate 100, as there is nothing to divide by.
  expect((['rate', 'amount'] as const).map(by => discountIn(by, { fullPrice, price }))).toEqual(told)
})

test('what was typed of the whole-bill discount holds, and the other follows the goods', () => {
  const rate = { typed: 'discountRate', discountRate: 90, discountAmt: 0 } as const
  const amount = { typed: 'discountAmt', discountRate: 100, discountAmt: 50 } as const
  expect(billDiscount(200, rate)).toMatchObject({ discountAmt: '20.00' })
  expect(billDiscount(300, rate)).toMatchObject({ discountAmt: '30.00' })
  // 150 of 200 is still paid, hence 75.
  expect(billDiscount(200, amount)).toMatchObject({ discountRate: '75.00' })
  expect(billDiscount(0, amount)).toMatchObject({ discountRate: '100.00' })
})

test.each([
  ['five woks less 300, then one alone', 104.8, { typed: 'discountAmt', discountAmt: 300 }, [0, 104.8]],
  ['a rate above 100', 100, { typed: 'discountRate', discountRate: 186 }, [100, 0]],
  ['an emptied rate', 100, { typed: 'discountRate', discountRate: '' }, [100, 0]],
  ['an emptied amount', 100, { typed: 'discountAmt', discountAmt: '' }, [100, 0]],
] as const)('a discount is never a surcharge: %s', (_, goodsAmt, typed, expected) => {
  const { discountRate, discountAmt } = billDiscount(goodsAmt, {
    discountRate: 100,
    discountAmt: 0,
    ...typed,
  })
  // The side that follows is text with two decimals, the typed one a number; `Number` lets both
  // compare.
  expect([Number(discountRate), Number(discountAmt)]).toEqual(expected)
})

test('what is due, and a price from an amount', () => {
  // 180 + 12.345 = 192.345, and the half cent goes up.
  expect(settlement({ goodsAmt: 200, discountAmt: '20.00', otherFee: '12.345' })).toEqual({
    discounted: 180,
    due: 192.35,
  })
  expect(priceFromAmount(10, 3)).toBe(3.33)
  expect(priceFromAmount(10, '')).toBeNull()
})
