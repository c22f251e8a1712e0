import { allowed, type Actions } from '../action.ts'
import { pageOfRows, type Where } from '../query.ts'
import { reported, visibleDocuments } from '../scope.ts'

/** The figures of purchases and their returns by day; amounts are without tax and before the whole-bill discount. */
const byDay = (documents: Where) => `
  WITH bill AS (
    SELECT docId, type = 301 AS bought, substr(busiDate, 1, 10) AS busiDate, otherFee FROM Doc WHERE ${documents}),
  goods AS (
    SELECT docId, sum(amt) AS amt, sum(taxAmt) AS taxAmt, sum(count * ratio / 1e4) AS count
    FROM bill JOIN DocLine USING (docId) GROUP BY docId)
  SELECT busiDate, sum(bought) AS buyBillCount,
    sum(iif(bought, amt, 0)) / 1e4 AS buyAmt, sum(iif(bought, count, 0)) / 1e4 AS buyCount,
    sum(iif(bought, taxAmt, 0)) / 1e4 AS buyTaxAmt, sum(iif(bought, otherFee, 0)) / 1e4 AS buyOtherAmt,
    sum(iif(bought, 0, amt)) / 1e4 AS returnAmt, sum(iif(bought, 0, count)) / 1e4 AS returnCount,
    sum(iif(bought, 0, taxAmt)) / 1e4 AS returnTaxAmt, sum(iif(bought, 0, otherFee)) / 1e4 AS returnOtherAmt
  FROM bill JOIN goods USING (docId) GROUP BY busiDate ORDER BY busiDate DESC`

export const buyReport: Actions = {
  'ReportForBuy/PageQueryForBusiDate': allowed('50002V', ({ db, body, user }) => {
    const documents = reported(visibleDocuments(user), body).and('type IN (301, 302)')
    return pageOfRows(body, db.all(byDay(documents), ...documents.values))
  }),
}
