import type { Call } from '../action.ts'
import { keepAnnexList } from '../company/annexes.ts'
import type { Row } from '../database.ts'
import { refuseIf } from '../refusal.ts'
import { headerFrom } from './header.ts'
import type { DocumentKind } from './kind.ts'
import { linesFrom, postLines, type Line } from './lines.ts'
import { refuseOwnPrices } from './prices.ts'

/** Saves a new document and posts it: goods, batches, serial numbers, cost, the partner's balance and the account. */
export function saveDocument(call: Call, kind: DocumentKind): string {
  const { db } = call
  const lines = linesFrom(call, kind)
  const doc = headerFrom(call, kind)
  const { companyId, type, code } = doc
  const savedBefore = db.one(
    'SELECT * FROM Doc WHERE companyId = ? AND type = ? AND code = ?',
    companyId,
    type,
    code,
  )
  if (savedBefore) {
    // The reply to the first attempt was lost and the user pressed again: it is the same document.
    refuseIf(!isSame(call, savedBefore, doc, lines), '单号已存在')
    return savedBefore.docId
  }
  refuseOwnPrices(call, doc, lines)
  const amt = kind.earns?.(doc)
  refuseIf(amt && !doc.accountId, '请选择结算账户')

  db.insert('Doc', doc)
  keepAnnexList(call, { busiId: doc.docId, busiType: type })
  postLines(call, kind, doc, lines)
  const { docId, busiDate, partnerId, accountId } = doc
  const entry = { companyId, docId, type, busiDate }
  if (kind.owes && partnerId) db.insert('PartnerMove', { ...entry, partnerId, ...kind.owes(doc) })
  if (amt) db.insert('MoneyMove', { ...entry, accountId, amt })
  return docId
}

/** Nothing was changed between the attempts; only the clock went on. What was changed must not seem to be saved. */
function isSame({ db }: Call, saved: Row, doc: Row, lines: Line[]): boolean {
  const { docId, busiDate, createTime, ...told } = doc
  const kept = db.all('SELECT * FROM DocLine WHERE docId = ? ORDER BY lineId', saved.docId)
  return (
    !saved.isWriteBack &&
    agrees(told, saved) &&
    kept.length === lines.length &&
    lines.every(({ record }, i) => agrees(record, kept[i]!))
  )
}

const agrees = (record: Row, kept: Row) => Object.keys(record).every(name => record[name] === kept[name])
