import type { Call } from '../action.ts'
import type { Database } from '../database.ts'
import { goodsOfCode } from '../goods/codes.ts'
import { pageOf, Where } from '../query.ts'
import { moves, readableDocuments, visibleDocuments } from '../scope.ts'
import { among, raw, sql, type Sql } from '../sql.ts'
import { partsOf } from '../words.ts'
import { columnsOf, fromOf, warehouseColumns } from './columns.ts'
import { countDocuments } from './count.ts'
import type { DocumentKind } from './kind.ts'
import { leftAmt, openAmt } from './open.ts'

/**
 * Out of these documents, those of the kind that the body asks for, or of other types under its names. Flags are numbers:
 * texts would be converted row by row.
 */
export function asked(
  { db, user, body }: Call,
  kind: DocumentKind,
  documents: Where,
  types = [kind.type],
): Where {
  const store = body.text('queryBranchId')
  const where = documents
    .and(sql`Doc.type IN (${raw(types)})`)
    .andIf(sql`Doc.isWriteBack = ${body.number('isWriteBack')}`)
    .andIf(sql`Doc.busiUserId = ${body.text('busiUserId')}`)
    .andIf(sql`Doc.createUserId = ${body.text('createUserId')}`)
    .andIf(
      kind.crossesStores
        ? sql`Doc.branchId = ${store} OR ${moves(sql`= ${store}`)}`
        : sql`Doc.branchId = ${store}`,
    )
    .andIf(sql`Doc.accountId = ${body.text('accountId')}`)
    .andIf(sql`Doc.sourceId = ${body.text('orderId')}`)
    .andIf(sql`Doc.isInvoice = ${body.number('isInvoice')}`)
    .days(body, 'Doc.busiDate')
  kind.warehouses.forEach((field, i) => where.andIf(sql`${raw(warehouseColumns[i]!)} = ${body.text(field)}`))
  if (body.flag('isNeedHx')) where.and(sql`${openAmt} != 0`)
  if (body.text('hxStatus') === '3') where.and(sql`${leftAmt} > 0`)
  kind.asks?.(where, body, db)
  if (kind.subType) where.andIf(sql`Doc.subType = ${body.text(kind.subType)}`)
  if (kind.stocked) where.andIf(sql`Doc.isStocked = ${body.number(kind.stocked.field)}`)
  if (kind.partner) {
    where.andIf(sql`Doc.partnerId = ${body.text(kind.partner.id)}`)
    const name = body.text(kind.partner.name)
    if (name) where.and(partnersNamed(kind, user.companyId, name))
  }
  for (const part of partsOf(body.text('searchKey'))) where.and(holding(db, kind, user.companyId, part))
  return where
}

/** The documents of partners so called. Names are looked up once, not for each of a hundred thousand documents. */
function partnersNamed({ partner }: DocumentKind, companyId: string, keyword: string): Sql {
  const { table, id, name } = partner!
  const partners = new Where(sql`companyId = ${companyId}`).search(keyword, name)
  return sql`Doc.partnerId IN (SELECT ${raw(id)} FROM ${raw(table)} WHERE ${partners})`
}

/**
 * A part of the keyword stands in the number, the remark, the partner's name or in what any of the goods is called, or it
 * is the code on their label.
 */
function holding(db: Database, kind: DocumentKind, companyId: string, keyword: string): Sql {
  const texts = new Where(sql`1`).search(keyword, 'Doc.code', 'Doc.remark')
  const goods = new Where(sql`Product.companyId = ${companyId}`).search(
    keyword,
    `(productName || coalesce(specification, ''))`,
  )
  const labelled = kind.lines ? goodsOfCode(db, companyId, keyword) : []
  const ofGoods = sql`OR Doc.docId IN (SELECT docId FROM DocLine WHERE skuId IN (
    SELECT skuId FROM ProductSku JOIN Product USING (productId) WHERE ${goods}
      OR skuId IN ${among(labelled.map(({ skuId }) => skuId))}
      OR productId IN ${among(labelled.map(({ skuId, productId }) => (skuId ? null : productId)))}))`
  const ofPartner = kind.partner ? sql`OR ${partnersNamed(kind, companyId, keyword)}` : sql``
  return sql`${texts} ${kind.lines ? ofGoods : sql``} ${ofPartner}`
}

/** Without a partner's name, a document is told by its goods. */
const goodsNames = raw`, (SELECT group_concat(productName, ';' ORDER BY lineId) FROM DocLine
  WHERE docId = Doc.docId) AS productName`

/** A page of the documents that the caller may see, or of those that are his to work with, newest first. */
export function documentPage(
  call: Call,
  kind: DocumentKind,
  documents = (kind.crossesStores ? readableDocuments : visibleDocuments)(call.user, kind.isApproved),
  types = [kind.type],
) {
  const where = asked(call, kind, documents, types)
  return pageOf(call.db, call.body, {
    select: sql`${columnsOf(kind)} ${kind.partner || !kind.lines ? sql`` : goodsNames}`,
    from: fromOf(kind),
    total: countDocuments(call.db, where),
    where,
    order: sql`Doc.busiDate DESC, Doc.rowid DESC`,
  })
}

/** Sums over the whole query of a list, one for each amount of the kind, and of what is still open. */
export function documentTotals(call: Call, kind: DocumentKind, documents = visibleDocuments(call.user)) {
  const where = asked(call, kind, documents)
  const { discountRate: _, ...amounts } = kind.amounts
  const sums = Object.entries(amounts).map(
    ([column, field]) => `coalesce(sum(${column}), 0) / 1e4 AS ${field}`,
  )
  if (kind.partner && kind.owes) sums.push(`coalesce(sum(${openAmt}), 0) / 1e4 AS openAmt`)
  return call.db.one(sql`SELECT ${raw(sums)} FROM Doc WHERE ${where}`)
}
