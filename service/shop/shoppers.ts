import { randomUUID } from 'node:crypto'
import { allowed, writing, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { customsOf } from '../documents/shopOrders.ts'
import { ownRecord } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { customInReach } from '../partners/custom.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { isOfOtherStore, onlyStoreOf } from '../scope.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'

const isBound = raw`EXISTS (SELECT 1 FROM ShopperCustom JOIN Custom USING (customId)
  WHERE shopperId = Shopper.shopperId AND Custom.isDel = 0)`

/** The shopper that the body names, with the store whose shop he buys in. */
export const shopperOf = ({ db, user, body }: Call): Row =>
  orRefuse(
    db.one(
      sql`SELECT shopperId, phone, branchId FROM Shopper JOIN StoreInfo USING (storeId)
        WHERE shopperId = ${body.text('userId')} AND Shopper.companyId = ${user.companyId}`,
    ),
    '微信用户不存在',
  )

export const shoppers: Actions = {
  /** For the shop itself: somebody signed in for the first time, or has let it know more of him. */
  'StoreStoreUser/Save': writing.mainOnly(call => {
    const { db, user, body } = call
    const { companyId } = user
    const known = body.text('userId')
    const told = (field: string) => (body.has(field) ? body.text(field) || null : undefined)
    const fields = {
      nickName: told('userNickName'),
      phone: told('userPhone'),
      headImage: told('userHeadImage'),
    }
    if (known) {
      refuseIf(!db.update('Shopper', fields, { shopperId: known, companyId }), '微信用户不存在')
      return known
    }
    const { storeId } = ownRecord(call, 'StoreInfo', body.text('storeId'), '网店不存在')
    const shopperId = randomUUID()
    db.insert('Shopper', { shopperId, companyId, storeId, createTime: now(), ...fields })
    return shopperId
  }),

  'StoreStoreUser/PageQueryForUser': allowed('shop.see', ({ db, user, body }) => {
    const page = pageOf(db, body, {
      select: sql`shopperId AS userId, nickName AS userNickName, phone AS userPhone, headImage AS userHeadImage,
        Shopper.createTime`,
      from: sql`Shopper JOIN StoreInfo USING (storeId)`,
      where: new Where(sql`Shopper.companyId = ${user.companyId}`)
        .and(sql`storeId = ${body.text('storeId')}`)
        .and(sql`${isBound} = ${body.flag('isBindCustom')}`)
        .andIf(sql`branchId = ${onlyStoreOf(user)}`)
        .search(body.text('phone'), 'phone'),
      order: sql`Shopper.createTime DESC, shopperId`,
    })
    return { ...page, list: page.list.map(row => ({ ...row, customList: customsOf(db, row.userId) })) }
  }),

  /** A shopper is bound to a customer, or no longer. Doing it twice changes nothing. */
  'StoreUserCustom/SaveOrUpdate': writing.allowed('shop.see', call => {
    const { db, user, body } = call
    const shopper = shopperOf(call)
    const { shopperId, phone } = shopper
    refuseIf(isOfOtherStore(user, shopper), '网店属于其他门店，不可修改')
    refuseIf(!phone, '用户未授权小程序！无法绑定')
    const isOver = body.flag('isDel')
    const customId = isOver ? body.text('customId') : customInReach(call)
    db.run(
      isOver
        ? sql`DELETE FROM ShopperCustom WHERE shopperId = ${shopperId} AND customId = ${customId}`
        : sql`INSERT INTO ShopperCustom (shopperId, customId) VALUES (${shopperId}, ${customId})
            ON CONFLICT DO NOTHING`,
    )
  }),
}
