// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { figures, type OpenDocument } from '../document'
import { depositFits, preOrders } from '../kinds/preOrder/turning'
import { ofCustomers } from '../kinds/salePreOrder/side'
import { turnedSale } from '../kinds/salePreOrder/turned'
import { refreshLines } from '../refreshLines'
import { turn } from './turn'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))

/**
 * Each case adds the detailId and its own counts to this line, and overrides what else it needs.
 */
const orderLine = { skuId: 's', productName: '猪肉', unitName: 'kg', ratio: 1, giftFlag: 0, offerPrice: 30 }
/** As the page does, again and again, until somebody types another amount. */
const takeOver = (bill: OpenDocument) => {
  // Each amount is written to the bill before the next is worked out, so a later one can build on
  // an earlier one.
  for (const left of preOrders(ofCustomers).amounts!) Object.assign(bill, left(bill))
}
const billOf = (sysSaleOfferDetailList: object[]) =>
  turn(preOrders(ofCustomers), turnedSale, { sysSaleOfferDetailList } as never)

test('weighed goods are turned to the last gram, and what is turned as a whole is left out', () => {
  // The open rest is what was ordered less what is turned: 2.345, then 2.345 − 2.3426 = 0.0024,
  // then 0, which turn filters out. The figures are compared exactly, so a rounding remainder of
  // the subtraction would fail here.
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

test('what was ordered at retail is sold at retail; an order of before does not say', () => {
  const soldAs = (saleType: number | null) =>
    turn(preOrders(ofCustomers), turnedSale, { saleType, sysSaleOfferDetailList: [] } as never).saleType
  // An order whose saleType is null gives a bill with 0, the same as one that says 0.
  expect([1, 0, null].map(soldAs)).toEqual([1, 0, 0])
})

test('goods are delivered as they were ordered after they were taken off sale and packed otherwise', async () => {
  const unit = { unitId: 'box', unitName: '箱', ratio: 6, isMain: 0 }
  const offSale = { skuId: 's', isExpiry: 1, avalidCount: 12, sysProductUnitList: [unit] }
  vi.mocked(post).mockImplementation(async (_, asked) => {
    // A search that asks for upStatus finds nothing; the goods turn up only in one that leaves it
    // out.
    const list = 'upStatus' in asked! ? [] : [offSale]
    return { invStaus: true, returnData: { list, total: list.length } } as never
  })
  const boxes = { unitName: '箱', ratio: 4, offerCount: 5, turnSaleCount: 0 }
  const bill = billOf([{ ...orderLine, ...boxes, detailId: '1' }])
  await refreshLines(bill, '')
  // The bill keeps the 4 per box that was ordered, though a box now holds 6: the 12 pieces in
  // stock are 3 such boxes, not 2. The count stays 5 even though fewer are available.
  expect(bill.lines).toMatchObject([{ count: 5, ratio: 4, avalidCount: 3, isExpiry: 1, price: 30 }])
})

test('what a colleague has turned meanwhile is read anew: the fee is paid once, and the last bill pays back what is left of the deposit', async () => {
  const order = (turnSaleCount: number, usedDepositAmt: number, usedOtherFee: number) => ({
    depositAmt: 200,
    usedDepositAmt,
    otherFee: 15,
    usedOtherFee,
    sysSaleOfferDetailList: [{ ...orderLine, detailId: '1', offerCount: 8, turnSaleCount }],
  })
  // Nothing is turned yet, so the bill begins with all 8 pieces.
  const bill = turn(preOrders(ofCustomers), turnedSale, order(0, 0, 0) as never)
  const amounts = () => {
    takeOver(bill)
    return [bill.depositAmt, bill.otherFee, figures(bill).due]
  }
  // 8 × 30 plus the fee of 15 is 255, and the deposit of 200 leaves 55 to pay. With 5 pieces the
  // total is 165, so no more than that is taken of the deposit and nothing is due.
  expect(amounts()).toEqual(['200.00', '15', 55])
  bill.lines[0]!.count = 5
  expect(amounts()).toEqual(['165.00', '15', 0])

  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: order(7, 120, 15) } as never)
  // With 7 of 8 turned elsewhere, readAnew lowers `most` to 1 and cuts the count of 5 down to it.
  // It also puts the new order on the kind of this bill.
  await bill.kind.readAnew!(bill)
  expect(bill.lines).toMatchObject([{ count: 1, most: 1 }])
  // This bill is now the last one, so it takes the whole 200 − 120 = 80 although its goods come to
  // 30, and 50 go back. The fee is used up and stays empty.
  expect(amounts()).toEqual(['80.00', '', -50])
  expect(depositFits(bill)).toBe(true)
  bill.depositAmt = 30
  // 30 would cover the goods, but this last bill would leave 50 of the deposit behind.
  expect(depositFits(bill)).toBe(false)
})

/** Of 100 pieces at 10, with 90 % or 100 off: how many are turned, how many now, what was taken off, what is now. */
test.each([
  [
    'a rate holds for each part',
    1,
    [
      [0, 10, 0, 10],
      [10, 80, 10, 80],
      [10, 90, 10, 90],
    ],
  ],
  [
    'no part gets more than is left, and the last one takes the rest',
    1,
    [
      [50, 40, 95, 5],
      [90, 10, 89.99, 10.01],
    ],
  ],
  [
    'an amount is used up by the first ones',
    0,
    [
      [0, 10, 0, 100],
      [10, 90, 100, 0],
    ],
  ],
] as const)('of the discount on an order %s', (_, isRateAgreed, parts) => {
  // At the rate, 40 pieces would get 40 off, but with 95 of 100 used only 5 are left; the last 10
  // pieces get 100 − 89.99 = 10.01 instead of 10. As an amount, the first 10 pieces, worth 100,
  // use up all of it.
  for (const [turnSaleCount, count, usedDiscountAmt, discountAmt] of parts) {
    const line = { ...orderLine, offerPrice: 10, detailId: '1', offerCount: 100, turnSaleCount }
    const discount = { isRateAgreed, discountRate: 90, discountAmt: 100, usedDiscountAmt }
    const bill = turn(preOrders(ofCustomers), turnedSale, {
      ...discount,
      sysSaleOfferDetailList: [line],
    } as never)
    // The count is set before the amounts are taken over, as turn begins with all that is open,
    // such as 50 pieces where the case takes 40.
    bill.lines[0]!.count = count
    takeOver(bill)
    expect(Number(figures(bill).discountAmt), `${count} after ${turnSaleCount}`).toBe(discountAmt)
  }
})
