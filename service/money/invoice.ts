/*
 * Lists and changes the invoices of one sale or purchase. Both actions go through `billOf` first,
 * which finds the bill and checks the caller's reach, for reading or for changing. Saving then
 * deletes, updates or adds row by row, and marks the bill last.
 */
import { randomUUID } from 'node:crypto'
import { allowed, writing, type Actions, type Call } from '../action.ts'
import { documentInReach, documentToChange } from '../documents/reach.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { now } from '../time.ts'
import { idFrom } from '../partners/partner.ts'
import type { Right } from '../people/menus.ts'
import { types } from '../recordTypes.ts'
import { sql } from '../sql.ts'

const rights: Right[] = ['sale.add', 'buy.add']

/** The sale or purchase that a body names. */
function billOf(call: Call, reach = documentInReach): string {
  const busiId = call.body.text('busiId')
  // The type comes from the stored document, so an id of another kind of document ends as 单据不存在.
  const type = call.db.value<number | null>(
    sql`SELECT type FROM Doc WHERE docId = ${busiId} AND type IN (${types.sale}, ${types.purchase})`,
  )
  return reach(call, orRefuse(type, '单据不存在'), busiId).docId
}

/** The invoices of a bill. What the bill is invoiced, and whether it is, follows from them and not from the body. */
export const invoice: Actions = {
  'Invoice/List': allowed(rights, call =>
    call.db.all(
      sql`SELECT invoiceRecordId, docId AS busiId, busiUserId, userName AS busiUserName,
        invoiceAmt / 1e4 AS invoiceAmt, nullif(code, '') AS code, invoiceDate, 0 AS isWriteBack, 0 AS isDel
        FROM InvoiceRecord JOIN User ON userId = busiUserId WHERE docId = ${billOf(call)}
        ORDER BY invoiceDate DESC, invoiceRecordId`,
    ),
  ),

  'Invoice/SaveOrUpdate': writing.allowed(rights, call => {
    const { db, user, body } = call
    const docId = billOf(call, documentToChange)
    for (const record of body.rows('sysInvoiceRecordList', 100)) {
      const invoiceRecordId = record.text('invoiceRecordId')
      const key = { invoiceRecordId, docId }
      if (record.flag('isDel')) {
        // Only `docId` was checked for reach, so it must stay in the condition: an invoice id of
        // another bill then matches nothing.
        db.run(sql`DELETE FROM InvoiceRecord WHERE invoiceRecordId = ${invoiceRecordId} AND docId = ${docId}`)
        continue
      }
      const fields = record.said(!invoiceRecordId, {
        // An amount of 0 becomes null and is refused like a missing one.
        invoiceAmt: () => orRefuse(record.money('invoiceAmt') || null, '请输入开票金额'),
        code: () => record.text('code', 50),
        busiUserId: () =>
          idFrom({ ...call, body: record }, 'busiUserId', 'User', '经手人不存在') ?? user.userId,
        invoiceDate: () => record.text('invoiceDate', 19).replace(' ', 'T') || now(),
      })
      if (invoiceRecordId) {
        refuseIf(!db.update('InvoiceRecord', fields, key), '开票流水不存在或已删除')
        continue
      }
      // The phone names a new invoice, so that one sent again after a lost reply is still one.
      const added = { invoiceRecordId: `${docId}/${record.text('formId', 36) || randomUUID()}`, docId }
      // Updating first lets a repeated `formId` hit its existing row. Without a `formId` the key
      // is random, and a repeat adds a second invoice.
      if (!db.update('InvoiceRecord', fields, added)) db.insert('InvoiceRecord', { ...added, ...fields })
    }
    // Has to follow the loop: 2 if an invoice is left, 1 if none.
    db.run(
      sql`UPDATE Doc SET isInvoice = iif(EXISTS (SELECT 1 FROM InvoiceRecord r WHERE r.docId = Doc.docId), 2, 1)
        WHERE docId = ${docId}`,
    )
  }),
}
