import { $appUrl } from '@/common/request/appUrl'
import { toNumber } from '@/common/values/numbers'
import type { DocumentKind } from '@/documents/kind'
import { sale } from '@/documents/kinds/sale'
import { turnedSale } from '@/documents/kinds/salePreOrder/turned'
import type { Source, TurnedKind } from '@/documents/turning/turn'
import { customOf, type SavedShopOrder, type ShopOrderLine } from './order'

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
  rest: order => ({ ...order, ...customOf(order), discountAmt: 0, otherFee: 0 }),
}

/** A sale of what was ordered online. What is due and what is paid stands with the order; how much of a payment is for these goods, the service knows. */
export const turnedOrder: DocumentKind = {
  ...turnedSale,
  key: 'turnedOrder',
  title: '订单转销售',
  titles: { ...sale.titles, cart: '订单转销售商品' },
  settlement: { explained: [] },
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
