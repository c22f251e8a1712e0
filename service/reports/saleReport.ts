import { signedIn, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import { pageOfRows, type Where } from '../query.ts'
import { reported, visibleDocuments } from '../scope.ts'

/**
 * The figures of sales and returns by day. An exchange is both: what was issued counts as sold, what came back as
 * returned. Amounts are without tax and before the whole-bill discount; goods still to be stocked out count at what
 * they cost now.
 */
const byDay = (documents: Where) => `
  WITH bill AS (
    SELECT docId, type, substr(busiDate, 1, 10) AS busiDate, otherFee, discountAmt FROM Doc
    WHERE ${documents} AND type IN (201, 202, 250)),
  day AS (
    SELECT busiDate, sum(type != 202) AS saleBillCount, sum(iif(type = 202, 0, otherFee)) AS saleOtherAmt,
      sum(iif(type = 202, otherFee, 0)) AS returnOtherAmt, sum(iif(type = 201, discountAmt, 0)) AS discountAmt
    FROM bill GROUP BY busiDate),
  goods AS (
    SELECT busiDate, type = 201 OR side = 1 AS sold, sum(amt) AS amt, sum(taxAmt) AS taxAmt,
      sum(count * ratio / 1e4) AS count
    FROM bill JOIN DocLine USING (docId) GROUP BY busiDate, sold),
  cost AS (
    SELECT bill.busiDate, count < 0 AS sold, sum(abs(iif(isWaiting, count * coalesce(costPrice, 0) / 1e4, costAmt))) AS costAmt
    FROM bill JOIN StockMove USING (docId) LEFT JOIN SkuCost USING (skuId) GROUP BY bill.busiDate, sold)
  SELECT day.busiDate, saleBillCount, saleOtherAmt / 1e4 AS saleOtherAmt, returnOtherAmt / 1e4 AS returnOtherAmt,
    discountAmt / 1e4 AS discountAmt,
    coalesce(out.amt, 0) / 1e4 AS saleAmt, coalesce(out.taxAmt, 0) / 1e4 AS saleTaxAmt, coalesce(out.count, 0) / 1e4 AS saleCount,
    coalesce(back.amt, 0) / 1e4 AS returnAmt, coalesce(back.taxAmt, 0) / 1e4 AS returnTaxAmt,
    coalesce(back.count, 0) / 1e4 AS returnCount,
    round(coalesce(outCost.costAmt, 0)) / 1e4 AS costAmt, round(coalesce(backCost.costAmt, 0)) / 1e4 AS returnCostAmt
  FROM day
    LEFT JOIN goods AS out ON out.busiDate = day.busiDate AND out.sold
    LEFT JOIN goods AS back ON back.busiDate = day.busiDate AND NOT back.sold
    LEFT JOIN cost AS outCost ON outCost.busiDate = day.busiDate AND outCost.sold
    LEFT JOIN cost AS backCost ON backCost.busiDate = day.busiDate AND NOT backCost.sold
  ORDER BY day.busiDate DESC`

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
