import { $appUrl } from '@/common/request/appUrl'
import { sum, toNumber } from '@/common/values/numbers'
import type { OpenDocument } from '@/documents/document'
import type { DocumentKind } from '@/documents/kind'
import { sale } from '@/documents/kinds/sale'
import { turnedSale } from '@/documents/kinds/salePreOrder/turned'
import { difference, lineAmounts } from '@/documents/money'
import type { Source, TurnedKind } from '@/documents/turning/turn'
import { customOf, isPaid, type SavedShopOrder, type ShopOrderLine } from './order'

/** Orders of the online shop as what sales are turned from. */
export const shopOrders: Source<SavedShopOrder, ShopOrderLine> = {
  noun: '网店订单',
  url: $appUrl.URL_StoreOrder_Detail,
  names: {
    id: 'orderId',
    lines: 'storeOrderDetailList',
    count: 'orderCount',
    price: 'orderPrice',
  },
  lineId: 'orderDetailId',
  turned: line => line.turnSaleCount,
  // The bill is for the goods alone: what the shop took off or added was settled there.
  asBill: order => ({ ...order, ...customOf(order), discountAmt: 0, otherFee: 0 }),
}

/** What was paid online for the goods of a bill: as much as they come to at the prices of the order. */
function paidOnline({ kind, lines }: OpenDocument): number {
  const { order } = kind as TurnedKind<SavedShopOrder>
  if (!isPaid(order)) return 0
  return sum(
    lines.map(({ count, sends }) => {
      const { orderDetailId } = sends as { orderDetailId: string }
      const ordered = order.storeOrderDetailList.find(({ detailId }) => detailId === orderDetailId)
      return ordered ? lineAmounts({ ...ordered, count, price: ordered.orderPrice }).realAmt : 0
    }),
  )
}

/**
 * A sale of what was ordered online. What is due and what is paid stands with the order; how much of a payment is for
 * these goods, the service knows.
 */
export const turnedOrder: DocumentKind = {
  ...turnedSale,
  key: 'turnedOrder',
  title: '订单转销售',
  titles: { ...sale.titles, cart: '订单转销售商品' },
  settlement: {
    explained: [],
    // Delivered at another price, it leaves something to pay.
    owed(doc, due) {
      const open = difference(due, paidOnline(doc))
      return open > 0 ? [{ caption: '本单欠款', amount: open, isOpen: true }] : []
    },
  },
  sends(doc) {
    const { order } = doc.kind as TurnedKind<SavedShopOrder>
    return {
      discountRate: toNumber(order.discountRate),
      discountAmt: toNumber(order.discountAmt),
      otherFee: toNumber(order.otherFee),
    }
  },
  checks: undefined,
  routes: {
    ...sale.routes,
    cart: '/pages/orderModule/order/TurnList',
    form: '/pages/orderModule/order/TurnSale',
  },
  flags: [...sale.flags, 'isDorefreshStoreOrder'],
}
