/*
 * Puts together one document as a detail page reads it: the header, its lines with their serial
 * numbers, and its pictures. documentDetail first finds the document within the caller's reach and
 * adds what voiding it would entail; savedDocument does the reading and checks no rights itself,
 * so whoever calls it directly must have settled them. Amounts and counts leave the database
 * divided by 1e4.
 */
import type { Call } from '../action.ts'
import type { Database, Row } from '../database.ts'
import { turnedCount } from '../ledger/promised.ts'
import { raw, sql } from '../sql.ts'
import { columnsOf, fromOf, writeOffState } from './columns.ts'
import type { DocumentKind, LineKind } from './kind.ts'
import { documentInReach } from './reach.ts'
import { cameBack } from './returns.ts'
import { accountChanges } from './sources.ts'

/** The document that the body names, with its lines and what follows once it is void, if the caller may see it. */
export function documentDetail(call: Call, kind: DocumentKind): Row {
  const { db, body } = call
  const doc = documentInReach(call, kind.type, body.text(kind.id))
  // For a void document this is false, and spreading false adds no fields.
  const follows = !doc.isWriteBack && {
    accountChanges: accountChanges(db, doc),
    cameBack: cameBack(call, doc),
  }
  return { ...savedDocument(db, kind, doc.docId), ...follows }
}

/** One document with its lines. */
export function savedDocument(db: Database, kind: DocumentKind, docId: string): Row {
  const { lines } = kind
  // The inner joins need the maker and the store to exist, and the result is taken as found, so
  // docId has to be that of a saved document.
  const doc = db.one(
    sql`SELECT ${columnsOf(kind)}, ${writeOffState} AS hxStatus, Doc.createTime, maker.userName AS createUserName,
      branchName, Doc.accountId, accountName, Doc.isRateAgreed, Doc.sendStatus, Doc.sendName, Doc.sendLinkPhone,
      Doc.sendAddress, Doc.sendDate, Doc.deliveryCompany, Doc.deliveryNo, Doc.deliveryFee / 1e4 AS deliveryFee
      FROM ${fromOf(kind)} JOIN User maker ON maker.userId = Doc.createUserId
        JOIN Branch b ON b.branchId = Doc.branchId
        LEFT JOIN Account a ON a.accountId = Doc.accountId
      WHERE Doc.docId = ${docId}`,
  )!
  const list = lines ? db.all(sql`${linesOf(lines)} WHERE l.docId = ${docId} ORDER BY lineId`) : []
  const serials = db.all(
    sql`SELECT lineId, serialId, serialNo FROM SerialFlow JOIN SerialNo USING (serialId) WHERE docId = ${docId}
      ORDER BY flowId`,
  )
  for (const line of list) {
    // Compared strictly, so this has to come before detailId is made a string on the next line.
    const own = serials.filter(serial => serial.lineId === line.detailId)
    line.detailId = String(line.detailId)
    // A line without serial numbers joins to an empty string, which is given out as null.
    line.serialNoString = own.map(serial => serial.serialNo).join(',') || null
    line.serialIdString = own.map(serial => serial.serialId).join(',') || null
  }
  const pictures = db.all(
    sql`SELECT annexId, annexName, relativePath FROM Annex WHERE busiId = ${docId} ORDER BY sort, annexId`,
  )
  return {
    ...doc,
    sysAnnexList: pictures.length ? pictures : null,
    ...(lines && {
      productCount: list.reduce((total, line) => total + Math.round(line[lines.count] * 1e4), 0) / 1e4,
      [lines.list]: list,
    }),
  }
}

/**
 * The ratio and the product name come from the line and not from the catalogue, so a saved
 * document reads the same after the goods are changed. Units, batches and locations that a line
 * may lack are left joins, lest the line itself disappear.
 */
const linesOf = ({ count, price = 'price', amt = 'amt', side, turned }: LineKind) =>
  raw`SELECT lineId AS detailId, l.productId, l.skuId, l.unitId AS productUnitId, unitName, l.ratio / 1e4 AS ratio, l.productName, productCode,
     specification, goodsUnit.barCode, giftFlag, l.count / 1e4 AS ${count}, l.price / 1e4 AS ${price},
     l.amt / 1e4 AS ${amt}, taxRate / 1e4 AS taxRate, taxAmt / 1e4 AS taxAmt, realAmt / 1e4 AS realAmt,
     l.discountAmt / 1e4 AS discountAmt, l.locationId, locationCode, l.remark, isSerial, isExpiry,
     expiryId, expiryNo, productDate, e.validDayNum, comboId${side ? `, side AS ${side}` : ''}${turned ? `, ${turnedCount('l')} / 1e4 AS ${turned}` : ''}
   FROM DocLine l JOIN Product USING (productId) JOIN ProductSku sku ON sku.skuId = l.skuId JOIN Unit ON Unit.unitId = l.unitId
     LEFT JOIN ProductUnit goodsUnit ON goodsUnit.productId = l.productId AND goodsUnit.unitId = l.unitId
     LEFT JOIN WarehouseLocation USING (locationId) LEFT JOIN ExpiryNo e USING (expiryId)`
