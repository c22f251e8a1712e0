// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import type { Custom } from '@/common/trade/partners'
import { storage } from '@/shell/storage'
import { newDocument } from './document'
import { sale } from './kinds/sale'
import { forgetSource, offeredPrices, priceNames, priceOf, startPrice, type PriceName } from './prices'
import { testLine } from './testLine'

vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => storage.clear())

const member = { gradeStatus: 0, precent: 85, pfPrecent: 90 } as Custom

test.each([
  ['wholesale', 0, { pfPrice: 8, salePrice: 10 }, [8, 'pfPrice']],
  ['wholesale, with a retail price alone', 0, { pfPrice: 0, salePrice: 10 }, [10, 'salePrice']],
  ['retail, with a wholesale price alone', 1, { pfPrice: '8', salePrice: '0' }, [8, 'pfPrice']],
  ['wholesale, without any price', 0, { pfPrice: 0, salePrice: 0 }, [0, 'pfPrice']],
] as const)('goods sold at %s', (_, saleType, prices, expected) => {
  const doc = Object.assign(newDocument(sale), { saleType })
  const { price, priceFrom } = startPrice({ lowerPrice: 0, buyPrice: 5, ...prices }, doc)
  expect([price, priceFrom]).toEqual(expected)
})

test('member prices are a part of the retail and the wholesale price', () => {
  const goods = testLine({ pfPrice: '12.5', salePrice: 9.99 })
  expect(priceOf(goods, 'vipPfPrice', member)).toBe(11.25)
  expect(priceOf(goods, 'vipSalePrice', member)).toBe(8.49)
})

test.each([
  ['everything to the main account', 1, null, member, Object.keys(priceNames)],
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
  expect(offeredPrices(Object.keys(priceNames) as PriceName[], custom)).toEqual(names)
})

test.each([
  ['the prices differ', { salePrice: 12 }, null],
  ['nobody knows the last price', { lastPrice: null }, null],
  ['all prices are the same', {}, 'pfPrice'],
])('a line worked on by hand, when %s', (_, given, priceFrom) => {
  const prices = { pfPrice: '10', salePrice: 10, lowerPrice: 10, lastPrice: 10 }
  const typed = testLine({ ...prices, price: 10, priceFrom: 'pfPrice', ...given })
  forgetSource(typed)
  expect(typed.priceFrom).toBe(priceFrom)
})
