import type { Call } from '../action.ts'
import { keepAnnexList } from '../company/annexes.ts'
import type { Row } from '../database.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { settleAmounts } from './amounts.ts'
import { savedDocument } from './detail.ts'
import { headerFrom } from './header.ts'
import type { Doc, DocumentKind, Line } from './kind.ts'
import { linesFrom } from './lines.ts'
import { refuseOwnPrices } from './prices.ts'
import { documentInReach } from './reach.ts'
import { isKnown, post, refuseUnseen, sentAs } from './save.ts'

/**
 * A saved document is written anew in its place, as long as its kind allows that: a draft, or an order that nobody
 * approved yet. It stays the same document for whoever opens it, and keeps who wrote it and when, its pictures, and all
 * that was not sent. Where nothing was changed, it stays as it was.
 */
export function replaceDocument(call: Call, kind: DocumentKind): string {
  const old = documentInReach(call, kind.type, call.body.text(kind.id))
  if (isKnown(old, call.body)) return old.docId
  refuseIf(old.isWriteBack, '单据已作废')
  const refusal = kind.replaced?.(old, call) ?? '单据不可修改'
  if (refusal) throw new Refusal(refusal)

  return rewriteDocument(call, kind, old, savedDocument(call.db, kind, old.docId))
}

/** Writes it anew without asking whether that is allowed. What was not sent stays as `saved`; without that, it is gone. */
export function rewriteDocument(call: Call, kind: DocumentKind, old: Doc, saved?: Row): string {
  const { db, body } = call
  const { docId, createUserId, createTime } = old
  const whole = saved ? { ...call, body: body.over(withoutSums(kind, saved)) } : call
  const sent = sentAs(call, kind, old.busiDate)
  const doc = { ...headerFrom(whole, kind, old), ...sent, docId, createUserId, createTime } as Doc
  const taken = sql`SELECT 1 FROM Doc
    WHERE companyId = ${doc.companyId} AND type = ${doc.type} AND code = ${doc.code} AND docId != ${docId}`
  refuseIf(db.one(taken), '单号已存在')
  const lines = linesFrom(whole, kind, saved?.[kind.lines!.list])
  settleAmounts(call, kind, doc, lines)
  if (doc.partnerId !== old.partnerId) refuseUnseen(call, kind, doc.partnerId)
  if (isUntouched(call, kind, old, doc, lines)) {
    // … but the phone may ask about this try.
    db.update('Doc', { tryId: sent.tryId ?? undefined }, { docId })
    return docId
  }
  refuseOwnPrices(call, kind, doc, lines, old)

  db.run(sql`DELETE FROM DocLine WHERE docId = ${docId}`)
  // What came onto an account that was deleted since had left it before.
  db.run(
    sql`UPDATE MoneyMove SET accountId = ${doc.accountId} WHERE ${doc.accountId} IS NOT NULL AND docId = ${docId}
      AND accountId IN (SELECT accountId FROM Account WHERE isDel = 0)`,
  )
  db.update('PartnerMove', { partnerId: doc.partnerId ?? undefined }, { docId })
  db.update('Doc', doc, { docId })
  keepAnnexList(call, { busiId: docId, busiType: kind.type })
  post(whole, kind, doc, lines)
  return docId
}

/** Sums are told by whoever changes something, or follow from the lines. */
const withoutSums = ({ amounts }: DocumentKind, saved: Row): Row =>
  Object.fromEntries(
    Object.entries(saved).filter(([name]) => name !== amounts.goodsAmt && name !== amounts.dueAmt),
  )

/** A new number or the clock alone change nothing, and neither do lines that are named as they stand. */
function isUntouched({ db, body }: Call, kind: DocumentKind, old: Doc, doc: Doc, lines: Line[]): boolean {
  const follows = ['code', 'tryId', 'sentTime', 'formId', ...(body.text(kind.date) ? [] : ['busiDate'])]
  const keeps = (old: Row, now: Row) =>
    Object.keys(now).every(name => follows.includes(name) || now[name] === old[name])
  const former = db.all(sql`SELECT * FROM DocLine WHERE docId = ${old.docId} ORDER BY lineId`)
  return (
    !body.rows('annexList').length &&
    keeps(old, doc) &&
    lines.length === former.length &&
    lines.every(
      ({ record, sent }, i) =>
        sent.text('detailId') === String(former[i]!.lineId) && keeps(former[i]!, record),
    )
  )
}
