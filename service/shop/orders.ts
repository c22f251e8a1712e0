import { allowed, writing, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { savedDocument } from '../documents/detail.ts'
import type { DocumentKind } from '../documents/kind.ts'
import { saveDocument } from '../documents/save.ts'
import { customsOf, refuseUnready } from '../documents/shopOrders.ts'
import { turned, used } from '../documents/sources.ts'
import { pageOf, type Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { storeDocuments } from '../scope.ts'
import { raw, sql } from '../sql.ts'
import { shopperOf } from './shoppers.ts'

/** What somebody ordered in the online shop. Nothing moves before it is turned into sales. */
const shopOrder: DocumentKind = {
  type: types.shopOrder,
  name: 'StoreOrder',
  id: 'orderId',
  code: 'orderCode',
  date: 'orderDate',
  right: 'shop',
  warehouses: [],
  amounts: {
    goodsAmt: 'saleAmt',
    otherFee: 'otherFee',
    discountRate: 'discountRate',
    discountAmt: 'discountAmt',
    depositAmt: 'depositAmt',
  },
  lines: {
    list: 'storeOrderDetailList',
    count: 'orderCount',
    price: 'orderPrice',
    amt: 'orderAmt',
    taxed: true,
    turned: 'turnSaleCount',
    // What the shop asks nothing for is a gift.
    keeps: (_sent, _call, { price }) => ({ giftFlag: price ? 0 : 1 }),
  },
  columns: `${used('depositAmt')} / 1e4 AS usedDepositAmt`,
  keeps: call => ({ branchId: shopperOf(call).branchId }),
  posted(call, { docId }) {
    const { db, body } = call
    const payType = body.whole('payType')
    refuseIf(![1, 2, 3].includes(payType), '请选择结算方式')
    const { shopperId } = shopperOf(call)
    db.insert('ShopOrder', { docId, shopperId, payType, payOrderStatus: body.text('payOrderStatus', 20) })
  },
}

/** An accepted order is delivered (3) as soon as a valid sale has taken some of it. */
const orderStatus = raw`iif(orderStatus = 2 AND (${turned}) > 0, 3, orderStatus)`
const columns = raw`Doc.docId, ${orderStatus} AS orderStatus, (${turned}) AS turnSaleStatus, payType,
  payOrderStatus, shopperId`
// In this order the newest documents come first out of their index, however many orders there are.
const from = raw`Doc CROSS JOIN ShopOrder USING (docId)`

/** The order that a body names, with its state. */
function orderInReach({ db, user, body }: Call): Row {
  const where = storeDocuments(user).and(sql`Doc.docId = ${body.text('orderId')}`)
  return orRefuse(db.one(sql`SELECT ${columns} FROM ${from} WHERE ${where}`), '订单不存在')
}

/** Those of a state and a way to pay; 3 asks for what still waits to be turned, which nothing does that is over. */
function asked({ user, body }: Call): Where {
  const turnSaleStatus = body.number('turnSaleStatus')
  const where = storeDocuments(user)
    .and(sql`Doc.type = ${types.shopOrder}`)
    .andIf(sql`${orderStatus} = ${body.number('orderStatus')}`)
    .andIf(sql`payType = ${body.number('payType')}`)
  if (turnSaleStatus === 3) return where.and(sql`orderStatus IN (1, 4) OR (${turned}) < 2`)
  return where.andIf(sql`(${turned}) = ${turnSaleStatus}`)
}

export const shopOrders: Actions = {
  /** For the shop itself: an order was placed, or one that it has told of before was paid. */
  'StoreOrder/Save': writing.mainOnly(call => {
    const { db, user, body } = call
    const known = db.one<{ docId: string }>(
      sql`SELECT docId FROM Doc
        WHERE companyId = ${user.companyId} AND type = ${types.shopOrder} AND code = ${body.text('orderCode', 50)}`,
    )
    if (!known) return saveDocument(call, shopOrder)
    db.update('ShopOrder', { payOrderStatus: body.textIfSent('payOrderStatus', 20) }, known)
    return known.docId
  }),

  'StoreOrder/PageQuery': allowed('shop.see', call => {
    const { db, body } = call
    const page = pageOf(db, body, {
      select: sql`${columns}, Doc.code AS orderCode, Doc.busiDate AS orderDate, goodsAmt / 1e4 AS saleAmt,
        (SELECT sum(count) FROM DocLine WHERE docId = Doc.docId) / 1e4 AS productCount`,
      from,
      where: asked(call),
      order: sql`Doc.busiDate DESC, Doc.docId`,
    })
    const list = page.list.map(({ docId, shopperId, ...order }) => ({
      orderId: docId,
      ...order,
      storeUserCustomExtendList: customsOf(db, shopperId),
    }))
    return { ...page, list }
  }),

  'StoreOrder/Detail': allowed('shop.see', call => {
    const { db } = call
    const { docId, shopperId, ...state } = orderInReach(call)
    const order = savedDocument(db, shopOrder, docId)
    const shopper = db.one(
      sql`SELECT nickName, storeName FROM Shopper JOIN StoreInfo USING (storeId) WHERE shopperId = ${shopperId}`,
    )
    const pictureOf = ({ productId, skuId }: Row) =>
      db.value(
        sql`SELECT relativePath FROM Annex WHERE busiId = ${productId} AND detailId = ${skuId} AND isMainImg = 1`,
      )
    return {
      ...order,
      ...state,
      ...shopper,
      storeUserCustomExtendList: customsOf(db, shopperId),
      storeOrderDetailList: order.storeOrderDetailList.map((line: Row) => ({
        ...line,
        mainPictureURL: pictureOf(line),
      })),
    }
  }),

  /** It is accepted, cancelled or done. What is given up, as a whole or in part, is for the main account. */
  'StoreOrder/UpdateOrderStatus': writing.allowed('shop.see', call => {
    const { db, user, body } = call
    const order = orderInReach(call)
    const { docId, turnSaleStatus } = order
    const wanted = body.whole('orderStatus')
    // Pressed again after a lost reply, or on another phone: it is as he wants it.
    if (wanted === order.orderStatus) return
    refuseUnready(call, docId)
    const steps: Record<string, { isForMain: boolean }> = {
      '0 2': { isForMain: false },
      '0 1': { isForMain: true },
      '2 4': { isForMain: true },
      '3 4': { isForMain: turnSaleStatus === 1 },
    }
    const step = orRefuse(steps[`${order.orderStatus} ${wanted}`], '订单状态已改变，请刷新')
    refuseIf(step.isForMain && !user.isAdmin, '无此操作权限')
    db.update('ShopOrder', { orderStatus: wanted }, { docId })
  }),
}
