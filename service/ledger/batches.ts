import { randomUUID } from 'node:crypto'
import { daysRemain } from '../../rules/shelfLife.ts'
import type { Body } from '../body.ts'
import type { Database } from '../database.ts'
import { knownRecord } from '../masterRecords.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { today } from '../time.ts'
import type { Movement, Place } from './movement.ts'

/**
 * The batch that came with goods entering stock: a number known for the SKU is that batch again, else a new one.
 * The same number with another date is a slip of the pen: taken as it is, goods would seem to keep longer than they do.
 * It is put right where the batch was entered as opening stock of that warehouse, as long as none of it came otherwise.
 */
export function enteredBatch(
  db: Database,
  companyId: string,
  skuId: string,
  batch: Body,
  openingIn = '',
): string {
  const expiryNo = batch.required('expiryNo', '请输入批次号', 50)
  const dates = {
    productDate: batch.text('productDate').slice(0, 10) || null,
    overdueDate: batch.text('overdueDate').slice(0, 10) || null,
    validDayNum: batch.number('validDayNum'),
  }
  const moved = raw`SELECT 1 FROM StockMove m
    WHERE m.skuId = b.skuId AND m.expiryId = b.expiryId AND isWriteBack = 0`
  const known = db.one(
    sql`SELECT expiryId, productDate, validDayNum,
        EXISTS (${moved} AND docId IS NULL AND warehouseId = ${openingIn})
          AND NOT EXISTS (${moved} AND docId IS NOT NULL AND inAmt IS NOT NULL) AS isCorrected,
        EXISTS (${moved}) OR EXISTS (SELECT 1 FROM DocLine l JOIN Doc USING (docId)
          WHERE l.skuId = b.skuId AND l.expiryId = b.expiryId AND isWriteBack = 0) AS isUsed
      FROM ExpiryNo b WHERE skuId = ${skuId} AND expiryNo = ${expiryNo}`,
  )
  if (!known) {
    const expiryId = randomUUID()
    db.insert('ExpiryNo', { expiryId, companyId, skuId, expiryNo, ...dates })
    return expiryId
  }
  const { expiryId, productDate, validDayNum, isCorrected, isUsed } = known
  const differs = (sent: unknown, kept: unknown) => sent && kept && sent !== kept
  const isOther = differs(dates.productDate, productDate) || differs(dates.validDayNum, validDayNum)
  refuseIf(
    isOther && isUsed && !isCorrected,
    `批次${expiryNo}已存在，生产日期为${productDate}，保质期${validDayNum ?? '--'}天，请核对`,
  )
  // Only void documents named it so far, or this stock alone: what is written down now is right.
  if (isOther || isCorrected) db.update('ExpiryNo', dates, { expiryId })
  return expiryId
}

/** A batch chosen for goods leaving stock. */
export function chosenBatch(db: Database, companyId: string, skuId: string, expiryId: string): string {
  const batch = knownRecord({ db, user: { companyId } }, 'ExpiryNo', expiryId, '批次不存在')
  refuseIf(batch.skuId !== skuId, '批次不属于该商品')
  return expiryId
}

/**
 * Goods are also sold without a batch: while batches are turned off, or before they were entered. They are taken from
 * what lies in none, then out of batches, so that no batch goes on holding what is long gone.
 */
export function leavingByBatch(db: Database, move: Movement): Movement[] {
  if (move.expiryId) return [move]
  const parts: Movement[] = []
  let open = -move.count - Math.max(0, inNoBatch(db, move, 'realCount - woutCount'))
  for (const { expiryId, held } of open > 0 ? batchesHeld(db, move) : []) {
    const count = -Math.min(open, held)
    parts.push({ ...move, expiryId, count })
    open += count
  }
  const inBatches = parts.reduce((sum, { count }) => sum + count, 0)
  return [{ ...move, count: move.count - inBatches }, ...parts]
}

/** What comes in with a batch fills first what was sold ahead of it. */
export function arrivingByBatch(db: Database, move: Movement): Movement[] {
  if (!move.expiryId) return [move]
  const owed = -inNoBatch(db, move, 'realCount + winCount - woutCount')
  const count = Math.min(move.count, Math.max(0, owed))
  const inAmt = move.inAmt && Math.round((move.inAmt * count) / move.count)
  return [
    { ...move, expiryId: null, count, inAmt },
    { ...move, count: move.count - count, inAmt: move.inAmt && move.inAmt - inAmt! },
  ]
}

/**
 * Whether a batch still has all that was sold out of it by name. What was sold without one may as well have come out of
 * another, so that it stands in nobody's way who takes a wrong stock-in back.
 */
export const coversNamed = (db: Database, { skuId, warehouseId, expiryId }: Place) =>
  db.value(
    sql`SELECT total(m.count) >= 0 FROM StockMove m LEFT JOIN DocLine line USING (lineId)
      WHERE m.skuId = ${skuId} AND warehouseId = ${warehouseId} AND m.expiryId = ${expiryId!} AND isWriteBack = 0
        AND (m.count > 0 AND isWaiting = 0 OR m.count < 0 AND line.expiryId = m.expiryId)`,
  ) === 1

const inNoBatch = (db: Database, { skuId, warehouseId }: Movement, counted: string) =>
  db.value(
    sql`SELECT total(${raw(counted)}) FROM Stock
      WHERE skuId = ${skuId} AND warehouseId = ${warehouseId} AND expiryId = ''`,
  )

/** What leaves by these has mostly expired: it is thrown away, sent back, or found to be gone. */
const clearing = [types.stockOut, types.purchaseReturn, types.lostGoods]

/** The batches that goods leave, the first to expire first. What is sold comes out of expired ones last. */
function batchesHeld(db: Database, { skuId, warehouseId, type }: Movement) {
  const batches = db.all<{ expiryId: string; overdueDate: string | null; held: number }>(
    sql`SELECT expiryId, overdueDate, realCount - woutCount AS held
      FROM Stock JOIN ExpiryNo USING (skuId, expiryId)
      WHERE skuId = ${skuId} AND warehouseId = ${warehouseId} AND held > 0
      ORDER BY overdueDate IS NULL, overdueDate, expiryNo`,
  )
  if (clearing.includes(type!)) return batches
  const isExpired = (batch: (typeof batches)[number]) => daysRemain(batch.overdueDate, today()) < 1
  return [...batches.filter(batch => !isExpired(batch)), ...batches.filter(isExpired)]
}
