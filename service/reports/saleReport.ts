import { signedIn, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import { pageOfRows, type Where } from '../query.ts'
import { reported, visibleDocuments } from '../scope.ts'

/** What the goods of a document cost that left or came in; those still to be stocked out or in, what they cost now. */
const cost = (kept: string, moved: string) => `iif(isStocked, ${kept}, (
  SELECT total(abs(iif(isWaiting, count * coalesce(costPrice, 0) / 1e4, costAmt)))
  FROM StockMove LEFT JOIN SkuCost USING (skuId) WHERE docId = Doc.docId AND ${moved}))`

/**
 * The figures of sales and returns by day. An exchange is both: what was issued counts as sold, what came back as
 * returned. Amounts are without tax and before the whole-bill discount.
 */
const byDay = (documents: Where) => `
  SELECT substr(busiDate, 1, 10) AS busiDate, sum(type != 202) AS saleBillCount,
    sum(iif(type = 202, 0, otherFee)) / 1e4 AS saleOtherAmt, sum(iif(type = 202, otherFee, 0)) / 1e4 AS returnOtherAmt,
    sum(iif(type = 201, discountAmt, 0)) / 1e4 AS discountAmt,
    sum(iif(type = 201, lineAmt, issuedAmt)) / 1e4 AS saleAmt,
    sum(iif(type = 201, lineTaxAmt, issuedTaxAmt)) / 1e4 AS saleTaxAmt,
    sum(iif(type = 201, lineCount, issuedCount) / 1e4) / 1e4 AS saleCount,
    sum(iif(type = 201, 0, lineAmt)) / 1e4 AS returnAmt, sum(iif(type = 201, 0, lineTaxAmt)) / 1e4 AS returnTaxAmt,
    sum(iif(type = 201, 0, lineCount) / 1e4) / 1e4 AS returnCount,
    round(sum(${cost('outCostAmt', 'count < 0')})) / 1e4 AS costAmt,
    round(sum(${cost('inCostAmt', 'count > 0')})) / 1e4 AS returnCostAmt
  FROM Doc WHERE ${documents} AND type IN (201, 202, 250)
  GROUP BY 1 ORDER BY 1 DESC`

interface Day {
  busiDate: string
  saleAmt: number
  costAmt: number
  returnAmt: number
  returnCostAmt: number
  discountAmt: number
}

/** Costs and profits are for those who may see them; without the right to the report, everyone sees his own sales. */
function withProfit(day: Day, seesCost: boolean) {
  if (!seesCost)
    return { ...day, costAmt: null, returnCostAmt: null, grossProfitAmt: null, grossProfitRate: null }
  const grossProfitAmt = Math.round((day.saleAmt - day.costAmt) * 1e4) / 1e4
  return { ...day, grossProfitAmt, grossProfitRate: day.saleAmt ? grossProfitAmt / day.saleAmt : 0 }
}

/** Sales and returns of these documents, the newest day first. */
export const salesByDay = (db: Database, documents: Where) =>
  db.all<Day>(byDay(documents), ...documents.values)

export const saleReport: Actions = {
  'ReportForSale/PageQueryForBusiDate': signedIn(({ db, body, user }) => {
    const mayReport = user.may('50001V')
    const documents = reported(visibleDocuments(user), body).andIf(
      mayReport ? '' : user.userId,
      'busiUserId = ?',
    )
    const { list, total } = pageOfRows(body, salesByDay(db, documents))
    return { list: list.map(day => withProfit(day, mayReport && user.seesCost)), total }
  }),
}
