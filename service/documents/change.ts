import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { sendUnnamed, stockSerials, voidSerials } from '../ledger/serials.ts'
import { stockDocument, voidStock } from '../ledger/stock.ts'
import { refuseIf } from '../refusal.ts'
import { reopenOrder } from '../shop/ready.ts'
import { now } from '../time.ts'
import type { DocumentKind } from './kind.ts'
import { documentInReach, isSentHere } from './reach.ts'
import { keepUsedDeposit } from './sources.ts'
import { settleOldest } from './writeOffs.ts'

/** The document that a body names: one id as text, mostly under a plural name. */
export function named(call: Call, kind: DocumentKind): Row {
  const docId = call.body.text(`${kind.id}s`) || call.body.text(kind.id)
  refuseIf(isSentHere(call, kind.type, docId), '此单据属于其他门店，不支持跨店操作')
  const doc = documentInReach(call, kind.type, docId)
  refuseIf(doc.isWriteBack, '单据已作废')
  return doc
}

/** The goods of a saved document leave or come in. */
export function stockLater(call: Call, kind: DocumentKind): void {
  const { db } = call
  const doc = named(call, kind)
  const { docId, companyId, isStocked } = doc
  const arrival = kind.isTransfer && doc.inWarehouseId
  refuseIf(isStocked, kind.stocked!.done)
  db.update('Doc', { isStocked: 1 }, { docId })
  stockDocument(db, companyId, docId)
  stockSerials(db, docId, arrival)
  sendUnnamed(db, { docId, type: doc.type, busiDate: doc.busiDate }, arrival)
}

/** A void document stays to be read, but nothing it moved counts any more: the database sees to that in every ledger. */
export function voidDocument(call: Call, kind: DocumentKind): void {
  const { db, user } = call
  const { docId, companyId, sourceId, partnerId } = named(call, kind)
  db.update('Doc', { isWriteBack: 1, voidUserId: user.userId, voidTime: now() }, { docId })
  // Money that comes back onto an account that was deleted meanwhile must be found again.
  db.run(
    `UPDATE Account SET isDel = 0 WHERE isDel = 1 AND accountId IN (SELECT accountId FROM MoneyMove WHERE docId = ? AND amt != 0)`,
    docId,
  )
  voidSerials(db, docId)
  voidStock(db, companyId, docId)
  keepUsedDeposit(db, sourceId ?? docId)
  if (sourceId) reopenOrder(call, sourceId)
  if (kind.partner) settleOldest(call, kind.partner.table, partnerId)
}
