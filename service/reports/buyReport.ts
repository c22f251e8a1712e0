import { allowed, type Actions } from '../action.ts'
import { hiding } from '../hidden.ts'
import { pageOfRows, type Where } from '../query.ts'
import { reported, visibleDocuments } from '../scope.ts'

/** The figures of purchases and their returns by day; amounts are without tax and before the whole-bill discount. */
const byDay = (documents: Where) => `
  SELECT substr(busiDate, 1, 10) AS busiDate, sum(type = 301) AS buyBillCount,
    sum(iif(type = 301, lineAmt, 0)) / 1e4 AS buyAmt, sum(iif(type = 301, lineCount, 0) / 1e4) / 1e4 AS buyCount,
    sum(iif(type = 301, lineTaxAmt, 0)) / 1e4 AS buyTaxAmt, sum(iif(type = 301, otherFee, 0)) / 1e4 AS buyOtherAmt,
    sum(iif(type = 301, 0, lineAmt)) / 1e4 AS returnAmt, sum(iif(type = 301, 0, lineCount) / 1e4) / 1e4 AS returnCount,
    sum(iif(type = 301, 0, lineTaxAmt)) / 1e4 AS returnTaxAmt, sum(iif(type = 301, 0, otherFee)) / 1e4 AS returnOtherAmt
  FROM Doc WHERE ${documents} GROUP BY 1 ORDER BY 1 DESC`

const amounts = new Set(['buyAmt', 'buyTaxAmt', 'buyOtherAmt', 'returnAmt', 'returnTaxAmt', 'returnOtherAmt'])

export const buyReport: Actions = {
  'ReportForBuy/PageQueryForBusiDate': allowed('50002V', ({ db, body, user }) => {
    const documents = reported(visibleDocuments(user), body).and('type IN (301, 302)')
    const days = pageOfRows(body, db.all(byDay(documents), ...documents.values))
    return user.seesBuyPrices ? days : hiding(amounts, days)
  }),
}
