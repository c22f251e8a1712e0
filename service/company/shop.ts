/*
 * Lists, creates and edits a company's online shop. Creating is refused while the company has a
 * shop that is not marked as deleted. Creating and editing take the same checked fields, while the
 * status and the deletion mark change through editing alone.
 */
import { randomUUID } from 'node:crypto'
import { allowed, signedIn, type Actions, type Call } from '../action.ts'
import { branchOf } from '../branch.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { now } from '../time.ts'

/**
 * An update passes through here as well, so it has to send name, phone and address again even if
 * only the status changes.
 */
const written = ({ body }: Call) => ({
  storeName: body.required('storeName', '请输入网店名称', 100),
  storePhone: body.required('storePhone', '请输入电话', 50),
  storeAddress: body.required('storeAddress', '请输入地址'),
  storeImage: body.text('storeImage'),
  shareImage: body.text('shareImage'),
  storeInfo: body.text('storeInfo', 100_000),
})

/** A company has one online shop. */
export const shop: Actions = {
  'StoreInfo/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: `storeId, storeName, storePhone, storeAddress, storeImage, shareImage, storeInfo, storeStatus, s.isDel,
        branchId, branchName`,
      from: 'StoreInfo s JOIN Branch USING (branchId)',
      where: new Where('s.companyId = ?', user.companyId)
        .and('s.isDel = ?', body.flag('isDel'))
        .andIf(body.text('storeStatus'), 'storeStatus = ?')
        .andIf(body.text('queryBranchId'), 'branchId = ?'),
      order: 's.createTime, storeId',
    }),
  ),

  'StoreInfo/Save': allowed('01000V', call => {
    const { db, user } = call
    refuseIf(
      db.one('SELECT 1 FROM StoreInfo WHERE companyId = ? AND isDel = 0', user.companyId),
      '已创建网店',
    )
    const { companyId } = user
    db.insert('StoreInfo', {
      storeId: randomUUID(),
      companyId,
      branchId: branchOf(call),
      createTime: now(),
      ...written(call),
    })
  }),

  'StoreInfo/Update': allowed('01000V', call => {
    const { db, user, body } = call
    const state = { storeStatus: body.flagIfSent('storeStatus'), isDel: body.flagIfSent('isDel') }
    const key = { storeId: body.text('storeId'), companyId: user.companyId }
    // The company is part of the key, so another company's shop is not found. SQLite counts
    // matched rows even when their values stay the same, so 0 means that there is no such shop.
    refuseIf(!db.update('StoreInfo', { ...written(call), ...state }, key), '网店不存在')
  }),
}
