/*
 * Turns a `DocumentKind` and the caller's request into SQL that lists, sums or opens documents.
 * The kind supplies table, column and field names, which are written into the SQL text, while what
 * the body asks for travels separately as values for the placeholders. `columnsOf` and
 * `documentsWhere` use the aliases `handler` and `partner`, so their text needs `fromOf` in the
 * same query. The list and its totals share one condition and therefore speak of the same
 * documents. Amounts are stored in ten-thousandths and divided by 1e4 on their way out.
 */
import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { pageOf, Where } from '../query.ts'
import { found } from '../refusal.ts'
import { visibleDocuments } from '../scope.ts'
import type { DocumentKind } from './kind.ts'

/** What of a bill was settled by receipts, payments or returns that are still valid. */
const settledAmt = `coalesce((SELECT sum(amt) FROM WriteOff JOIN Doc payer ON payer.docId = payerDocId
  WHERE billDocId = Doc.docId AND payer.isWriteBack = 0), 0)`

/**
 * `sum` over no invoice records is NULL, which `coalesce` turns into 0, so a bill without invoices
 * shows 0 instead of an empty field.
 */
const invoicedAmt = 'coalesce((SELECT sum(invoiceAmt) FROM InvoiceRecord WHERE docId = Doc.docId), 0)'

/** What is still open of a bill: the lists' "未结清". */
const openAmt = `(Doc.dueAmt - Doc.paidAmt - ${settledAmt})`

/**
 * Parts that a kind doesn't have come out falsy and are dropped before the join, so no stray comma
 * or foreign column gets into the SELECT.
 */
function columnsOf(kind: DocumentKind): string {
  // 1e4 is a floating-point number in SQL: 24800 / 1e4 gives 2.48, where the integer 10000 would
  // cut it to 2.
  const amounts = Object.entries(kind.amounts).map(([column, field]) => `Doc.${column} / 1e4 AS ${field}`)
  // `typeName` and the partner's name come from tables that `fromOf` joins under the same
  // conditions as here; change both together.
  return [
    `Doc.docId AS ${kind.id}, Doc.code AS ${kind.code}, Doc.busiDate AS ${kind.date}, Doc.isWriteBack, Doc.remark, Doc.branchId,
     Doc.busiUserId, handler.userName AS busiUserName, Doc.isInvoice, Doc.warehouseId, warehouseName,
     EXISTS (SELECT 1 FROM Annex WHERE busiId = Doc.docId) AS isAnnexs`,
    ...amounts,
    kind.subType &&
      `${kind.subType === 'saleType' ? 'CAST(Doc.subType AS INTEGER)' : 'Doc.subType'} AS ${kind.subType}`,
    kind.storageType && 'typeName',
    kind.stocked && `Doc.isStocked AS ${kind.stocked.field}`,
    kind.partner && `Doc.partnerId AS ${kind.partner.id}, partner.${kind.partner.name}`,
    kind.owes && `${settledAmt} / 1e4 AS hxAmount`,
    kind.owes && `${invoicedAmt} / 1e4 AS invoiceAmt`,
  ]
    .filter(Boolean)
    .join(', ')
}

/**
 * These are left joins because a document may lack a handler, a warehouse or a partner. An inner
 * join would drop it from the list and from the totals.
 */
function fromOf({ partner, storageType }: DocumentKind): string {
  return `Doc LEFT JOIN User handler ON handler.userId = Doc.busiUserId LEFT JOIN Warehouse USING (warehouseId)
    ${partner ? `LEFT JOIN ${partner.table} partner ON partner.${partner.id} = Doc.partnerId` : ''}
    ${storageType ? 'LEFT JOIN StorageType ON typeId = Doc.subType' : ''}`
}

/** The documents that the caller may see, narrowed by what the body asks for. */
export function documentsWhere({ user, body }: Call, kind: DocumentKind): Where {
  // The condition starts with what the caller may see, and the filters are added to it with AND,
  // so a request can narrow that but not widen it. The start is cut to its day:
  // "2026-05-01T09:00:00" is longer than "2026-05-01" and sorts after it, so the whole first day
  // is in.
  const where = visibleDocuments(user)
    .and('Doc.type = ?', kind.type)
    .andIf(body.text('isWriteBack'), 'Doc.isWriteBack = ?')
    .andIf(body.text('busiUserId'), 'Doc.busiUserId = ?')
    .andIf(body.text('createUserId'), 'Doc.createUserId = ?')
    .andIf(body.text('queryBranchId'), 'Doc.branchId = ?')
    .andIf(body.text('warehouseId'), 'Doc.warehouseId = ?')
    .andIf(body.text('accountId'), 'Doc.accountId = ?')
    .andIf(body.text('busiDateStart').slice(0, 10), 'Doc.busiDate >= ?')
  // Cut to the day before the "U" is added: "2026-05-02U" lies above "2026-05-02T23:59:59" and
  // below "2026-05-03". With a time left in it, later documents of that day would be lost.
  const end = body.text('busiDateEnd').slice(0, 10)
  if (end) where.and('Doc.busiDate < ?', `${end}U`) // after every time of that day: "T" comes before "U"
  if (kind.subType) where.andIf(body.text(kind.subType), 'Doc.subType = ?')
  if (kind.stocked) where.andIf(body.text(kind.stocked.field), 'Doc.isStocked = ?')
  // The alias `partner` exists only for kinds with a partner; outside this branch the query would
  // fail for the others.
  if (kind.partner) {
    where.andIf(body.text(kind.partner.id), 'Doc.partnerId = ?')
    where.search(body.text(kind.partner.name), `partner.${kind.partner.name}`)
  }
  const keyword = body.text('searchKey')
  if (keyword) {
    // The bare `docId` is that of `DocLine`, since this condition runs inside the EXISTS below. A
    // document with several matching lines thus still appears once.
    const goods = new Where('docId = Doc.docId').search(keyword, 'productName')
    const texts = new Where('1').search(
      keyword,
      'Doc.code',
      'Doc.remark',
      ...(kind.partner ? [`partner.${kind.partner.name}`] : []),
    )
    // The values must follow the order of the placeholders in the text: first those of the header,
    // then those of the goods.
    where.and(`(${texts}) OR EXISTS (SELECT 1 FROM DocLine WHERE ${goods})`, ...texts.values, ...goods.values)
  }
  // Tests for unequal rather than greater, so bills with a negative remainder are listed as well.
  if (kind.owes && body.flag('isNeedHx')) where.and(`${openAmt} != 0`)
  return where
}

