import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { columnsOf, fromOf, writeOffState } from './columns.ts'
import type { DocumentKind } from './kind.ts'
import { documentInReach } from './reach.ts'

/** One document with its lines. */
export function documentDetail(call: Call, kind: DocumentKind): Row {
  const { db, body } = call
  const { id, lines } = kind
  const { docId } = documentInReach(call, kind.type, body.text(id))
  const doc = db.one(
    `SELECT ${columnsOf(kind)}, ${writeOffState} AS hxStatus, Doc.createTime, maker.userName AS createUserName, branchName, Doc.accountId, accountName,
         Doc.sendStatus, Doc.sendName, Doc.sendLinkPhone, Doc.sendAddress, Doc.sendDate, Doc.deliveryCompany, Doc.deliveryNo,
         Doc.deliveryFee / 1e4 AS deliveryFee
       FROM ${fromOf(kind)} JOIN User maker ON maker.userId = Doc.createUserId JOIN Branch b ON b.branchId = Doc.branchId
         LEFT JOIN Account a ON a.accountId = Doc.accountId
       WHERE Doc.docId = ?`,
    docId,
  )!
  const list = db.all(
    `SELECT lineId AS detailId, l.productId, l.skuId, l.unitId AS productUnitId, unitName, l.productName, productCode,
       specification, goodsUnit.barCode, giftFlag, l.count / 1e4 AS ${lines.count}, l.price / 1e4 AS ${lines.price ?? 'price'},
       l.amt / 1e4 AS ${lines.amt ?? 'amt'}, taxRate / 1e4 AS taxRate, taxAmt / 1e4 AS taxAmt, realAmt / 1e4 AS realAmt,
       l.discountAmt / 1e4 AS discountAmt, l.locationId, locationCode, l.remark, isSerial, isExpiry, e.*
     FROM DocLine l JOIN Product USING (productId) JOIN ProductSku sku ON sku.skuId = l.skuId JOIN Unit ON Unit.unitId = l.unitId
       LEFT JOIN ProductUnit goodsUnit ON goodsUnit.productId = l.productId AND goodsUnit.unitId = l.unitId
       LEFT JOIN WarehouseLocation USING (locationId)
       LEFT JOIN (SELECT lineId AS moveLineId, expiryId, expiryNo, productDate, validDayNum
         FROM StockMove JOIN ExpiryNo USING (expiryId) WHERE docId = ?1) e ON moveLineId = lineId
     WHERE l.docId = ?1 ORDER BY lineId`,
    docId,
  )
  const serials = db.all(
    'SELECT lineId, serialId, serialNo FROM SerialFlow JOIN SerialNo USING (serialId) WHERE docId = ? ORDER BY flowId',
    docId,
  )
  for (const line of list) {
    const own = serials.filter(serial => serial.lineId === line.detailId)
    line.detailId = String(line.detailId)
    line.serialNoString = own.map(serial => serial.serialNo).join(',') || null
    line.serialIdString = own.map(serial => serial.serialId).join(',') || null
  }
  const pictures = db.all(
    'SELECT annexId, annexName, relativePath FROM Annex WHERE busiId = ? ORDER BY sort, annexId',
    docId,
  )
  return {
    ...doc,
    productCount: list.reduce((total, line) => total + line[lines.count] * 1e4, 0) / 1e4,
    sysAnnexList: pictures.length ? pictures : null,
    [lines.list]: list,
  }
}
