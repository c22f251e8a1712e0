import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { stockSerials, voidSerials } from '../ledger/serials.ts'
import { stockDocument, voidStock } from '../ledger/stock.ts'
import { refuseIf } from '../refusal.ts'
import type { DocumentKind } from './kind.ts'
import { documentInReach } from './reach.ts'

/** The document that a body names: one id as text, under a plural name. */
function named(call: Call, kind: DocumentKind): Row {
  const doc = documentInReach(call, kind.type, call.body.text(`${kind.id}s`))
  refuseIf(doc.isWriteBack, '单据已作废')
  return doc
}

/** The goods of a saved document leave or come in. */
export function stockLater(call: Call, kind: DocumentKind): void {
  const { db } = call
  const { docId, companyId, isStocked } = named(call, kind)
  refuseIf(isStocked, kind.lines.way === 'out' ? '单据已出库' : '单据已入库')
  db.update('Doc', { isStocked: 1 }, { docId })
  stockDocument(db, companyId, docId)
  stockSerials(db, docId)
}

/** A void document stays to be read, but nothing it moved counts any more. */
export function voidDocument(call: Call, kind: DocumentKind): void {
  const { db } = call
  const { docId, companyId } = named(call, kind)
  db.update('Doc', { isWriteBack: 1 }, { docId })
  voidSerials(db, docId)
  voidStock(db, companyId, docId)
  for (const ledger of ['MoneyMove', 'PartnerMove']) db.update(ledger, { isWriteBack: 1 }, { docId })
}
