import type { Database } from '../database.ts'
import { refuseIf } from '../refusal.ts'
import { replayCost } from './cost.ts'

/** The document behind a movement; opening stock has none, and no date, so that it comes before everything else. */
export interface Source {
  companyId: string
  docId: string | null
  type: number
  busiDate: string
  /** The goods are announced or held back, and move when the document is stocked. */
  isWaiting: boolean
}

export const openingStock = (companyId: string): Source => ({
  companyId,
  docId: null,
  type: 100,
  busiDate: '',
  isWaiting: false,
})

/** In main units, 1/10000: in is positive, out negative. */
export interface Movement {
  skuId: string
  warehouseId: string
  count: number
  /** What one main unit cost; left out, goods come in at the average of the moment. */
  inPrice?: number | null
  expiryId?: string | null
  lineId?: number | null
  /** For kinds whose two sides carry numbers of their own. */
  type?: number
}

export function moveStock(db: Database, source: Source, movements: Movement[]): void {
  const { companyId, docId, busiDate, isWaiting } = source
  for (const move of movements) {
    if (!move.count) continue
    db.run(
      `INSERT INTO StockMove (companyId, docId, lineId, type, busiDate, skuId, warehouseId, expiryId, count, isWaiting, inPrice)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      companyId,
      docId,
      move.lineId ?? null,
      move.type ?? source.type,
      busiDate,
      move.skuId,
      move.warehouseId,
      move.expiryId ?? null,
      move.count,
      isWaiting ? 1 : 0,
      move.inPrice ?? null,
    )
  }
  guardStock(
    db,
    companyId,
    movements.filter(move => move.count < 0),
  )
  if (!isWaiting) for (const skuId of skusOf(movements)) replayCost(db, skuId, busiDate)
}

/** What was waiting moves now; its goods leave and come in under the document's own date. */
export function stockDocument(db: Database, companyId: string, docId: string): void {
  const moves = movesOf(db, docId)
  db.run('UPDATE StockMove SET isWaiting = 0 WHERE docId = ? AND isWaiting = 1', docId)
  // They were held back while more could be promised than there was.
  guardStock(
    db,
    companyId,
    moves.filter(move => move.count < 0),
    { counted: 'realCount', message: '库存不足，无法出库！' },
  )
  for (const skuId of skusOf(moves)) replayCost(db, skuId, moves[0]!.busiDate)
}

/** The rows stay for the stock flow, but count no more. Refused when the goods that came in have left since. */
export function voidStock(db: Database, companyId: string, docId: string): void {
  const moves = movesOf(db, docId)
  db.run('UPDATE StockMove SET isWriteBack = 1 WHERE docId = ?', docId)
  guardStock(
    db,
    companyId,
    moves.filter(move => move.count > 0 && !move.isWaiting),
    { message: '商品已出库，不可作废' },
  )
  for (const skuId of skusOf(moves)) replayCost(db, skuId, moves[0]!.busiDate)
}

type Move = { skuId: string; warehouseId: string; count: number; isWaiting: number; busiDate: string }

const movesOf = (db: Database, docId: string) =>
  db.all<Move>(
    'SELECT skuId, warehouseId, count, isWaiting, busiDate FROM StockMove WHERE docId = ? AND isWriteBack = 0',
    docId,
  )

const skusOf = (moves: { skuId: string }[]) => new Set(moves.map(move => move.skuId))

/** Unless the company allows negative stock, nothing leaves or is held back beyond what is available there. */
function guardStock(
  db: Database,
  companyId: string,
  moves: Pick<Movement, 'skuId' | 'warehouseId'>[],
  { counted = 'realCount - woutCount', message = '库存不足，无法开单！' } = {},
) {
  if (!moves.length || allowsNegativeStock(db, companyId)) return
  for (const { skuId, warehouseId } of moves) {
    const left = db.value(
      `SELECT coalesce(sum(${counted}), 0) FROM Stock WHERE skuId = ? AND warehouseId = ?`,
      skuId,
      warehouseId,
    )
    refuseIf(left < 0, message)
  }
}

const allowsNegativeStock = (db: Database, companyId: string) =>
  !!db.one(
    `SELECT 1 FROM AppParam WHERE companyId = ? AND paramCode = 'LoseInvertory' AND paramStatus = 0`,
    companyId,
  )