/** Without a partner's name, a document is told by its goods. */
const goodsNames = `(SELECT group_concat(productName, ';' ORDER BY lineId) FROM DocLine WHERE docId = Doc.docId)`

/**
 * `docId` breaks ties between documents of the same time; without it, their order could change
 * from one page to the next.
 */
export function documentPage(call: Call, kind: DocumentKind, order = 'Doc.busiDate DESC, Doc.docId') {
  const { db, body } = call
  return pageOf(db, body, {
    select: `${columnsOf(kind)}${kind.partner ? '' : `, ${goodsNames} AS productName`}`,
    from: fromOf(kind),
    where: documentsWhere(call, kind),
    order,
  })
}

/** Sums over the whole query of a list, one for each amount of the kind. */
export function documentTotals(call: Call, kind: DocumentKind) {
  const where = documentsWhere(call, kind)
  const sums = Object.entries(kind.amounts).map(
    ([column, field]) => `coalesce(sum(Doc.${column}), 0) / 1e4 AS ${field}`,
  )
  // Only columns of `Doc` are summed, but the joins are needed because the condition may name
  // `partner`.
  return call.db.one(`SELECT ${sums.join(', ')} FROM ${fromOf(kind)} WHERE ${where}`, ...where.values)
}

/** One document with its lines; whoever knows its id may read it. */
export function documentDetail({ db, user, body }: Call, kind: DocumentKind): Row {
  const { id, lines } = kind
  // Company and type are part of the condition, so an id of another company or another kind finds
  // nothing. The account is joined loosely, as a document may have none.
  const doc = found(
    db.one(
      `SELECT ${columnsOf(kind)}, Doc.createTime, maker.userName AS createUserName, branchName, Doc.accountId, accountName,
         Doc.sendStatus, Doc.sendName, Doc.sendLinkPhone, Doc.sendAddress, Doc.sendDate, Doc.deliveryCompany, Doc.deliveryNo,
         Doc.deliveryFee / 1e4 AS deliveryFee
       FROM ${fromOf(kind)} JOIN User maker ON maker.userId = Doc.createUserId JOIN Branch b ON b.branchId = Doc.branchId
         LEFT JOIN Account a ON a.accountId = Doc.accountId
       WHERE Doc.docId = ? AND Doc.companyId = ? AND Doc.type = ?`,
      body.text(id),
      user.companyId,
      kind.type,
    ),
  )
  // `doc[id]` is the `docId`, which `columnsOf` returned under the kind's own name. `?1` stands in
  // two places for that one value.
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
    doc[id],
  )
  const serials = db.all(
    'SELECT lineId, serialId, serialNo FROM SerialFlow JOIN SerialNo USING (serialId) WHERE docId = ? ORDER BY flowId',
    doc[id],
  )
  for (const line of list) {
    // Compared before `detailId` becomes text below; a number and a string are never equal under
    // `===`.
    const own = serials.filter(serial => serial.lineId === line.detailId)
    line.detailId = String(line.detailId)
    // Both strings are built from the same rows in the same order, so the n-th number belongs to
    // the n-th id. An empty string becomes null.
    line.serialNoString = own.map(serial => serial.serialNo).join(',') || null
    line.serialIdString = own.map(serial => serial.serialId).join(',') || null
  }
  const pictures = db.all(
    'SELECT annexId, annexName, relativePath FROM Annex WHERE busiId = ? ORDER BY sort, annexId',
    doc[id],
  )
  // A kind without `dueAmt` looks up the field '', finds nothing and counts as 0.
  const due = doc[kind.amounts.dueAmt ?? ''] ?? 0
  // Of 100 due, nothing settled gives `hxStatus` 0, 40 gives 1, and 100 or more gives 2. Counts
  // are added in ten-thousandths, since 0.1 + 0.2 as fractions would show as 0.30000000000000004.
  // They are added as they stand on the lines, so a box counts as one, like a piece.
  return {
    ...doc,
    hxStatus: !doc.hxAmount ? 0 : doc.hxAmount < due ? 1 : 2,
    productCount: list.reduce((total, line) => total + line[lines.count] * 1e4, 0) / 1e4,
    sysAnnexList: pictures.length ? pictures : null,
    [lines.list]: list,
  }
}
