import type { Database } from '../database.ts'
import { types } from '../recordTypes.ts'
import { Question } from '../refusal.ts'
import { among, sql } from '../sql.ts'
import { arrivingByBatch, leavingByBatch } from './batches.ts'
import { replayCost } from './cost.ts'
import { keepCounts, type Recounted } from './counted.ts'
import { guardStock, guardTaken, ofAnyBatch } from './guard.ts'
import { moment } from './moment.ts'
import {
  openingStock,
  type Change,
  type Decided,
  type Earlier,
  type Movement,
  type Place,
  type Source,
} from './movement.ts'
import { bookUnnamed } from './serials.ts'
import { foundLately, whenMoved } from './whenMoved.ts'

/** Answers whether they had moved when they were counted; nothing where nobody has counted them since. */
export function moveStock(db: Database, source: Source, movements: Movement[]): Decided | undefined {
  const { companyId, docId, busiDate } = source
  const isWaiting = source.isWaiting ? 1 : 0
  const moved = movements.filter(move => move.count)
  // Opening stock lay there before anybody counted: a count knows it, however late it is entered.
  if (docId && !source.isCounted) refuseLocked(db, moved)
  const { since, decided } = movedSince(db, source, moved)
  const changes: Change[] = []
  let parts: Movement[] = []
  for (const move of moved) {
    const movedAt = move.countedAt ?? since(move)
    parts = byBatch(db, source, move, parts).filter(({ count }) => count)
    for (const { skuId, warehouseId, count, type = source.type, ...part } of parts) {
      const { expiryId = null, lineId = null, inAmt = null } = part
      const place = { type, busiDate, skuId, warehouseId, expiryId }
      db.insert('StockMove', { companyId, docId, lineId, ...place, count, isWaiting, inAmt, movedAt })
    }
    const countedLineId = move.countedAt ? move.lineId : null
    changes.push(...parts.map(part => ({ ...part, movedAt, countedLineId })))
  }
  // Opening stock may take the place of a former one: what is different then is seen when both are known.
  const recounted = isWaiting || !docId ? [] : keepCounts(db, changes)
  guardStock(
    db,
    companyId,
    moved.filter(move => move.count < 0),
    // What waits in the place of what had left takes none either.
    isWaiting && decided === 'stands' ? moved : recounted,
    source.isCounted && { counted: 'realCount', message: '盘亏数量超出现有库存或所选批次：' },
  )
  const hasOnlyLeft = !recounted.length && moved.every(move => move.count < 0)
  if (!isWaiting) followUp(db, moved, [source, ...recounted], hasOnlyLeft)
  return decided
}

/**
 * Since when the goods of a new document are gone, or there. They move now, or when it is stocked, unless it is of a
 * past day, takes the place of a void one, or brings in what a count has found already; who writes it is asked, once.
 */
function movedSince(db: Database, source: Source, moved: Movement[]) {
  const { docId, type, busiDate, isWaiting, isCounted, comesBefore, former, answer } = source
  const isOfPastDay = source.isOfPastDay && !isWaiting
  const at = !docId || isWaiting ? '' : moment(db)
  const sinceNow = () => at
  if (!docId || isCounted) return { since: sinceNow }
  const found = answer && comesBefore && !isWaiting && !isOfPastDay && foundLately(db, moved, type)
  const cases: Earlier[] = isOfPastDay
    ? [{ since: () => busiDate, usual: 'stands', isTold: true }]
    : [former, found].filter(earlier => !!earlier)
  const usual = cases.some(earlier => earlier.usual === 'stands') ? 'stands' : 'moves'
  for (const earlier of cases) {
    const decided = whenMoved(db, moved, { ...earlier, usual }, answer, { isWaiting })
    if (decided === 'moves') return { since: sinceNow, decided }
    if (decided) return { since: (place: Place) => earlier.since(place) || at, decided }
  }
  const told = isWaiting ? undefined : cases.find(earlier => earlier.isTold)
  return { since: (place: Place) => told?.since(place) || at }
}

/**
 * What follows from goods that moved on some days: what they cost, and which serial numbers are gone though nobody named
 * them.
 */
function followUp(
  db: Database,
  moved: Place[],
  days: Pick<Recounted, 'busiDate'>[],
  hasOnlyLeft = false,
): void {
  const [first] = days.map(({ busiDate }) => busiDate).toSorted()
  for (const skuId of new Set(moved.map(move => move.skuId))) {
    replayCost(db, skuId, first!, hasOnlyLeft)
    bookUnnamed(db, skuId)
  }
}

/** While the goods of a warehouse are counted, none come in or leave but those that the count finds or misses. */
function refuseLocked(db: Database, moved: Place[]): void {
  const locked = db.one(
    sql`SELECT warehouseId FROM Warehouse
      WHERE isLock = 1 AND warehouseId IN ${among(moved.map(move => move.warehouseId))}`,
  )
  if (locked) throw warehouseLocked(locked.warehouseId)
}

/** Whoever may use the warehouse can unlock it there and then. */
export const warehouseLocked = (warehouseId: string) =>
  new Question('仓库已锁定盘点中，请先解锁', { locked: warehouseId })

/**
 * Opening stock takes the place of what was entered there before. Refused when more of that has left since than there
 * ever was, unless the goods were counted since.
 */
