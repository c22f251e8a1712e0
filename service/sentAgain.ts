import type { Call } from './action.ts'
import { sql } from './sql.ts'

/*
 * Where a reply gets lost, the user does not know that all is done and presses again: nobody is to be written down twice
 * for that, or told that his name is taken. A form has a `formId` for as long as it is open, and each call a `tryId`.
 *
 * - What has no form is known by its try: `doOnce`, below.
 * - New customers, units and the like are corrected by their form: `addOnce` in `newRecords.ts`. So are goods, which are
 *   known by their first SKU, in `goods/entry.ts`, places in `warehouses/locations.ts` and invoices in `money/invoice.ts`.
 * - Documents have both, as what has moved goods stays as it is: `saveOnce` in `documents/once.ts`.
 */

/** The last thing that was done in the session is answered again and not done again, if it still holds. */
export function doOnce(call: Call, run: () => unknown, stillHolds?: (call: Call) => void): unknown {
  const { db, user, path, body } = call
  const tryId = body.text('tryId', 50)
  if (!tryId || body.text('formId', 50)) return run()
  const done = `${path} ${tryId}`
  const before = db.one<{ doneReply: string }>(
    sql`SELECT doneReply FROM Session WHERE tokenHash = ${user.session} AND tryId = ${done}`,
  )
  if (before) {
    stillHolds?.(call)
    return JSON.parse(before.doneReply)
  }
  const reply = run() ?? null
  db.update('Session', { tryId: done, doneReply: JSON.stringify(reply) }, { tokenHash: user.session })
  return reply
}

/** What was written down in this session by the id that the phone gave it, and what its form said. */
export const writtenBefore = ({ db, user }: Call, formId: string) =>
  db.one<{ recordId: string; sent: string }>(
    sql`SELECT recordId, sent FROM NewRecord WHERE tokenHash = ${user.session} AND formId = ${formId}`,
  )

/** … and notes it, for when the same form comes again. */
export function noteWritten(
  { db, user, body }: Call,
  recordId: string,
  formId = body.text('formId', 50),
  sent = '{}',
): void {
  if (!formId) return
  const key = { tokenHash: user.session, formId }
  if (!db.update('NewRecord', { recordId, sent }, key)) db.insert('NewRecord', { ...key, recordId, sent })
}
