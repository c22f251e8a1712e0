import { expect, test } from 'vitest'
import { copyOf, setAmt, setDiscount } from './edits'
import { takenOff } from '../money'
import { testLine } from '../testLine'

test.each([
  ['a rate', { by: 'rate', value: 85 }, 17],
  ['an amount off', { by: 'amount', value: 3 }, 17],
  ['a rate read as an amount: no price is below nothing', { by: 'amount' }, 0],
  ['another price before it', { base: 9.99, value: 33 }, 3.3],
  ['an emptied field changes no price', { value: '' }, 18],
  ['a rate above 100 is no surcharge', { value: 132 }, 20],
] as const)('a discount of a line: %s', (_, change, price) => {
  const discounted = testLine({ price: 18, discount: { base: 20, value: 90, by: 'rate' } })
  setDiscount(discounted, change)
  expect(discounted.price).toBe(price)
})

test('a discount takes off what lies between both prices, and nothing where the first one was emptied', () => {
  const line = testLine({ price: 18, discount: { base: 20, value: 90, by: 'rate' } })
  expect(takenOff(line)).toBe(2)
  setDiscount(line, { base: '' })
  expect([line.price, takenOff(line)]).toEqual([18, 0])
})

test.each([
  ['the price follows', { count: 3 }, 3.33, undefined],
  ['nothing can follow from no pieces', { count: 0 }, 5, undefined],
  ['a rate follows too', { count: 2, discount: { base: 20, value: 100, by: 'rate' } }, 5, 25],
  ['or an amount off', { count: 2, discount: { base: 20, value: 0, by: 'amount' } }, 5, 15],
  [
    'more than the list price is a new one',
    { count: 1, discount: { base: 8, value: 90, by: 'rate' } },
    10,
    100,
  ],
  ['no rate of nothing', { count: 2, discount: { base: 0, value: 100, by: 'rate' } }, 5, 100],
] as const)('an amount of 10 is typed: %s', (_, given, price, discount) => {
  const typed = testLine({ price: 5, ...given })
  setAmt(typed, 10)
  expect([typed.price, typed.discount?.value]).toEqual([price, discount])
})

test('a gift is the same goods at no price, with a batch and serial numbers still to choose', () => {
  const sold = testLine({
    count: 2,
    price: 18,
    priceFrom: 'pfPrice',
    discount: { base: 20, value: 90, by: 'rate' },
    batch: { expiryId: 'b', expiryNo: 'B1', validDayNum: 180 },
    serials: ['1', '2'],
    remark: '易碎',
    most: 2,
    sends: { offerDetailId: '7' },
  })
  const gift = copyOf(sold, 'gift')
  expect(gift).toMatchObject({ giftFlag: 1, count: 2, price: 0, priceFrom: null, remark: '易碎' })
  expect([gift.batch, gift.serials, gift.discount?.value, gift.validDayNum]).toEqual([null, null, 0, 180])
  expect(gift).not.toMatchObject({ sends: { offerDetailId: '7' } })
  expect(gift.id).not.toBe(sold.id)
  expect(sold.discount?.value).toBe(90)
})
