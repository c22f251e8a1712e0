// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { figures } from '@/documents/document'
import { turn } from '@/documents/turning/turn'
import type { SavedShopOrder } from './order'
import { shopOrders, turnedOrder } from './turned'

const order = (payType: number) =>
  ({
    payType,
    payOrderStatus: 'PAID',
    storeUserCustomExtendList: [{ customId: 'c', customName: '老王面馆' }],
    storeOrderDetailList: [
      { detailId: '1', skuId: 'water', orderPrice: 10, orderCount: 3, realAmt: 30, turnSaleCount: 0 },
    ],
  }) as unknown as SavedShopOrder

// With two of three delivered at 12.5, 25 is due and 2 × 10 was paid, which leaves 5. Paid on
// delivery, nothing counts as paid and all 20 stay open. Where nothing is open, `owed` gives an
// empty list, hence undefined.
test.each([
  ['paid online, at the price of the order', 3, 10, undefined],
  ['paid online, two of three at another price', 3, 12.5, 5],
  ['paid on delivery', 1, 10, 20],
])('what a bill for an online order leaves open: %s', (_, payType, price, open) => {
  const doc = turn(shopOrders, turnedOrder, order(payType))
  // Fewer than the three ordered, so the paid part has to follow the bill's count and not the
  // order's `realAmt` of 30.
  Object.assign(doc.lines[0]!, { decided: { typed: price }, count: 2 })
  expect(doc.kind.settlement!.owed!(doc, figures(doc).due)[0]?.amount).toBe(open)
})
