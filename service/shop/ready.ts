import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { refuseOtherStore } from '../documents/reach.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { customsOf } from './shoppers.ts'

/** The number of orders from the online shop among all documents. */
export const shopOrderType = types.shopOrder

const orderOf = ({ db }: Pick<Call, 'db'>, docId: string): Row =>
  db.one('SELECT * FROM ShopOrder WHERE docId = ?', docId)!

/** Whoever pays by phone has paid when he ordered, or the order waits. */
const paysOnline = 3

export function isPaidOnline(call: Pick<Call, 'db'>, docId: string): boolean {
  const { payType, payOrderStatus } = orderOf(call, docId)
  return payType === paysOnline && payOrderStatus === 'PAID'
}

/** Nobody works on an order before it is known for which customer it is, and paid where it is paid by phone. */
export function refuseUnready(call: Pick<Call, 'db'>, docId: string): void {
  const { shopperId, payType } = orderOf(call, docId)
  refuseIf(!customsOf(call.db, shopperId), '未绑定线下客户！')
  refuseIf(payType === paysOnline && !isPaidOnline(call, docId), '待支付订单！无法操作')
}

const closed: Record<number, string> = { 0: '订单未接单', 1: '订单已取消', 4: '订单已完成' }

/** Goods of an order leave once it was accepted, on a bill for its own customer. */
export function refuseTurning(call: Call, source: Row, bill: Row): void {
  // The main account delivers for every store.
  if (!call.user.isAdmin) refuseOtherStore(call.user, source)
  refuseUnready(call, source.docId)
  const { orderStatus, shopperId } = orderOf(call, source.docId)
  refuseIf(closed[orderStatus], closed[orderStatus]!)
  const isOwn = customsOf(call.db, shopperId)!.some(({ customId }) => customId === bill.partnerId)
  refuseIf(!isOwn, '客户与订单的微信用户不一致')
}

/** Goods that come back out of a void sale wait again, also where everything was done. */
export const reopenOrder = ({ db }: Call, docId: string) =>
  db.update('ShopOrder', { orderStatus: 2 }, { docId, orderStatus: 4 })
