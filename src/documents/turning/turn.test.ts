// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { preOrders } from '../kinds/preOrder/turning'
import { ofCustomers } from '../kinds/salePreOrder/side'
import { turnedSale } from '../kinds/salePreOrder/turned'
import { turn } from './turn'

test('weighed goods are turned to the last gram, and what is turned as a whole is left out', () => {
  const line = { productName: '猪肉', unitName: 'kg', giftFlag: 0, offerPrice: 30 }
  const sysSaleOfferDetailList = [
    { ...line, detailId: '1', offerCount: 2.345, turnSaleCount: 0 },
    { ...line, detailId: '2', offerCount: 2.345, turnSaleCount: 2.3426 },
    { ...line, detailId: '3', offerCount: 2.345, turnSaleCount: 2.345 },
  ]
  const { lines } = turn(preOrders(ofCustomers), turnedSale, { sysSaleOfferDetailList } as never)
  expect(lines).toMatchObject([
    { count: 2.345, most: 2.345, price: 30, sends: { offerDetailId: '1' } },
    { count: 0.0024, most: 0.0024, sends: { offerDetailId: '2' } },
  ])
})
