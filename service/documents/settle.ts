import type { Call } from '../action.ts'
import { settingOf } from '../company/settingOf.ts'
import type { Database } from '../database.ts'
import { customKind, supplierKind } from '../partners/partner.ts'
import { isWalkIn } from '../partners/walkIn.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'
import type { Doc } from './kind.ts'
import { leftAmt, settled } from './open.ts'
import { owedBesideOrders } from './sources.ts'

const { saleReturn, receipt, purchaseReturn } = types

/** Whether somebody writes off single bills by hand, which is never done with suppliers. */
const isByHand = ({ db, user }: Call, table: keyof typeof settled) =>
  table === 'Custom' && settingOf(db, user.companyId, 'setFinance')?.paramValue[0] === '1'

const kinds = { Custom: customKind, Supplier: supplierKind }

/** A document that settles others with what is open of it; money from before the first bill has none. */
interface Payer {
  docId?: string
  busiUserId?: string
  type?: number
  createTime?: string
  open: number
}

/** What was paid ahead before the first bill, beyond the first debts, and has settled none yet. */
function paidAhead(db: Database, table: keyof typeof settled, partnerId: string): Payer[] {
  const id = raw`${kinds[table].stem}Id`
  const ahead = db.value<number>(
    sql`SELECT prepaidAmt - initAmt FROM ${raw(table)} WHERE ${id} = ${partnerId}`,
  )
  if (ahead <= 0) return []
  const used = db.value<number>(
    sql`SELECT coalesce(sum(amt), 0) FROM Doc JOIN WriteOff ON billDocId = docId AND payerDocId = docId
      WHERE partnerId = ${partnerId} AND isWriteBack = 0`,
  )
  return ahead > used ? [{ open: ahead - used }] : []
}

/** What is open of a partner's documents, the oldest first: what is left to pay, or in credit and can pay for that. */
const openOf = (db: Database, partnerId: string, types: number[], is: 'left to pay' | 'in credit') =>
  db.all<Required<Payer>>(
    sql`SELECT docId, busiUserId, type, createTime, abs(rest) AS open FROM (
        SELECT rowid AS nr, docId, busiUserId, type, createTime, busiDate, ${leftAmt} AS rest
        FROM Doc WHERE partnerId = ${partnerId} AND type IN (${raw(types)}))
      WHERE rest ${raw(is === 'in credit' ? '<' : '>')} 0 ORDER BY busiDate, nr`,
  )

/**
 * What came back settles the partner's oldest open bills first, whichever of them came earlier. So does what was paid
 * beyond another bill or stands in credit from an exchange, and all money where nobody writes off by hand. But debts from
 * before the first bill are older still: money settles bills only as far as they leave more open than is owed. What was
 * paid ahead before the first bill is in no document: a bill that it covers settles itself. `written` is the type of the
 * document that was just saved, if it is for one.
 */
function settleOldest(call: Call, table: keyof typeof settled, partnerId: string, written?: number): void {
  const { db } = call
  const { bills: billTypes, goodsBack, money } = settled[table]
  const open = (types: number[], is: 'left to pay' | 'in credit') => openOf(db, partnerId, types, is)
  // The walk-in customer is many people: what one of them paid too much is not for the others, nor is what he brings or
  // pays for a bill that somebody gets later.
  const isOne = !isWalkIn(db, partnerId)
  if (!isOne && billTypes.includes(written!)) return
  const payers: Payer[] = [
    ...open([goodsBack], 'in credit'),
    ...(isOne ? paidAhead(db, table, partnerId) : []),
    ...(isOne ? billTypes.flatMap(type => open([type], 'in credit')) : []),
    ...(isByHand(call, table) ? [] : open([money], 'in credit')),
  ]
  const bills = payers.length ? open([...billTypes, goodsBack], 'left to pay') : []
  if (!bills.length) return
  const kind = kinds[table]
  const owed = db.value<number>(
    sql`SELECT ${owedBesideOrders(kind)} FROM ${raw(table)} p WHERE ${raw(kind.stem)}Id = ${partnerId}`,
  )
  settle(db, payers, bills, isOne, bills.reduce((sum, bill) => sum + bill.open, 0) - Math.max(owed, 0))
}

/** Each payer settles one bill after the other; `paid` is how much of them money can have paid. */
function settle(
  db: Database,
  payers: Payer[],
  bills: Required<Payer>[],
  isOne: boolean,
  paid = Infinity,
): void {
  for (const payer of payers)
    for (const bill of bills) {
      const isGoodsBack = payer.type === saleReturn || payer.type === purchaseReturn
      const amt = Math.min(payer.open, bill.open, isGoodsBack ? Infinity : paid)
      if (amt <= 0 || (!isOne && bill.createTime > payer.createTime!)) continue
      const { docId: payerDocId = bill.docId, busiUserId = bill.busiUserId } = payer
      db.insert('WriteOff', { payerDocId, billDocId: bill.docId, amt, busiUserId, hxDate: now() })
      payer.open -= amt
      bill.open -= amt
      paid -= amt
    }
}

/**
 * Settles a partner's bills after a document was written or made void. What had paid for bills after the day of a new
 * one, which may be dated back, pays for that first; and once something is void, the oldest come first again. Whoever
 * writes off by hand decides that himself.
 */
export function settleAnew(
  call: Call,
  table: keyof typeof settled,
  partnerId: string,
  written?: Pick<Doc, 'type' | 'busiDate'>,
): void {
  const { db } = call
  const { bills, goodsBack } = settled[table]
  const isAnew =
    (!written || bills.includes(written.type)) && !isWalkIn(db, partnerId) && !isByHand(call, table)
  const former = isAnew
    ? db.all(
        sql`DELETE FROM WriteOff WHERE billDocId IN (
            SELECT docId FROM Doc
            WHERE partnerId = ${partnerId} AND type IN (${raw([...bills, goodsBack])})
              AND busiDate > ${written?.busiDate ?? ''})
          RETURNING payerDocId, billDocId, hxDate`,
      )
    : []
  settleOldest(call, table, partnerId, written?.type)
  // What pays for the same bill as before has done so since that day.
  for (const { hxDate, ...pair } of former) db.update('WriteOff', { hxDate }, pair)
}

/** After his first debts or advances were corrected, they settle his bills anew. */
export function settleOpening(call: Call, table: keyof typeof settled, partnerId: string): void {
  if (!call.body.has('initAmt') && !call.body.has('prepaidAmt')) return
  call.db.run(
    sql`DELETE FROM WriteOff WHERE payerDocId = billDocId AND billDocId IN (
      SELECT docId FROM Doc WHERE partnerId = ${partnerId})`,
  )
  settleAnew(call, table, partnerId)
}

/** Once nobody writes off by hand any more, what customers have paid meanwhile settles their oldest open bills. */
export function settleReceived(call: Call): void {
  if (isByHand(call, 'Custom')) return
  const payers = call.db.all<{ partnerId: string }>(
    sql`SELECT DISTINCT partnerId FROM Doc
      WHERE companyId = ${call.user.companyId} AND type = ${receipt} AND isWriteBack = 0`,
  )
  for (const { partnerId } of payers) settleOldest(call, 'Custom', partnerId)
}
