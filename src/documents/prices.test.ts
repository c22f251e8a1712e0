// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import type { Custom } from '@/common/trade/partners'
import { storage } from '@/shell/storage'
import type { OpenDocument } from './document'
import { cart } from './kinds/sale/cart'
import { firstPrice, offeredPrices } from './prices'

vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => storage.clear())

/**
 * The two rates differ so that a result shows which one was used: 90 percent of the wholesale 10
 * is 9, while 85 would give 8.5.
 */
const member = { gradeStatus: 0, precent: 85, pfPrecent: 90 } as Custom

test.each([
  ['everything to the main account', 1, null, member, cart.prices!],
  [
    'no member prices once the grade is stopped',
    1,
    null,
    { ...member, gradeStatus: 1 },
    ['lastPrice', 'pfPrice', 'salePrice', 'lowerPrice'],
  ],
  [
    'nothing that comes from a hidden price',
    0,
    '010100000',
    member,
    ['lastPrice', 'salePrice', 'vipSalePrice'],
  ],
])('offers %s', (_, isAdmin, pricePerm, custom, names) => {
  storage.set('isAdmin', isAdmin)
  storage.set('pricePerm', pricePerm)
  // toEqual compares the order too, so the offered names must keep the sequence of cart.prices.
  expect(offeredPrices(cart.prices!, custom)).toEqual(names)
})

// Of '10.00~20.00' the first number counts, and 90 percent of it is 9. Where pfPrice is hidden the
// result is null, although lowerPrice and buyPrice are still there: no other price takes its
// place.
test.each([
  ['a customer', {}, null, 10],
  ['a member, at his price', {}, member, 9],
  ['of several sizes, the first price', { pfPrice: '10.00~20.00' }, member, 9],
  ['no price that is hidden', { pfPrice: null, salePrice: null }, member, null],
])('the goods list shows %s', (_, prices, customer, price) => {
  const goods = { pfPrice: 10, salePrice: 12, lowerPrice: 8, buyPrice: 5, ...prices }
  const doc = { terms: { begins: 'pfPrice', customer } } as OpenDocument
  expect(firstPrice(goods, doc)).toBe(price)
})
