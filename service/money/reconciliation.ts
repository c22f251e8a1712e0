import { concerned, type Actions } from '../action.ts'
import { openAmt, type Settling } from '../documents/columns.ts'
import { customInReach } from '../partners/custom.ts'
import { customKind } from '../partners/partner.ts'
import { types } from '../recordTypes.ts'

/** What the bills of a type came to in a month, what was left unpaid when they were written, and settled since. */
const bills = (type: number, kind: Settling) => {
  const sum = (amount: string) => `sum(iif(type = ${type}, ${amount}, 0)) / 1e4`
  const unpaid = 'dueAmt - paidAmt'
  return { due: sum('dueAmt'), unpaid: sum(unpaid), settled: sum(`${unpaid} - ${openAmt(kind)}`) }
}
const sales = bills(types.sale, {})
const returns = bills(types.saleReturn, { settles: true })

/**
 * The customer's statement: each month in which his debt moved, with its sales and returns, and how much of them is still
 * open, as each of them says.
 */
export const reconciliation: Actions = {
  'CustomReceivable/Reconciliation': concerned(customKind.work, call => {
    const { db, body } = call
    const arrearsMonthList = db.all(
      `SELECT substr(busiDate, 1, 7) AS month, ${sales.due} AS saleAmt, ${sales.unpaid} AS receviveArrearsAmt,
         ${sales.settled} AS saleHxAmount, ${returns.unpaid} AS payArrearsAmt, ${returns.settled} AS saleReturnHxAmount
       FROM Doc WHERE partnerId = ? AND isWriteBack = 0 AND busiDate >= ? AND busiDate < ?
         AND EXISTS (SELECT 1 FROM PartnerMove WHERE docId = Doc.docId)
       GROUP BY month ORDER BY month DESC`,
      customInReach(call, body.text('correspondingUnitId')),
      body.text('startMonth', 7),
      `${body.text('endMonth', 7) || '9999'}U`, // after every day of that month: "-" comes before "U"
    )
    return { arrearsMonthList }
  }),
}
