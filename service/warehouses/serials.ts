import { signedIn, type Actions, type Call } from '../action.ts'
import { nameOf } from '../recordTypes.ts'
import { isSold } from '../ledger/serials.ts'
import { pageOf, Where } from '../query.ts'

/** Numbers that were ever in the company's hands: those of a void purchase are gone. */
function chosen({ user, body }: Call): Where {
  return new Where(
    `n.companyId = ? AND EXISTS (SELECT 1 FROM SerialFlow f WHERE f.serialId = n.serialId AND isWriteBack = 0)`,
    user.companyId,
  )
    .andIf(body.text('status'), 'n.status = ?')
    .andIf(body.text('warehouseId'), 'n.warehouseId = ?')
}

export const serials: Actions = {
  /** The numbers that one line of a document can choose from. */
  'SerialNo/SeriList': signedIn(call => {
    const { db, body } = call
    const where = chosen(call).and('skuId = ?', body.text('skuId')).search(body.text('searchKey'), 'serialNo')
    if (body.flag('isSold')) where.and(isSold)
    return db.all(
      `SELECT serialId, serialNo FROM SerialNo n WHERE ${where} ORDER BY serialNo, serialId`,
      ...where.values,
    )
  }),

  'SerialNo/PageQueryForSeriList': signedIn(call => {
    const { db, body } = call
    return pageOf(db, body, {
      select: `serialId, serialNo, n.status, warehouseName, productName, productCode, specification, unitName, barCode,
        (SELECT relativePath FROM Annex WHERE busiId = p.productId AND isMainImg = 1 ORDER BY sort LIMIT 1) AS relativePath`,
      from: `SerialNo n JOIN Warehouse USING (warehouseId) JOIN ProductSku USING (skuId) JOIN Product p USING (productId)
        JOIN ProductUnit u ON u.productId = p.productId AND isMain = 1 JOIN Unit USING (unitId)`,
      where: chosen(call).search(body.text('searchKey'), 'serialNo'),
      order: 'serialNo, serialId',
    })
  }),

  /** The documents that moved a number, newest first. */
  'SerialNo/SerialFlow': signedIn(({ db, user, body }) => {
    const { list, total } = pageOf(db, body, {
      select: `f.type AS busiType, docId AS busiId, code AS busiCode, nullif(f.busiDate, '') AS busiDate`,
      from: 'SerialFlow f JOIN SerialNo n USING (serialId) LEFT JOIN Doc USING (docId)',
      where: new Where('n.companyId = ? AND f.isWriteBack = 0', user.companyId).and(
        'serialId = ?',
        body.text('serialId'),
      ),
      order: 'flowId DESC',
    })
    return { list: list.map(row => ({ ...row, busiName: nameOf(row.busiType) })), total }
  }),
}
