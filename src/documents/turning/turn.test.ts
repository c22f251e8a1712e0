// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { refreshLines } from '../copy'
import { figures } from '../document'
import { preOrders } from '../kinds/preOrder/turning'
import { ofCustomers } from '../kinds/salePreOrder/side'
import { turnedSale } from '../kinds/salePreOrder/turned'
import { turn } from './turn'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))

const orderLine = { skuId: 's', productName: '猪肉', unitName: 'kg', ratio: 1, giftFlag: 0, offerPrice: 30 }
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

test('goods are delivered as they were ordered after they were taken off sale and packed otherwise', async () => {
  const unit = { unitId: 'box', unitName: '箱', ratio: 6, isMain: 0 }
  const offSale = { skuId: 's', isExpiry: 1, avalidCount: 12, sysProductUnitList: [unit] }
  vi.mocked(post).mockImplementation(async (_, asked) => {
    const list = 'upStatus' in asked! ? [] : [offSale]
    return { invStaus: true, returnData: { list, total: list.length } } as never
  })
  const boxes = { unitName: '箱', ratio: 4, offerCount: 5, turnSaleCount: 0 }
  const bill = billOf([{ ...orderLine, ...boxes, detailId: '1' }])
  await refreshLines(bill, '')
  expect(bill.lines).toMatchObject([{ count: 5, ratio: 4, avalidCount: 3, isExpiry: 1, price: 30 }])
})

test('what a colleague has turned meanwhile is read anew, and the last bill pays back what is left of the deposit', async () => {
  const order = (turnSaleCount: number, usedDepositAmt: number) => ({
    depositAmt: 200,
    usedDepositAmt,
    sysSaleOfferDetailList: [{ ...orderLine, detailId: '1', offerCount: 8, turnSaleCount }],
  })
  const source = preOrders(ofCustomers)
  const bill = turn(source, turnedSale, order(0, 0) as never)
  expect(source.deposit!(bill)).toBe(200)
  bill.lines[0]!.count = 5
  expect(source.deposit!(bill)).toBe(150)

  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: order(7, 120) } as never)
  await bill.kind.readAnew!(bill)
  expect(bill.lines).toMatchObject([{ count: 1, most: 1 }])
  expect(source.deposit!(bill)).toBe(80)
  expect(figures(bill).due).toBe(30)
  bill.depositAmt = 80
  expect(figures(bill).due).toBe(-50)
})
