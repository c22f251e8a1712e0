import type { Call } from '../action.ts'
import type { Body } from '../body.ts'
import { keepAnnexList } from '../company/annexes.ts'
import type { Row } from '../database.ts'
import { seesCustom } from '../partners/custom.ts'
import { refuseIf } from '../refusal.ts'
import { raw, Sql, sql } from '../sql.ts'
import { refuseWalkInCredit, settleAmounts, settleWalkInRefund } from './amounts.ts'
import { now } from '../time.ts'
import { businessDate, headerFrom, refuseDeletedAccount } from './header.ts'
import type { Doc, DocumentKind, Line } from './kind.ts'
import { linesFrom, postLines } from './lines.ts'
import { refuseOwnPrices } from './prices.ts'
import { refuseTooMuch, sourceOf } from './sources.ts'
import { settleAnew } from './settle.ts'

/** Writes a new document and posts it: goods, batches, serial numbers, cost, the partner's balance and the account. */
export function saveDocument(call: Call, kind: DocumentKind): string {
  const { db } = call
  const copiedId = call.body.text('copiedId') || null
  const doc = { ...headerFrom(call, kind), ...sentAs(call, kind), copiedId } as Doc
  const lines = linesFrom(call, kind)
  const source = sourceOf(call, kind)
  doc.sourceId = source?.docId ?? null
  settleAmounts(call, kind, doc, lines, source)
  refuseWalkInCredit(call, kind, doc, source)
  settleWalkInRefund(call, kind, doc)
  refuseTooMuch(call, kind, source, doc, lines)
  if (!source) refuseUnseen(call, kind, doc.partnerId)
  refuseOwnPrices(call, kind, doc, lines, source)

  db.insert('Doc', doc)
  keepAnnexList(call, { busiId: doc.docId, busiType: kind.type })
  post(call, kind, doc, lines)
  return doc.docId
}

/**
 * Nobody writes a document for a customer whom he may not see; what was agreed on with one before is delivered all the
 * same.
 */
export function refuseUnseen(call: Call, { partner }: DocumentKind, partnerId: string | null): void {
  const isUnseen = partner?.table === 'Custom' && !seesCustom(call, partnerId!)
  refuseIf(isUnseen, '该客户属于其他门店或同事，请重新选择')
}

/** Writes a document into every ledger that its kind touches; a draft touches none. */
export function post(call: Call, kind: DocumentKind, doc: Doc, lines: Line[]): void {
  postLines(call, kind, doc, lines)
  if (doc.isDraft) return
  const { companyId, docId, type, busiDate, partnerId, accountId } = doc
  const entry = { companyId, docId, type, busiDate }
  const owed = kind.owes?.(doc)
  if (owed && partnerId) book(call, 'PartnerMove', { ...entry, partnerId }, owed)
  const amt = kind.earns?.(doc) ?? 0
  refuseIf(amt && !accountId, '请选择结算账户')
  book(call, 'MoneyMove', { ...entry, accountId }, { amt })
  kind.posted?.(call, doc)
  if (kind.partner) settleAnew(call, kind.partner.table, partnerId!, doc)
}

/**
 * What of a document written anew was received before stays on the days on which it was: only what is more or less by now
 * is booked on its new one.
 */
function book(call: Call, ledger: 'PartnerMove' | 'MoneyMove', entry: Row, amounts: Record<string, number>) {
  const { db } = call
  const names = Object.keys(amounts)
  const { docId, busiDate } = entry
  const sums = names.map(name => `coalesce(sum(${name}), 0) AS ${name}`)
  const { entries, ...booked } = db.one(
    sql`SELECT count(*) AS entries, ${raw(sums)} FROM ${raw(ledger)} WHERE docId = ${docId}`,
  )!
  const more = names.map(name => amounts[name]! - booked[name])
  // A bill for nothing stands in the flow of its partner all the same; money that does not move stands nowhere.
  if (!more.some(Boolean) && (entries || ledger === 'MoneyMove')) return
  const whose = ledger === 'MoneyMove' ? 'accountId' : 'partnerId'
  if (ledger === 'MoneyMove') refuseDeletedAccount(call, entry.accountId)
  const changes = new Sql(names.map(name => `${name} = ${name} + ?`).join(', '), more)
  const sameDay = sql`UPDATE ${raw(ledger)} SET ${changes}
    WHERE docId = ${docId} AND ${raw(whose)} = ${entry[whose]} AND substr(busiDate, 1, 10) = ${busiDate.slice(0, 10)}`
  if (entries && db.run(sameDay)) return
  db.insert(ledger, { ...entry, ...Object.fromEntries(names.map((name, i) => [name, more[i]])) })
}

/** By which form it is written, at which of its tries, and when. The phone counts them: "…/1", "…/2". */
export const sentAs = ({ body, user }: Call, kind: DocumentKind, former?: string) => ({
  busiDate: businessDate(body.text(kind.date), user.keepsBusinessDate, former),
  tryId: body.text('tryId', 50) || null,
  formId: body.text('formId', 50) || null,
  sentTime: now(),
})

/** It was written by this very try, or by a later one of the same form that was here first. */
export function isKnown({ tryId, isWriteBack }: Doc, body: Body): boolean {
  const [form, last] = tryId?.split('/') ?? []
  const [sameForm, count] = body.text('tryId', 50).split('/')
  return form === sameForm && (count === last ? !isWriteBack : Number(count) < Number(last))
}
