import type { Numeric } from '@/common/values/numbers'
import type { SavedBill } from '@/documents/copy'
import type { SavedOrderLine } from '@/documents/turning/turn'

/** An order from the company's online shop, as lists show it. */
export interface ShopOrder {
  orderId: string
  orderCode: string
  /** A position in `orderStates`. */
  orderStatus: number
  /** 0 nothing of it is turned into sales, 1 a part, 2 all. */
  turnSaleStatus: number
  payType: number
  payOrderStatus: string
  saleAmt: Numeric
  productCount: Numeric
  /** The customers that its shopper buys for; null until he is bound to one. */
  storeUserCustomExtendList: { customId: string; customName: string }[] | null
}

export interface SavedShopOrder extends ShopOrder, SavedBill {
  orderDate: string
  storeName: string
  branchName: string
  nickName: string | null
  storeOrderDetailList: ShopOrderLine[]
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_StoreOrder_Detail: SavedShopOrder
  }
}

export interface ShopOrderLine extends SavedOrderLine {
  orderPrice: Numeric
  orderCount: Numeric
  orderAmt: Numeric
  /** With tax. */
  realAmt: Numeric
  turnSaleCount: Numeric
  mainPictureURL: string | null
}

export const orderStates = ['待接单', '已取消', '已接单', '已送货', '已完成'] as const
export const payTypes: Record<number, string> = { 1: '货到付款', 2: '线下结算', 3: '移动支付' }

/** Paid by phone when it was placed; null where it is paid later, when the goods are there. */
export const isPaid = ({ payType, payOrderStatus }: Pick<ShopOrder, 'payType' | 'payOrderStatus'>) =>
  payType === 1 || payType === 2 ? null : payOrderStatus === 'PAID'

export const unbound = '未绑定线下客户'

/** Whom the goods are for: of several customers the first. */
export const customOf = ({ storeUserCustomExtendList }: ShopOrder) => storeUserCustomExtendList?.[0]
