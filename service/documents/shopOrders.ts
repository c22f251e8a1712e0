import type { Call } from '../action.ts'
import type { Database, Row } from '../database.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import type { DocLine, ShopOrders } from './kind.ts'
import { worthAt } from './lines.ts'
import { refuseOtherStore } from './reach.ts'

/** The customers that a shopper is bound to, the first one first; null where there is none. */
export function customsOf(
  db: Database,
  shopperId: string,
): { customId: string; customName: string }[] | null {
  const customs = db.all<{ customId: string; customName: string }>(
    sql`SELECT customId, customName FROM ShopperCustom JOIN Custom USING (customId)
      WHERE shopperId = ${shopperId} AND isDel = 0 ORDER BY bindId`,
  )
  return customs.length ? customs : null
}

const orderOf = ({ db }: Pick<Call, 'db'>, docId: string): Row =>
  db.one(sql`SELECT * FROM ShopOrder WHERE docId = ${docId}`)!

/** Whoever pays by phone has paid when he ordered, or the order waits. */
const paysOnline = 3

function isPaidOnline(call: Pick<Call, 'db'>, docId: string): boolean {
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
function refuseTurning(call: Call, source: Row, bill: Row): void {
  // The main account delivers for every store.
  if (!call.user.isAdmin) refuseOtherStore(call.user, source)
  refuseUnready(call, source.docId)
  const { orderStatus, shopperId } = orderOf(call, source.docId)
  refuseIf(closed[orderStatus], closed[orderStatus]!)
  const isOwn = customsOf(call.db, shopperId)!.some(({ customId }) => customId === bill.partnerId)
  refuseIf(!isOwn, '客户与订单的微信用户不一致')
}

/** Goods that come back out of a void sale wait again, also where everything was done. */
const reopenOrder = ({ db }: Call, docId: string) =>
  db.update('ShopOrder', { orderStatus: 2 }, { docId, orderStatus: 4 })

/**
 * What an online payment has paid of the goods that leave now: as much as they come to at the prices of the order, whatever
 * the bill asks for them. Null where nobody has paid yet.
 */
function paidOnline({ db }: Pick<Call, 'db'>, order: Row, lines: Row[]): number | null {
  if (!isPaidOnline({ db }, order.docId)) return null
  return lines.reduce((sum, { sourceLineId, count }) => {
    const ordered = db.one<DocLine>(sql`SELECT price, taxRate FROM DocLine WHERE lineId = ${sourceLineId}`)
    return sum + (ordered ? worthAt(ordered, count) : 0)
  }, 0)
}

/** Orders of the online shop, as a kind of document names them that can be turned from them. */
export const shopOrders: ShopOrders = {
  type: types.shopOrder,
  refuse: refuseTurning,
  paid: paidOnline,
  reopen: reopenOrder,
}
