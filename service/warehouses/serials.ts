import { signedIn, type Actions, type Call } from '../action.ts'
import { nameOf } from '../recordTypes.ts'
import { isSold, namedPlace } from '../ledger/serials.ts'
import { stockScope } from '../goods/stockScope.ts'
import { pageOf, Where } from '../query.ts'
import { among, sql } from '../sql.ts'

/** Numbers that were ever in the company's hands: those of a void purchase are gone. */
const known = ({ user, body }: Call) =>
  new Where(
    sql`n.companyId = ${user.companyId}
      AND EXISTS (SELECT 1 FROM SerialFlow f WHERE f.serialId = n.serialId AND isWriteBack = 0)`,
  ).search(body.text('searchKey'), 'serialNo')

export const serials: Actions = {
  /**
   * The numbers that one line of a document can choose from. One that seems to have left without being named is offered
   * to whoever types or scans all of it, and stays while he has chosen it: he holds the piece in his hand.
   */
  'SerialNo/SeriList': signedIn(call => {
    const { db, body } = call
    const where = known(call).and(sql`skuId = ${body.text('skuId')}`)
    if (body.text('status') === '1') {
      const here = stockScope(call, 'warehouseId')
      where.and(
        sql`status = 1 AND ${here}
          OR (serialNo = ${body.text('searchKey')} OR serialId IN ${among(body.texts('serialIdArray'))})
          AND ${namedPlace} IN (SELECT warehouseId FROM Warehouse WHERE ${here})`,
      )
    } else
      where.andIf(sql`status = ${body.text('status')}`).andIf(sql`warehouseId = ${body.text('warehouseId')}`)
    if (body.flag('isSold')) where.and(isSold)
    return db.all(sql`SELECT serialId, serialNo FROM SerialNo n WHERE ${where} ORDER BY serialNo, serialId`)
  }),

  'SerialNo/PageQueryForSeriList': signedIn(call => {
    const { db, body } = call
    const here = stockScope(call, 'warehouseId')
    return pageOf(db, body, {
      select: sql`serialId, serialNo, n.status, warehouseName, productName, productCode, specification, unitName,
        barCode,
        (SELECT relativePath FROM Annex WHERE busiId = p.productId AND isMainImg = 1
        ORDER BY sort LIMIT 1) AS relativePath`,
      from: sql`SerialNo n JOIN Warehouse USING (warehouseId) JOIN ProductSku USING (skuId)
        JOIN Product p USING (productId)
        JOIN ProductUnit u ON u.productId = p.productId AND isMain = 1 JOIN Unit USING (unitId)`,
      where: known(call)
        .andIf(sql`n.status = ${body.text('status')}`)
        .and(here),
      order: sql`serialNo, serialId`,
    })
  }),

  /** The documents that moved a number, newest first. */
  'SerialNo/SerialFlow': signedIn(({ db, user, body }) => {
    const where = new Where(sql`n.companyId = ${user.companyId} AND f.isWriteBack = 0`).and(
      sql`serialId = ${body.text('serialId')}`,
    )
    if (user.warehouses !== 'all') where.in('f.warehouseId', user.warehouses)
    const { list, total } = pageOf(db, body, {
      select: sql`f.type AS busiType, docId AS busiId, code AS busiCode, nullif(f.busiDate, '') AS busiDate`,
      from: sql`SerialFlow f JOIN SerialNo n USING (serialId) LEFT JOIN Doc USING (docId)`,
      where,
      order: sql`flowId DESC`,
    })
    return { list: list.map(row => ({ ...row, busiName: nameOf(row.busiType) })), total }
  }),
}
