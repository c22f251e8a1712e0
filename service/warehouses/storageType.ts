/*
 * Keeps each company's list of purposes for other stock-ins and stock-outs. Every statement that
 * writes or lists names the user's company, and a removal only sets `isDel`, so the row remains
 * for documents that refer to it. Changing a purpose and removing it both count on `db.update`
 * reporting whether a row matched.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import type { Body } from '../body.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

const missing = '业务类型不存在或已删除'

function wayFrom(body: Body): number {
  // Other numbers, 0 included, are refused, so the direction returned is always 1 or 2.
  const storageType = body.whole('storageType')
  refuseIf(storageType !== 1 && storageType !== 2, '请选择入库或出库')
  return storageType
}

/** What other stock-ins (1) and stock-outs (2) are for: samples, gifts, losses … */
export const storageTypes: Actions = {
  'StorageType/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`typeId, typeName, storageType`,
      from: sql`StorageType`,
      where: new Where(sql`companyId = ${user.companyId} AND isDel = 0`).andIf(
        sql`storageType = ${body.number('storageType')}`,
      ),
      order: sql`sort`,
    }),
  ),

  'StorageType/Save': writing.allowed('storageType.see', ({ db, user, body }) => {
    const storageType = wayFrom(body)
    const typeId = randomUUID()
    const typeName = body.required('typeName', '请填写业务名称', 50)
    db.insert('StorageType', { typeId, companyId: user.companyId, typeName, storageType })
    return typeId
  }),

  'StorageType/Update': writing.allowed('storageType.see', ({ db, user, body }) => {
    const type = body.said(false, {
      typeName: () => body.required('typeName', '请填写业务名称', 50),
      storageType: () => wayFrom(body),
    })
    const key = { typeId: body.text('typeId'), companyId: user.companyId, isDel: 0 }
    // Looked up only if a direction was sent. A type stored as 1 that a document uses cannot
    // become 2, but sending 1 again finds nothing and passes.
    const isTurned =
      type.storageType &&
      db.one(
        sql`SELECT 1 FROM StorageType t JOIN Doc USING (companyId)
          WHERE typeId = ${key.typeId} AND storageType != ${type.storageType} AND subType = typeId`,
      )
    refuseIf(isTurned, '已有单据使用此类型，不可改为入库或出库')
    // A foreign, removed or unknown id matches no row and gets the same answer.
    refuseIf(!db.update('StorageType', type, key), missing)
  }),

  /** Documents written before keep its name. */
  'StorageType/Remove': writing.allowed('storageType.see', ({ db, user, body }) => {
    const key = { typeId: body.text('typeId'), companyId: user.companyId, isDel: 0 }
    refuseIf(!db.update('StorageType', { isDel: 1 }, key), missing)
  }),
}
