// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { refreshLines } from '../copy'
import { preOrders } from '../kinds/preOrder/turning'
import { ofCustomers } from '../kinds/salePreOrder/side'
import { turnedSale } from '../kinds/salePreOrder/turned'
import { turn } from './turn'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))

const orderLine = { skuId: 's', productName: '猪肉', unitName: 'kg', giftFlag: 0, offerPrice: 30 }
const billOf = (sysSaleOfferDetailList: object[]) =>
  turn(preOrders(ofCustomers), turnedSale, { sysSaleOfferDetailList } as never)

test('weighed goods are turned to the last gram, and what is turned as a whole is left out', () => {
  const { lines } = billOf([
    { ...orderLine, detailId: '1', offerCount: 2.345, turnSaleCount: 0 },
    { ...orderLine, detailId: '2', offerCount: 2.345, turnSaleCount: 2.3426 },
    { ...orderLine, detailId: '3', offerCount: 2.345, turnSaleCount: 2.345 },
  ])
  expect(lines).toMatchObject([
    { count: 2.345, most: 2.345, price: 30, sends: { offerDetailId: '1' } },
    { count: 0.0024, most: 0.0024, sends: { offerDetailId: '2' } },
  ])
})

test('ordered goods are delivered with batch and stock after they were taken off sale', async () => {
  const unit = { unitId: 'kg', unitName: 'kg', ratio: 1 }
  const offSale = { skuId: 's', isExpiry: 1, avalidCount: 12, sysProductUnitList: [unit] }
  vi.mocked(post).mockImplementation(async (_, asked) => {
    const list = 'status' in asked! ? [] : [offSale]
    return { invStaus: true, returnData: { list, total: list.length } } as never
  })
  const bill = billOf([{ ...orderLine, detailId: '1', offerCount: 5, turnSaleCount: 0 }])
  await refreshLines(bill, '')
  expect(bill.lines).toMatchObject([{ avalidCount: 12, isExpiry: 1, price: 30 }])
})
