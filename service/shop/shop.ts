import { randomUUID } from 'node:crypto'
import { allowed, signedIn, writing, type Actions, type Call } from '../action.ts'
import { branchOf } from '../branch.ts'
import { knownRecord, ownRecord } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { isOfOtherStore } from '../scope.ts'
import { sql } from '../sql.ts'
import { now } from '../time.ts'

const written = ({ body }: Call, isNew: boolean) =>
  body.said(isNew, {
    storeName: () => body.required('storeName', '请输入网店名称', 100),
    storePhone: () => body.required('storePhone', '请输入电话', 50),
    storeAddress: () => body.required('storeAddress', '请输入地址'),
    storeImage: () => body.text('storeImage'),
    shareImage: () => body.text('shareImage'),
    storeInfo: () => body.text('storeInfo', 100_000),
  })

/** A company has one online shop. */
export const shop: Actions = {
  'StoreInfo/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`storeId, storeName, storePhone, storeAddress, storeImage, shareImage, storeInfo, storeStatus,
        s.isDel, branchId, branchName`,
      from: sql`StoreInfo s JOIN Branch USING (branchId)`,
      where: new Where(sql`s.companyId = ${user.companyId}`)
        .and(sql`s.isDel = ${body.flag('isDel')}`)
        .andIf(sql`storeStatus = ${body.text('storeStatus')}`)
        .andIf(sql`branchId = ${body.text('queryBranchId')}`),
      order: sql`s.createTime, storeId`,
    }),
  ),

  'StoreInfo/Save': writing.allowed('shop.see', call => {
    const { db, user } = call
    const { companyId } = user
    const shop = db.one(sql`SELECT 1 FROM StoreInfo WHERE companyId = ${companyId} AND isDel = 0`)
    refuseIf(shop, '已创建网店')
    const storeId = randomUUID()
    const own = { storeId, companyId, branchId: branchOf(call), createTime: now() }
    db.insert('StoreInfo', { ...own, ...written(call, true) })
    return storeId
  }),

  /** The code that opens the shop is the messenger's to draw. Until the shop is registered there, it has none. */
  'StoreInfo/GenMiniQRUrl': allowed('shop.see', call => {
    ownRecord(call, 'StoreInfo', call.body.text('storeId'), '网店不存在')
    return ''
  }),

  'StoreInfo/Update': writing.allowed('shop.see', call => {
    const { db, user, body } = call
    const state = { storeStatus: body.flagIfSent('storeStatus'), isDel: body.flagIfSent('isDel') }
    const shop = knownRecord(call, 'StoreInfo', body.text('storeId'), '网店不存在')
    refuseIf(isOfOtherStore(user, shop), '网店属于其他门店，不可修改')
    db.update('StoreInfo', { ...written(call, false), ...state }, { storeId: shop.storeId })
  }),
}
