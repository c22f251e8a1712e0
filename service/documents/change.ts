import type { Call } from '../action.ts'
import type { Body } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { restoreRemoved } from '../goods/removed.ts'
import { stockSerials, voidSerials } from '../ledger/serials.ts'
import { stockDocument, voidStock } from '../ledger/stock.ts'
import { bringBack } from '../masterRecords.ts'
import { balance } from '../ledger/money.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { now } from '../time.ts'
import type { Doc, DocumentKind } from './kind.ts'
import { copyOf, settlePlace } from './places.ts'
import { documentToChange } from './reach.ts'
import { keepUsedDeposit } from './sources.ts'
import { settleAnew } from './settle.ts'

/** The id by which a body names a document, mostly under a plural name: read in this one way by all that ask about it. */
export const namedId = (body: Body, { id }: DocumentKind) => body.text(`${id}s`) || body.text(id)

/** The document that a body names, to do something with it. */
export function named(call: Call, kind: DocumentKind): Doc {
  const doc = documentToChange(call, kind.type, namedId(call.body, kind))
  refuseIf(doc.isWriteBack, '单据已作废')
  return doc
}

/** The goods of a saved document leave or come in. */
export function stockLater(call: Call, kind: DocumentKind): void {
  const { db, afterCount } = call
  const { comesBefore } = kind
  const { docId, companyId, type, isStocked, inWarehouseId } = named(call, kind)
  refuseIf(isStocked, kind.stocked!.done)
  db.update('Doc', { isStocked: 1 }, { docId })
  stockSerials(db, docId, kind.isTransfer && inWarehouseId!)
  stockDocument(db, { docId, companyId, type, comesBefore, answer: afterCount })
}

/** A void document stays to be read, but nothing it moved counts any more: the database sees to that in every ledger. */
export function voidDocument(call: Call, kind: DocumentKind): void {
  const { db, user, afterCount } = call
  const doc = named(call, kind)
  const { docId, companyId, sourceId, partnerId } = doc
  db.update('Doc', { isWriteBack: 1, voidUserId: user.userId, voidTime: now() }, { docId })
  voidSerials(db, docId)
  const writtenAnew = !sourceId && user.may(`${kind.right}.add`) ? kind.writtenAnew : undefined
  const goods = { companyId, docId, isCounted: kind.counts, writtenAnew, copy: copyOf(db, doc) }
  settlePlace(db, doc, voidStock(db, { ...goods, answer: afterCount }))
  keepUsedDeposit(db, sourceId ?? docId)
  restoreRemoved(db, docId)
  bringBackPlaces(db, docId, sourceId)
  if (sourceId) kind.shopOrders?.reopen(call, sourceId)
  if (kind.partner) settleAnew(call, kind.partner.table, partnerId!)
}

/**
 * Warehouses and accounts that were deleted meanwhile come back with what lies there again. A deposit may come back onto
 * the account of its pre-order.
 */
function bringBackPlaces(db: Database, docId: string, sourceId: string | null): void {
  const warehouses = db.all(sql`SELECT DISTINCT warehouseId AS id FROM StockMove WHERE docId = ${docId}`)
  const accounts = db.all(
    sql`SELECT accountId AS id FROM Account a
      WHERE accountId IN (SELECT accountId FROM MoneyMove WHERE docId IN (${docId}, ${sourceId}))
        AND ${balance} != 0`,
  )
  const idsOf = (places: Row[]) => places.map(({ id }) => id)
  bringBack(db, 'Warehouse', idsOf(warehouses))
  bringBack(db, 'Account', idsOf(accounts))
}
