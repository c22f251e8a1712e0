import { randomUUID } from 'node:crypto'
import type { Database, Row } from '../database.ts'
import { types } from '../recordTypes.ts'
import { found, Refusal, refuseIf } from '../refusal.ts'
import type { Source } from './stock.ts'

const serialStatus = { waitingIn: 0, inStock: 1, waitingOut: 2, out: 3 } as const

type StockedDocument = Pick<Source, 'docId' | 'type' | 'busiDate'>

interface Line {
  skuId: string
  warehouseId: string
  lineId?: number | null
}

/** New numbers come in with their goods. One that is in stock, or on its way, cannot come in again. */
export function enterSerials(db: Database, source: Source, line: Line, numbers: string[]): void {
  refuseIf(new Set(numbers).size < numbers.length, '序列号重复')
  for (const serialNo of numbers) {
    refuseIf(serialNo.length > 50, '序列号过长')
    const known = db.one(
      'SELECT serialId, status FROM SerialNo WHERE skuId = ? AND serialNo = ?',
      line.skuId,
      serialNo,
    )
    if (known && known.status !== serialStatus.out) throw new Refusal(`序列号${serialNo}已存在`)
    const serialId = known?.serialId ?? randomUUID()
    if (!known) {
      const { skuId, warehouseId } = line
      db.insert('SerialNo', {
        serialId,
        companyId: source.companyId,
        skuId,
        serialNo,
        status: 0,
        warehouseId,
      })
    }
    step(db, source, line, serialId, source.isWaiting ? serialStatus.waitingIn : serialStatus.inStock)
  }
}

/** Chosen numbers leave stock, for good or for another warehouse of the company's. */
export function sendSerials(
  db: Database,
  source: Source,
  line: Line,
  serialIds: string[],
  arrival?: string,
): void {
  const { inStock, waitingOut, out } = serialStatus
  for (const serial of chosen(db, source, line, serialIds)) {
    refuseIf(
      serial.status !== inStock || serial.warehouseId !== line.warehouseId,
      `序列号${serial.serialNo}不在库中`,
    )
    if (source.isWaiting) step(db, source, line, serial.serialId, waitingOut)
    else if (arrival) step(db, source, { ...line, warehouseId: arrival }, serial.serialId, inStock)
    else step(db, source, line, serial.serialId, out)
  }
}

/** Whether a number went to a customer when it left, and not back to its supplier or elsewhere. */
export const isSold = `(SELECT type FROM SerialFlow f WHERE f.serialId = n.serialId AND isWriteBack = 0
  ORDER BY flowId DESC LIMIT 1) IN (${types.sale}, ${types.exchange})`

/** Numbers that were sold come back, into whichever warehouse takes them. */
export function takeBackSerials(db: Database, source: Source, line: Line, serialIds: string[]): void {
  const { inStock, waitingIn, out } = serialStatus
  for (const serial of chosen(db, source, line, serialIds)) {
    const wasSold = db.value(`SELECT ${isSold} FROM SerialNo n WHERE serialId = ?`, serial.serialId)
    refuseIf(serial.status !== out || !wasSold, `序列号${serial.serialNo}未售出，不可退回`)
    step(db, source, line, serial.serialId, source.isWaiting ? waitingIn : inStock)
  }
}

function chosen(db: Database, { companyId }: Source, { skuId }: Line, serialIds: string[]): Row[] {
  refuseIf(new Set(serialIds).size < serialIds.length, '序列号重复')
  return serialIds.map(serialId => {
    const serial = found(
      db.one('SELECT * FROM SerialNo WHERE serialId = ? AND companyId = ?', serialId, companyId),
      '序列号不存在',
    )
    refuseIf(serial.skuId !== skuId, `序列号${serial.serialNo}不属于该商品`)
    return serial
  })
}

/** The numbers of a stocked document take their last step: out, or in stock at `arrival` for a transfer. */
export function stockSerials(db: Database, docId: string, arrival?: string): void {
  const { waitingIn, inStock, waitingOut, out } = serialStatus
  const flows = db.all(
    'SELECT * FROM SerialFlow WHERE docId = ? AND status IN (?, ?)',
    docId,
    waitingIn,
    waitingOut,
  )
  for (const { flowId, serialId, warehouseId, ...flow } of flows) {
    const status = flow.status === waitingIn || arrival ? inStock : out
    db.update('SerialFlow', { status, warehouseId: arrival ?? warehouseId }, { flowId })
    settle(db, serialId)
  }
}

/**
 * Goods may leave without their numbers: nobody named them, or serial numbers were turned off for a while. Once no piece
 * is left somewhere, the numbers that seemed to be there left with it, for good or to `arrival`.
 */
export function sendUnnamed(db: Database, doc: StockedDocument, arrival?: string): void {
  const { inStock, out } = serialStatus
  const left = db.all<{ serialId: string; skuId: string; warehouseId: string }>(
    `SELECT serialId, skuId, warehouseId FROM SerialNo n
     WHERE status = ? AND (skuId, warehouseId) IN (SELECT skuId, warehouseId FROM StockMove WHERE docId = ? AND count < 0)
       AND (SELECT total(realCount) FROM Stock WHERE skuId = n.skuId AND warehouseId = n.warehouseId) <= 0`,
    inStock,
    doc.docId,
  )
  for (const { serialId, skuId, warehouseId } of left)
    step(db, doc, { skuId, warehouseId: arrival ?? warehouseId }, serialId, arrival ? inStock : out)
}

/** The numbers of a document made void step back to where they were; refused once one of them has moved on. */
export function voidSerials(db: Database, docId: string): void {
  const serials = db.all(
    `SELECT serialId, serialNo, max(flowId) AS flowId FROM SerialFlow JOIN SerialNo USING (serialId)
     WHERE docId = ? GROUP BY serialId`,
    docId,
  )
  for (const { serialId, serialNo, flowId } of serials) {
    const later = db.one(
      'SELECT 1 FROM SerialFlow WHERE serialId = ? AND flowId > ? AND isWriteBack = 0',
      serialId,
      flowId,
    )
    refuseIf(later, `序列号${serialNo}已有后续单据，不可作废`)
    settle(db, serialId)
  }
}

function step(
  db: Database,
  source: StockedDocument,
  { warehouseId, lineId = null }: Line,
  serialId: string,
  status: number,
): void {
  const { docId, type, busiDate } = source
  db.insert('SerialFlow', { serialId, docId, lineId, type, busiDate, status, warehouseId })
  db.update('SerialNo', { status, warehouseId }, { serialId })
}

/** A number is where its newest valid movement left it; one that never came in counts as out. */
function settle(db: Database, serialId: string): void {
  const last = db.one<{ status: number; warehouseId: string }>(
    'SELECT status, warehouseId FROM SerialFlow WHERE serialId = ? AND isWriteBack = 0 ORDER BY flowId DESC LIMIT 1',
    serialId,
  )
  db.update('SerialNo', last ? { ...last } : { status: serialStatus.out }, { serialId })
}
