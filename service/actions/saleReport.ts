/*
 * Reports sales, returns, costs and profit per business day. salesByDay turns the caller's view
 * and the filters into one Where, byDay sums the matching documents, their lines and their stock
 * moves apart before joining them by day, and withProfit adds the profit or blanks the costs.
 * Summing apart matters: joined directly, a bill with three lines would count its otherFee three
 * times.
 */
import { signedIn, type Actions, type Call } from '../action.ts'
import type { Where } from '../query.ts'
import { visibleDocuments } from '../scope.ts'

/**
 * The figures of sales and returns by day. An exchange is both: what was issued counts as sold, what came back as
 * returned. Amounts are without tax and before the whole-bill discount; goods still to be stocked out count at what
 * they cost now.
 */
const byDay = (conditions: Where) => `
  WITH bill AS (
    SELECT docId, type, substr(busiDate, 1, 10) AS busiDate, otherFee, discountAmt FROM Doc WHERE ${conditions}),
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

/**
 * Names only what withProfit reckons with; the other columns of the query pass through its spread.
 * Amounts are already divided by 1e4 here.
 */
interface Day {
  busiDate: string
  saleAmt: number
  costAmt: number
  returnCostAmt: number
}

/** Costs and profits are for those who may see them; without the right to the report, everyone sees his own sales. */
function withProfit(day: Day, seesCost: boolean) {
  if (!seesCost)
    return { ...day, costAmt: null, returnCostAmt: null, grossProfitAmt: null, grossProfitRate: null }
  // Rounding to four decimals clears floating-point dust: 0.3 - 0.1 gives 0.19999999999999998 and
  // becomes 0.2. Returns are not taken off. On a day without sales the rate is 0, which avoids
  // dividing by zero.
  const grossProfitAmt = Math.round((day.saleAmt - day.costAmt) * 1e4) / 1e4
  return { ...day, grossProfitAmt, grossProfitRate: day.saleAmt ? grossProfitAmt / day.saleAmt : 0 }
}

function salesByDay({ db, body, user }: Call) {
  const mayReport = user.may('50001V')
  // The end date is included: for 2026-03-31 the limit is before 2026-04-01, so bills with a time
  // on the 31st count too.
  const where = visibleDocuments(user)
    .and('type IN (201, 202, 250) AND isWriteBack = 0 AND isDraft = 0')
    .andIf(mayReport ? '' : user.userId, 'busiUserId = ?')
    .andIf(body.text('busiDateStart').slice(0, 10), 'busiDate >= ?')
    .andIf(body.text('busiDateEnd').slice(0, 10), `busiDate < date(?, '+1 day')`)
    .andIf(body.text('busiUserId'), 'busiUserId = ?')
    .andIf(body.text('createUserId'), 'createUserId = ?')
    .andIf(body.text('queryBranchId'), 'branchId = ?')
    .andIf(body.text('warehouseId'), 'warehouseId = ?')
  // The conditions stand once in the query, so where.values has to match their placeholders in
  // order. All days are fetched, since total counts days, not bills.
  const days = db.all<Day>(byDay(where), ...where.values)
  const pageSize = Math.max(body.whole('pageSize', 15), 1)
  // Page 2 of 15 starts at index 15; a page below 1 is read as the first.
  const from = (Math.max(body.whole('page', 1), 1) - 1) * pageSize
  const seesCost = mayReport && user.seesCost
  return { list: days.slice(from, from + pageSize).map(day => withProfit(day, seesCost)), total: days.length }
}

export const saleReport: Actions = {
  'ReportForSale/PageQueryForBusiDate': signedIn(salesByDay),
}
