/*
 * Pins down what becomes of a line when its amount is typed or the line is copied as a gift. A
 * line built by testLine goes through setAmt or copyOf, and price, fullPrice and discount are then
 * read back from it. setAmt writes a decision and a discount to the line, so amounts typed one
 * after another build on what the earlier ones left there.
 */
import { expect, test } from 'vitest'
import { takenOff } from '../money'
import { testLine } from '../testLine'
import { copyOf, setAmt } from './edits'

const doc = { terms: { begins: 'pfPrice', takesLast: true, hasDiscounts: true } } as const

test.each([
  ['the price follows', { count: 3 }, 3.33, undefined],
  ['nothing can follow from no pieces', { count: 0 }, 5, undefined],
  ['a rate follows too', { count: 2, price: 20, doc }, 5, 25],
  ['or an amount off', { count: 2, price: 20, discount: { value: 0, by: 'amount' }, doc }, 5, 15],
  ['to the cent', { count: 0.03, price: 1000, doc }, 333.33, 33.333],
  [
    'off the last price before its discount',
    { price: undefined, lastPrice: 16, lastDiscount: 4, count: 2, doc },
    5,
    25,
  ],
  [
    'more than the full price is a new one',
    { count: 1, price: 8, discount: { value: 90, by: 'rate' } },
    10,
    undefined,
  ],
  ['no rate of nothing', { count: 2, price: 0, doc }, 5, undefined],
] as const)('an amount of 10 is typed: %s', (_, given, price, discount) => {
  // The 5 gives way to the price of a row, even to an undefined one, which lets the last price
  // count: 16 + 4 is 20 in full, and 10 for 2 pieces is 5, a rate of 25. With no pieces setAmt
  // returns early, so 5 stays.
  const typed = testLine({ price: 5, ...given })
  setAmt(typed, 10)
  expect([typed.price, typed.discount?.value]).toEqual([price, discount])
})

test('an amount stays as typed below what the customer paid last, and for the next customer', () => {
  const typed = testLine({ doc, pfPrice: 100, lastPrice: 81, lastDiscount: 19 })
  setAmt(typed, 75)
  expect(typed.price).toBe(75)
  typed.lastPrice = null
  expect(typed.price).toBe(75)
  typed.discount = { value: 90, by: 'rate' }
  expect(typed.price).toBe(90)
})

test('an amount that is too high for a moment leaves no full price behind', () => {
  const typed = testLine({ doc, count: 3, lastPrice: 90, lastDiscount: 10 })
  // 2700 makes 900 each, above the full 100, so it becomes the price and keeps the decision before
  // it. The next 270 takes that decision up again: 90 of 100.
  for (const amount of ['2', '27', '270', '2700', '270']) setAmt(typed, amount)
  const costs = () => [typed.fullPrice, typed.discount?.value, typed.price]
  expect(costs()).toEqual([100, 90, 90])
  setAmt(typed, 360)
  // A discount typed on the new 120 makes it stay: 180 is then 60 each, 50 percent of 120 and not
  // 60 percent of 100.
  typed.discount = { value: 90, by: 'rate' }
  setAmt(typed, 180)
  expect(costs()).toEqual([120, 50, 60])
})

test('a gift is the same goods at no price, with a batch and serial numbers still to choose', () => {
  const sold = testLine({
    doc,
    count: 2,
    price: 20,
    discount: { value: 90, by: 'rate' },
    batch: { expiryId: 'b', expiryNo: 'B1', validDayNum: 180 },
    serials: ['1', '2'],
    remark: '易碎',
    most: 2,
    sends: { offerDetailId: '7' },
  })
  const gift = copyOf(sold, 'gift')
  expect(gift).toMatchObject({ giftFlag: 1, count: 2, price: 0, priceFrom: null, remark: '易碎' })
  expect([gift.batch, gift.serials, gift.discount, gift.validDayNum]).toEqual([null, null, null, 180])
  expect(gift).not.toMatchObject({ sends: { offerDetailId: '7' } })
  expect(gift.id).not.toBe(sold.id)
  expect([takenOff(sold), takenOff(gift)]).toEqual([2, 20])
})
