import { concerned, type Actions } from '../action.ts'
import { receiptReaders } from '../documents/kinds/receipt.ts'
import { isRefund, leftAmt, openAmt, owedAmt, unpaidAmt } from '../documents/open.ts'
import { owedBesideOrders } from '../documents/sources.ts'
import { customInReach } from '../partners/custom.ts'
import { customKind } from '../partners/partner.ts'
import { types } from '../recordTypes.ts'
import { visibleDocuments } from '../scope.ts'
import { raw, sql } from '../sql.ts'

const sum = (amount: string) => raw`sum(${amount}) / 1e4`
/** What a bill left unpaid when it was written. */
const unpaid = `max(${owedAmt}, 0)`
/** What of a refund was not paid out with it, and what of that still is not. */
const unrefunded = `iif(${isRefund}, max(-(${owedAmt}), 0), 0)`
const unrefundedYet = `iif(${isRefund}, max(-(${leftAmt}), 0), 0)`

/**
 * The customer's statement: each month in which his debt moved, with what he bought and brought back, and how much of
 * it is still open, as each document says. Who was refunded too much owes that. Of his receipts the oldest that is
 * still to be written off is told, by its number to those who may read it, where he owes less than his bills leave open:
 * otherwise that money has paid debts from before the first of them.
 */
export const reconciliation: Actions = {
  'CustomReceivable/Reconciliation': concerned(customKind.work, call => {
    const { db, body, user } = call
    const customId = customInReach(call, body.text('correspondingUnitId'))
    const end = `${body.text('endMonth', 7) || '9999'}U` // after every day of that month: "-" comes before "U"
    const arrearsMonthList = db.all(
      sql`SELECT substr(busiDate, 1, 7) AS month,
          ${sum(`iif(type IN (${types.sale}, ${types.exchange}), max(dueAmt, 0), 0)`)} AS saleAmt,
          ${sum(unpaid)} AS receviveArrearsAmt, ${sum(`${unpaid} - ${unpaidAmt}`)} AS saleHxAmount,
          ${sum(unrefunded)} AS payArrearsAmt, ${sum(`${unrefunded} - ${unrefundedYet}`)} AS saleReturnHxAmount
        FROM Doc WHERE partnerId = ${customId} AND isWriteBack = 0 AND busiDate >= ${body.text('startMonth', 7)}
          AND busiDate < ${end}
          AND EXISTS (SELECT 1 FROM PartnerMove WHERE docId = Doc.docId)
        GROUP BY month ORDER BY month DESC`,
    )
    const visible = visibleDocuments(user)
    const waitingReceipt = db.one(
      sql`SELECT iif(${Number(user.may(...receiptReaders))} AND ${visible}, code, NULL) AS receiveCode FROM Doc
        WHERE partnerId = ${customId} AND type = ${types.receipt} AND ${openAmt} > 0
          AND (SELECT ${owedBesideOrders(customKind)} FROM Custom p WHERE customId = ${customId})
            < (SELECT total(${unpaidAmt}) FROM Doc WHERE partnerId = ${customId})
        ORDER BY busiDate, docId`,
    )
    return { arrearsMonthList, waitingReceipt: waitingReceipt ?? null }
  }),
}
