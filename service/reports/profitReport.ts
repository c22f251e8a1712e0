import { allowed, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import type { Where } from '../query.ts'
import { reported, storeDocuments } from '../scope.ts'
import { salesByDay } from './saleReport.ts'

/** Debts forgiven with receipts (103) and payments (104), daily income (105) and expense (106). */
const besideSales = (documents: Where) => `
  WITH bill AS (SELECT docId, type AS kind FROM Doc WHERE ${documents} AND type IN (103, 104, 105, 106))
  SELECT kind, sum(amt) / 1e4 AS amt FROM (
    SELECT kind, discountAmt AS amt FROM bill JOIN PartnerMove USING (docId) WHERE kind IN (103, 104)
    UNION ALL
    SELECT kind, abs(amt) FROM bill JOIN MoneyMove USING (docId) WHERE kind IN (105, 106))
  GROUP BY kind`

/** What was earned (financeType 1) and what it cost (2), item by item. */
function profit(db: Database, documents: Where) {
  const days = salesByDay(db, documents)
  const over = (amount: (day: (typeof days)[number]) => number) =>
    Math.round(days.reduce((sum, day) => sum + amount(day), 0) * 1e4) / 1e4
  const others = db.all<{ kind: number; amt: number }>(besideSales(documents), ...documents.values)
  const of = (kind: number) => others.find(other => other.kind === kind)?.amt ?? 0
  return [
    { financeType: 1, financeName: '销售毛利', financeAmt: over(day => day.saleAmt - day.costAmt) },
    { financeType: 1, financeName: '付款优惠', financeAmt: of(104) },
    { financeType: 1, financeName: '日常收入', financeAmt: of(105) },
    { financeType: 2, financeName: '退货额', financeAmt: over(day => day.returnAmt - day.returnCostAmt) },
    { financeType: 2, financeName: '整单优惠', financeAmt: over(day => day.discountAmt) },
    { financeType: 2, financeName: '收款优惠', financeAmt: of(103) },
    { financeType: 2, financeName: '日常支出', financeAmt: of(106) },
  ]
}

export const profitReport: Actions = {
  'ReportForProfit/List': allowed('50003V', ({ db, body, user }) =>
    profit(db, reported(storeDocuments(user), body)),
  ),
}
