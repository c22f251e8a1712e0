import type { Call } from '../action.ts'
import type { Value } from '../database.ts'
import { pageOf, Where } from '../query.ts'
import { moves, readableDocuments, visibleDocuments } from '../scope.ts'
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
  const where = documents
    .and(`Doc.type IN (${types})`)
    .andIf(body.number('isWriteBack'), 'Doc.isWriteBack = ?')
    .andIf(body.text('busiUserId'), 'Doc.busiUserId = ?')
    .andIf(body.text('createUserId'), 'Doc.createUserId = ?')
    .andIf(
      body.text('queryBranchId'),
      kind.crossesStores ? `Doc.branchId = ? OR ${moves('= ?')}` : 'Doc.branchId = ?',
    )
    .andIf(body.text('accountId'), 'Doc.accountId = ?')
    .andIf(body.text('orderId'), 'Doc.sourceId = ?')
    .andIf(body.number('isInvoice'), 'Doc.isInvoice = ?')
    .andIf(body.text('busiDateStart').slice(0, 10), 'Doc.busiDate >= ?')
  const end = body.text('busiDateEnd').slice(0, 10)
  if (end) where.and('Doc.busiDate < ?', `${end}U`) // after every time of that day: "T" comes before "U"
  kind.warehouses.forEach((field, i) => where.andIf(body.text(field), `${warehouseColumns[i]} = ?`))
  if (body.flag('isNeedHx')) where.and(`${openAmt} != 0`)
  if (body.text('hxStatus') === '3') where.and(`${leftAmt} > 0`)
  kind.asks?.(where, body, db)
  if (kind.subType) where.andIf(body.text(kind.subType), 'Doc.subType = ?')
  if (kind.stocked) where.andIf(body.number(kind.stocked.field), 'Doc.isStocked = ?')
  if (kind.partner) {
    where.andIf(body.text(kind.partner.id), 'Doc.partnerId = ?')
    const name = body.text(kind.partner.name)
    if (name) where.and(...partnersNamed(kind, user.companyId, name))
  }
  for (const part of partsOf(body.text('searchKey'))) where.and(...holding(kind, user.companyId, part))
  return where
}

type Condition = [condition: string, ...values: Value[]]

/** The documents of partners so called. Names are looked up once, not for each of a hundred thousand documents. */
function partnersNamed({ partner }: DocumentKind, companyId: string, keyword: string): Condition {
  const { table, id, name } = partner!
  const partners = new Where('companyId = ?', companyId).search(keyword, name)
  return [`Doc.partnerId IN (SELECT ${id} FROM ${table} WHERE ${partners})`, ...partners.values]
}

/** A part of the keyword stands in the number, the remark, the partner's name or in what any of the goods is called. */
function holding(kind: DocumentKind, companyId: string, keyword: string): Condition {
  const texts = new Where('1').search(keyword, 'Doc.code', 'Doc.remark')
  const goods = new Where('Product.companyId = ?', companyId).search(
    keyword,
    `(productName || coalesce(specification, ''))`,
  )
  const inGoods: Condition = [
    `Doc.docId IN (SELECT docId FROM DocLine WHERE skuId IN (
       SELECT skuId FROM ProductSku JOIN Product USING (productId) WHERE ${goods}))`,
    ...goods.values,
  ]
  const parts: Condition[] = [
    [`${texts}`, ...texts.values],
    ...(kind.lines ? [inGoods] : []),
    ...(kind.partner ? [partnersNamed(kind, companyId, keyword)] : []),
  ]
  return [parts.map(([condition]) => condition).join(' OR '), ...parts.flatMap(([, ...values]) => values)]
}

/** Without a partner's name, a document is told by its goods. */
const goodsNames = `(SELECT group_concat(productName, ';' ORDER BY lineId) FROM DocLine WHERE docId = Doc.docId)`

/** A page of the documents that the caller may see, or of those that are his to work with, newest first. */
export function documentPage(
  call: Call,
  kind: DocumentKind,
  documents = (kind.crossesStores ? readableDocuments : visibleDocuments)(call.user, kind.isApproved),
  types = [kind.type],
) {
  const where = asked(call, kind, documents, types)
  return pageOf(call.db, call.body, {
    select: `${columnsOf(kind)}${kind.partner || !kind.lines ? '' : `, ${goodsNames} AS productName`}`,
    from: fromOf(kind),
    total: countDocuments(call.db, where),
    where,
    order: 'Doc.busiDate DESC, Doc.rowid DESC',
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
  return call.db.one(`SELECT ${sums.join(', ')} FROM Doc WHERE ${where}`, ...where.values)
}