export function enterOpening(db: Database, companyId: string, move: Movement): void {
  const { skuId, warehouseId } = move
  const place = sql`docId IS NULL AND type = ${types.product} AND skuId = ${skuId} AND warehouseId = ${warehouseId}`
  const entered = () => db.all<Move>(sql`SELECT * FROM StockMove WHERE ${place}`)
  const former = entered()
  if (former.length) db.run(sql`DELETE FROM StockMove WHERE ${place}`)
  moveStock(db, openingStock(companyId), [move])
  const recounted = keepCounts(db, [...former.map(undone), ...entered()])
  if (!former.length && !recounted.length) return
  guardTaken(db, companyId, former, recounted, '期初库存少于已出库的数量：')
  followUp(db, [move], [openingStock(companyId)])
}

/** A movement in the parts that lie in different batches; a transfer brings in those that it took out just before. */
function byBatch(db: Database, source: Source, move: Movement, takenOut: Movement[]): Movement[] {
  if (move.count < 0) return leavingByBatch(db, { ...move, type: move.type ?? source.type })
  const arriving = source.isTransfer
    ? takenOut.map(({ expiryId, count }) => ({ ...move, expiryId, count: -count }))
    : [move]
  return arriving.flatMap(part => arrivingByBatch(db, part))
}

type Stocked = Pick<Source, 'companyId' | 'type' | 'comesBefore' | 'answer'> & { docId: string }

/**
 * What was waiting moves now, unless it had moved when it was counted; its goods leave and come in under the document's
 * own date.
 */
export function stockDocument(db: Database, { companyId, docId, type, comesBefore, answer }: Stocked): void {
  const moves = movesOf(db, docId)
  if (!moves[0]) return
  refuseLocked(db, moves)
  const { busiDate, movedAt: takesPlace } = moves[0]
  // What waited on the shelf was mostly counted there.
  const found = answer && comesBefore ? foundLately(db, moves, type) : undefined
  const earlier: Earlier = found ?? { since: () => busiDate, usual: 'moves' }
  const hadMoved = takesPlace || whenMoved(db, moves, earlier, answer) === 'stands'
  const now = moment(db)
  const changes = moves.map(move => ({
    ...move,
    movedAt: (hadMoved && (move.movedAt || earlier.since(move))) || now,
  }))
  for (const { moveId, movedAt } of changes) db.update('StockMove', { isWaiting: 0, movedAt }, { moveId })
  const recounted = hadMoved ? keepCounts(db, changes) : []
  // They were held back while more could be promised than there was.
  guardStock(db, companyId, moves.filter(move => move.count < 0).map(ofAnyBatch(db)), recounted, {
    counted: 'realCount',
    message: '库存不足，无法出库！',
  })
  followUp(db, moves, [moves[0], ...recounted])
}

type Voided = Pick<Source, 'companyId' | 'isCounted' | 'answer'> &
  Pick<Earlier, 'copy'> & {
    docId: string
    /** How its user can bring its goods in anew before. */
    writtenAnew?: string
  }

/**
 * What a void document moved counts no more. It moves back now, unless the document was wrong and the count stands:
 * answers which, or nothing where nobody has counted since. Refused when goods that came in have left since. An older
 * count gives way to the next one.
 */
export function voidStock(
  db: Database,
  { companyId, docId, isCounted, writtenAnew, copy, answer }: Voided,
): Decided | undefined {
  const moves = movesOf(db, docId)
  if (!isCounted) refuseLocked(db, moves)
  const changes = moves.filter(move => !move.isWaiting).map(undone)
  const moveBack = (backAt: string | null) => db.update('StockMove', { backAt }, { docId, isWaiting: 0 })
  moveBack(moment(db))
  const since = sinceOf(moves)
  const earlier = { since, usual: 'stands', copy } as const
  const decided = isCounted ? undefined : whenMoved(db, changes, earlier, answer, { isVoid: true })
  if (decided !== 'moves') moveBack(null)
  const recounted = isCounted || (decided && decided !== 'moves') ? keepCounts(db, changes) : []
  const wayOn = writtenAnew ? `请先${writtenAnew}并入库，再作废` : '不可作废'
  guardTaken(db, companyId, moves, recounted, `商品已出库，${wayOn}：`)
  if (moves[0]) followUp(db, moves, [moves[0], ...recounted])
  if (copy && decided === 'copied') moveEarlier(db, copy.docId, since)
  return decided
}

/** The goods of a document turn out to have moved when those of the void one did whose place it takes. */
function moveEarlier(db: Database, docId: string, since: (place: Place) => string): void {
  const moves = movesOf(db, docId)
  const earlier = moves.map(move => ({ ...move, movedAt: since(move) }))
  for (const { moveId, movedAt } of earlier) db.update('StockMove', { movedAt }, { moveId })
  const changes = [...moves.map(undone), ...earlier].filter(move => !move.isWaiting)
  const recounted = keepCounts(db, changes)
  if (recounted.length) followUp(db, moves, recounted)
}

/** When the goods of a document moved, each of them, and others in their place. */
export const sinceOf =
  (moves: Move[]) =>
  ({ skuId }: Place): string =>
    (moves.find(move => move.skuId === skuId) ?? moves.at(-1))?.movedAt ?? ''

type Move = Change & { moveId: number; isWaiting: number; busiDate: string }

/** What a document moved, and when. */
export const movesOf = (db: Database, docId: string) =>
  db.all<Move>(
    sql`SELECT moveId, skuId, warehouseId, expiryId, count, isWaiting, busiDate, movedAt,
        iif(type IN (${types.foundGoods}, ${types.lostGoods}), lineId, NULL) AS countedLineId
      FROM StockMove WHERE docId = ${docId}`,
  )

const undone = (move: Move): Move => ({ ...move, count: -move.count })
