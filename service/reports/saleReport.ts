import { allowed, signedIn, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { pageOf, type Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { ownDocuments } from '../scope.ts'
import { raw, sql } from '../sql.ts'
import { documentsBehind } from './documentsBehind.ts'
import { asksForGoods, byDay, byGoods, byPeople, counted, linesOf, sums, type Subject } from './figures.ts'

const { sale, saleReturn, exchange } = types

/** What the goods of a document cost that left or came in; those still to be stocked out or in, what they cost now. */
export const cost = (kept: string, moved: string) => `iif(isStocked, ${kept}, (
  SELECT total(abs(iif(isWaiting, round(count * coalesce(costPrice, 0) / 1e4), costAmt)))
  FROM StockMove LEFT JOIN SkuCost USING (skuId) WHERE docId = Doc.docId AND ${moved}))`
const lineCost = `iif(isStocked, DocLine.costAmt,
  round(count * ratio / 1e8 * coalesce((SELECT costPrice FROM SkuCost WHERE skuId = DocLine.skuId), 0)))`

/** An exchange is both: what was issued counts as sold, what came back as returned. */
const isSold = raw`(type = ${sale} OR side = 1)`
const sold = (amt: string) => `iif(${isSold}, ${amt}, 0)`
const returned = (amt: string) => `iif(${isSold}, 0, ${amt})`

/**
 * Sales and returns. Amounts are without tax and before the whole-bill discount; by goods, fee and discount of the bill
 * are spread over its lines.
 */
export const sales: Subject = {
  types: [sale, saleReturn, exchange],
  partner: 'custom',
  ofDocuments: {
    saleBillCount: `(type != ${saleReturn}) * 1e4`,
    saleAmt: `iif(type = ${sale}, lineAmt, issuedAmt)`,
    saleTaxAmt: `iif(type = ${sale}, lineTaxAmt, issuedTaxAmt)`,
    saleCount: `iif(type = ${sale}, lineCount, issuedCount)`,
    saleOtherAmt: `iif(type = ${saleReturn}, 0, otherFee)`,
    discountAmt: `iif(type = ${saleReturn}, 0, discountAmt)`,
    costAmt: cost('outCostAmt', 'count < 0'),
    returnBillCount: `(type != ${sale}) * 1e4`,
    returnAmt: `iif(type = ${sale}, 0, lineAmt)`,
    returnTaxAmt: `iif(type = ${sale}, 0, lineTaxAmt)`,
    returnCount: `iif(type = ${sale}, 0, lineCount)`,
    returnOtherAmt: `iif(type = ${saleReturn}, otherFee, 0)`,
    returnCostAmt: cost('inCostAmt', 'count > 0'),
  },
  ofLines: {
    saleAmt: sold('amt'),
    saleTaxAmt: sold('taxAmt'),
    saleCount: sold('count * ratio / 1e4'),
    saleOtherAmt: `iif(type = ${saleReturn}, 0, feeShare)`,
    discountAmt: sold('discountShare'),
    costAmt: sold(lineCost),
    returnAmt: returned('amt'),
    returnTaxAmt: returned('taxAmt'),
    returnCount: returned('count * ratio / 1e4'),
    returnOtherAmt: `iif(type = ${saleReturn}, feeShare, 0)`,
    returnCostAmt: returned(lineCost),
  },
}

/** The same for a report. In an exchange goods may leave one warehouse and come back into another: each has its own side. */
export function salesOf({ db, body, user }: Call): Subject {
  const place = db.value<string | null>(
    sql`SELECT quote(warehouseId) FROM Warehouse
      WHERE companyId = ${user.companyId} AND warehouseId = ${body.text('warehouseId')}`,
  )
  if (!place) return sales
  const here = Object.entries(sales.ofDocuments).map(([name, amt]) => {
    const moved = name.startsWith('return') ? 'Doc.inWarehouseId' : 'Doc.warehouseId'
    return [name, `iif(type = ${exchange} AND ${moved} != ${place}, 0, ${amt})`]
  })
  return { ...sales, ofDocuments: Object.fromEntries(here) }
}

/** What is left of the figures when one is taken off the other. */
const withNet = (figures: Record<string, string>) => ({
  ...figures,
  worthAmt: `${figures.saleAmt} - ${figures.returnAmt}`,
  grossProfitAmt: `${figures.saleAmt} - ${figures.costAmt}`,
})

const mayReport = ({ user }: Call) => user.may('saleReport.see')
const seesCost = (call: Call) => mayReport(call) && call.user.seesCost

/** Costs and profits are for those who may see them. */
const withProfits = ({ list, total }: { list: Row[]; total: number }, seesCost: boolean) => ({
  total,
  list: list.map((row): Row => {
    if (!seesCost)
      return { ...row, costAmt: null, returnCostAmt: null, grossProfitAmt: null, grossProfitRate: null }
    const grossProfitAmt = Math.round((row.saleAmt - row.costAmt) * 1e4) / 1e4
    return { ...row, grossProfitAmt, grossProfitRate: row.saleAmt ? grossProfitAmt / row.saleAmt : 0 }
  }),
})

/** Without the right to the report, everyone sees his own sales. */
const ownSales = (call: Call): Where =>
  counted(call, sales, ownDocuments(call.user)).andIf(
    sql`busiUserId = ${mayReport(call) ? '' : call.user.userId}`,
  )

/** What is left after returns, as reports show it. */
const mostSold = raw`saleAmt - returnAmt DESC, saleCount - returnCount DESC`

export const saleReport: Actions = {
  'ReportForSale/PageQueryForBusiDate': signedIn(call =>
    withProfits(byDay(call, salesOf(call), ownSales(call)), seesCost(call)),
  ),

  'ReportForSale/PageQueryForCustom': allowed('saleReport.see', call => {
    const customers = byPeople(call, salesOf(call), ownSales(call), {
      key: sql`partnerId`,
      named: sql`Custom ON customId = partnerId`,
      columns: sql`customId, customCode, customName`,
      order: sql`${mostSold}, customCode`,
    })
    return withProfits(customers, seesCost(call))
  }),

  'ReportForSale/PageQueryForProduct': allowed('saleReport.see', call =>
    withProfits(byGoods(call, sales, ownSales(call), mostSold), seesCost(call)),
  ),

  /** Over all goods of the query; where it asks for all of them, documents are added up, which are fewer than lines. */
  'ReportForSale/PageQueryForProductTotal': allowed('saleReport.see', call => {
    const ofSome = asksForGoods(call)
    const [figures, from] = ofSome
      ? [sales.ofLines!, 'Doc JOIN DocLine USING (docId)']
      : [salesOf(call).ofDocuments, 'Doc']
    const where = ofSome ? linesOf(call, ownSales(call)) : ownSales(call)
    const totals = ['saleAmt', 'saleCount', 'returnAmt', 'returnCount']
    return call.db.one(sql`SELECT ${sums(figures, totals)} FROM ${raw(from)} WHERE ${where}`)
  }),

  /** The lines behind the figures of some goods: what was sold, and with a minus what came back. */
  'Sale/DetailPageQuery': allowed('saleReport.see', call =>
    pageOf(call.db, call.body, {
      select: sql`lineId, docId AS saleId, type AS busiType, Doc.code AS saleCode, busiDate AS saleDate,
        customName, iif(${isSold}, amt, -amt) / 1e4 AS saleAmt, iif(${isSold}, count, -count) / 1e4 AS saleCount,
        unitName, EXISTS (SELECT 1 FROM Annex WHERE busiId = docId) AS isAnnexs, isStocked AS outStatus,
        isWriteBack`,
      from: sql`DocLine JOIN Doc USING (docId) LEFT JOIN Unit USING (unitId)
        LEFT JOIN Custom ON customId = partnerId`,
      where: linesOf(call, ownSales(call)),
      order: sql`busiDate DESC, lineId DESC`,
    }),
  ),

  /** Who sold how much, the most profitable first, also for those who may not see the profit: it is the main account's. */
  'ReportForPerformance/PageQueryForEmployee': allowed('performance.see', call => {
    const people = byPeople(call, salesOf(call), counted(call, sales, ownDocuments(call.user)), {
      key: sql`busiUserId`,
      named: sql`User ON userId = busiUserId`,
      columns: sql`userName AS busiUserName`,
      order: sql`saleAmt - costAmt DESC, saleAmt DESC, userName`,
    })
    const { list, total } = withProfits(people, call.user.isAdmin)
    // Here the counts are those of documents.
    return {
      total,
      list: list.map(({ saleBillCount, returnBillCount, ...person }) => ({
        ...person,
        saleCount: saleBillCount,
        returnCount: returnBillCount,
      })),
    }
  }),

  ...documentsBehind(
    'ReportForSale',
    ['saleReport.see', 'performance.see'],
    call => ({
      ...sales,
      ofDocuments: withNet(salesOf(call).ofDocuments),
      ofLines: withNet(sales.ofLines!),
    }),
    { isHidden: (call, figure) => /cost|profit/i.test(figure) && !seesCost(call) },
  ),
}
