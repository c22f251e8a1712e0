import type { Call } from '../action.ts'
import type { Body } from '../body.ts'
import type { Row } from '../database.ts'
import { classWithSubclasses } from '../goods/classTree.ts'
import { plainCode } from '../goods/codes.ts'
import { matchingGoods, ofSkus } from '../goods/filter.ts'
import { skuRows } from '../goods/rows.ts'
import { stockScope } from '../goods/stockScope.ts'
import { pageOfRows, Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { raw, sql, type Sql } from '../sql.ts'

/**
 * What a report is about: kinds of documents, and its figures with what a document adds to each of them, as SQL over
 * `Doc` in 1/10000. Reports by day, partner and handler add up documents; those by goods add up lines, where `ofLines`
 * says the same over `Doc` and `DocLine`.
 */
export interface Subject {
  types: number[]
  partner?: 'custom' | 'supplier'
  ofDocuments: Record<string, string>
  ofLines?: Record<string, string>
}

/** Figures added up, all of them unless told, each under its name. Days without documents come to 0. */
export const sums = (figures: Record<string, string>, names = Object.keys(figures)) =>
  raw(names.map(name => `total(${figures[name]}) / 1e4 AS ${name}`).join(', '))

/**
 * Out of these documents, the valid ones of the days, people and places that a report asks for. An exchange belongs to
 * the warehouse that gave its goods out and to the one that took the others back.
 */
function reported(documents: Where, body: Body): Where {
  const place = body.text('warehouseId')
  return documents
    .and(sql`Doc.isWriteBack = 0 AND Doc.isDraft = 0`)
    .days(body, 'Doc.busiDate')
    .andIf(sql`Doc.busiUserId = ${body.text('busiUserId')}`)
    .andIf(sql`Doc.createUserId = ${body.text('createUserId')}`)
    .andIf(sql`Doc.branchId = ${body.text('queryBranchId')}`)
    .andIf(sql`Doc.warehouseId = ${place} OR Doc.type = ${types.exchange} AND Doc.inWarehouseId = ${place}`)
}

/** Out of these documents, those that the report adds up, as its filters narrow them. */
export function counted(call: Call, { types, partner }: Subject, documents: Where): Where {
  const where = reported(documents, call.body).and(sql`Doc.type IN (${raw(types)})`)
  return partner ? ofPartners(call, partner, where) : where
}

function ofPartners({ db, body, user }: Call, partner: 'custom' | 'supplier', documents: Where): Where {
  documents.andIf(sql`partnerId = ${body.text(`${partner}Id`)}`)
  const fields = ['Name', 'Code', 'ClassId'].map(field => body.text(partner + field))
  if (!fields.some(Boolean)) return documents
  const [name, code, classId] = fields as [string, string, string]
  const asked = new Where(sql`companyId = ${user.companyId}`)
    .search(name, `${partner}Name`)
    .search(code, `${partner}Code`)
  if (classId) asked.in('classId', classWithSubclasses(db, classId))
  const table = { custom: 'Custom', supplier: 'Supplier' }[partner]
  return documents.and(sql`partnerId IN (SELECT ${raw(partner)}Id FROM ${raw(table)} WHERE ${asked})`)
}

const goodsFields = ['skuId', 'productName', 'productCode', 'specialName', 'productClassId']

/** Whether the report asks for some of the goods only: then lines are added up, not whole documents. */
export const asksForGoods = ({ body }: Call) => goodsFields.some(field => body.text(field))

/** The lines of these documents that the report asks for: of its goods, and moved in its warehouse. */
export const linesOf = (call: Call, documents: Where): Where =>
  ofGoods(call, documents).andIf(
    sql`iif(Doc.type = ${types.exchange}
      AND side = 0, Doc.inWarehouseId, Doc.warehouseId) = ${call.body.text('warehouseId')}`,
  )

/** Whether a report is about a month at most. */
const isShort = ({ body }: Call) =>
  Date.parse(body.text('busiDateEnd')) - Date.parse(body.text('busiDateStart')) <= 31 * 86_400_000

/**
 * Out of these, the goods that the report asks for. What was sold of them in all the years is more than what was sold on a
 * few days: there the "+" keeps SQLite from beginning with the goods.
 */
export function ofGoods(call: Call, lines: Where): Where {
  const { body } = call
  lines.andIf(sql`skuId = ${body.text('skuId')}`)
  if (!goodsFields.slice(1).some(field => body.text(field))) return lines
  const asked = matchingGoods(call, ofSkus)
    .search(body.text('productName'), ofSkus[0]!)
    .search(plainCode(body.text('productCode')), ofSkus[1]!)
    .search(body.text('specialName'), `coalesce(s.specification, '')`)
  return lines.and(
    sql`${raw(isShort(call) ? '+' : '')}skuId IN (SELECT s.skuId FROM ProductSku s JOIN Product p USING (productId)
      WHERE ${asked})`,
  )
}

/** The figures by day, the newest first. */
export const byDay = ({ db, body }: Call, { ofDocuments }: Subject, documents: Where) =>
  pageOfRows(
    body,
    db.all(
      sql`SELECT substr(busiDate, 1, 10) AS busiDate, ${sums(ofDocuments)} FROM Doc WHERE ${documents} GROUP BY 1
        ORDER BY 1 DESC`,
    ),
  )

/** The figures by partner or handler, with columns out of the record that `named` joins by its id. */
export const byPeople = (
  call: Call,
  { ofDocuments }: Subject,
  documents: Where,
  { key, named, columns, order }: Record<'key' | 'named' | 'columns' | 'order', Sql>,
) =>
  ranked(call, {
    select: sql`${columns}, figures.*`,
    from: sql`(SELECT ${key}, ${sums(ofDocuments)} FROM Doc WHERE ${documents} GROUP BY ${key}) figures
      LEFT JOIN ${named}`,
    order,
  })

/** The figures by goods. */
export function byGoods(call: Call, { ofLines }: Subject, documents: Where, order: Sql) {
  const lines = linesOf(call, documents)
  const { list, total } = ranked(call, {
    select: sql`*`,
    from: sql`(SELECT skuId, ${sums(ofLines!)} FROM Doc JOIN DocLine USING (docId) WHERE ${lines} GROUP BY skuId)`,
    order: sql`${order}, skuId`,
  })
  return { list: withGoods(call, list), total }
}

/** A page of groups in the order of a figure. To know the first of them all have to be added up, so they are counted on the way. */
export function ranked(
  { db, body }: Call,
  { select, from, order }: Record<'select' | 'from' | 'order', Sql>,
): { list: Row[]; total: number } {
  const pageSize = Math.min(Math.max(body.whole('pageSize', 15), 1), 1000)
  const page = Math.max(body.whole('page', 1), 1)
  const rows = db.all(
    sql`SELECT ${select}, count(*) OVER () AS total FROM ${from}
      ORDER BY ${order} LIMIT ${pageSize} OFFSET ${(page - 1) * pageSize}`,
  )
  // Behind the last page there is no row to tell it.
  const total = rows[0]?.total ?? (page > 1 ? db.value(sql`SELECT count(*) FROM ${from}`) : 0)
  return { list: rows.map(({ total: _, ...row }) => row), total }
}

/** The stock beside the figures: in the chosen warehouse, or in those of the store that the report is about. */
export const stockBeside = (call: Call): Where =>
  stockScope(call, 'warehouseId').andIf(
    sql`warehouseId IN (SELECT warehouseId FROM Warehouse WHERE branchId = ${call.body.text('queryBranchId')})`,
  )

/** What was added up by goods, with what reports tell of these, and how much of them is there. */
export function withGoods(call: Call, rows: Row[]): Row[] {
  const goods = skuRows(
    call,
    rows.map(({ skuId }) => skuId),
    stockBeside(call),
  )
  return rows.map((row, position) => {
    const { productName, productCode, specification, barCode, unitName, relativePath, realCount, ...more } =
      goods[position]!
    return {
      productName,
      productCode,
      specification,
      barCode,
      unitName,
      realCount,
      mainPictureURL: relativePath,
      // Without their prices, which not everyone may see.
      sysProductUnitList: (more.sysProductUnitList as Row[]).map(({ unitId, unitName, ratio, isMain }) => ({
        unitId,
        unitName,
        ratio,
        isMain,
      })),
      ...row,
    }
  })
}
