import { createHash } from 'node:crypto'
import type { Call } from '../action.ts'
import { keepAnnexList } from '../company/annexes.ts'
import type { Row } from '../database.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { refuseWalkInCredit, settleAmounts } from './amounts.ts'
import { now } from '../time.ts'
import { businessDate, headerFrom } from './header.ts'
import type { DocumentKind } from './kind.ts'
import { linesFrom, postLines, type Line } from './lines.ts'
import { refuseOwnPrices } from './prices.ts'
import { documentInReach } from './reach.ts'
import { refuseTooMuch, sourceOf } from './sources.ts'
import { settleOldest } from './writeOffs.ts'

/** Saves a new document and posts it: goods, batches, serial numbers, cost, the partner's balance and the account. */
export function saveDocument(call: Call, kind: DocumentKind): string {
  const { db, user, body } = call
  const code = body.text(kind.code, 50)
  const savedBefore =
    code &&
    db.one('SELECT * FROM Doc WHERE companyId = ? AND type = ? AND code = ?', user.companyId, kind.type, code)
  const sent = sentAs(call, kind)
  if (savedBefore) {
    // The reply to the first attempt was lost and the user pressed again: it is the same document.
    refuseIf(!isSame(savedBefore, sent), '单号已存在：此单已经保存过，内容与现在不同，请到列表核对')
    return savedBefore.docId
  }
  const doc: Row = { ...headerFrom(call, kind), ...sent }
  const lines = linesFrom(call, kind)
  const source = sourceOf(call, kind)
  settleAmounts(call, kind, doc, lines, source)
  refuseWalkInCredit(call, kind, doc, source)
  refuseTooMuch(call, kind, source, doc, lines)
  refuseOwnPrices(call, kind, doc, lines, source)

  db.insert('Doc', { ...doc, sourceId: source?.docId ?? null })
  keepAnnexList(call, { busiId: doc.docId, busiType: kind.type })
  post(call, kind, doc, lines)
  return doc.docId
}

/**
 * A saved document is written anew in its place, as long as its kind allows that: a draft, or an order that nobody
 * approved yet. It stays the same document for whoever opens it, and keeps who wrote it and when, and its pictures:
 * what comes with the change are new ones.
 */
export function replaceDocument(call: Call, kind: DocumentKind): string {
  const { db, body } = call
  const old = documentInReach(call, kind.type, body.text(kind.id))
  const { docId, createUserId, createTime } = old
  const sent = sentAs(call, kind)
  if (isSame(old, sent)) return docId
  refuseIf(old.isWriteBack, '单据已作废')
  const refusal = kind.replaced?.(old, call) ?? '单据不可修改'
  if (refusal) throw new Refusal(refusal)
  const doc: Row = { ...headerFrom(call, kind), ...sent, docId, createUserId, createTime }
  const taken = 'SELECT 1 FROM Doc WHERE companyId = ? AND type = ? AND code = ? AND docId != ?'
  refuseIf(db.one(taken, doc.companyId, doc.type, doc.code, docId), '单号已存在')
  const lines = linesFrom(call, kind)
  settleAmounts(call, kind, doc, lines)
  refuseOwnPrices(call, kind, doc, lines, old)

  for (const ledger of ['MoneyMove', 'PartnerMove', 'DocLine'])
    db.run(`DELETE FROM ${ledger} WHERE docId = ?`, docId)
  db.update('Doc', doc, { docId })
  keepAnnexList(call, { busiId: docId, busiType: kind.type })
  post(call, kind, doc, lines)
  return docId
}

/** Writes a document into every ledger that its kind touches; a draft touches none. */
function post(call: Call, kind: DocumentKind, doc: Row, lines: Line[]): void {
  const { db } = call
  postLines(call, kind, doc, lines)
  if (doc.isDraft) return
  const { companyId, docId, type, busiDate, partnerId, accountId } = doc
  const entry = { companyId, docId, type, busiDate }
  const owed = kind.owes?.(doc)
  if (owed && partnerId) db.insert('PartnerMove', { ...entry, partnerId, ...owed })
  const amt = kind.earns?.(doc)
  refuseIf(amt && !accountId, '请选择结算账户')
  if (amt) db.insert('MoneyMove', { ...entry, accountId, amt })
  kind.posted?.(call, doc)
  if (kind.partner) settleOldest(call, kind.partner.table, partnerId)
}

/** All that was sent but the date, which may follow the clock. */
const sentAs = ({ body, user }: Call, kind: DocumentKind) => ({
  busiDate: businessDate(body.text(kind.date), user.keepsBusinessDate),
  sentHash: createHash('sha256').update(body.without(kind.date)).digest('base64url'),
  sentTime: now(),
})

/** Nothing was changed between the attempts; only the clock went on. What was changed must not seem to be saved. */
const isSame = (saved: Row, sent: Row) =>
  !saved.isWriteBack &&
  saved.sentHash === sent.sentHash &&
  (saved.busiDate === sent.busiDate || Math.abs(behindClock(saved) - behindClock(sent)) < 60_000)

const behindClock = ({ busiDate, sentTime }: Row) => Date.parse(sentTime) - Date.parse(busiDate)
