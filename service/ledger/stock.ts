import type { AfterCount } from '../action.ts'
import { scale } from '../body.ts'
import type { Database } from '../database.ts'
import { types } from '../recordTypes.ts'
import { Question, refuseIf } from '../refusal.ts'
import { isPast } from '../time.ts'
import { arrivingByBatch, coversNamed, leavingByBatch } from './batches.ts'
import { replayCost } from './cost.ts'
import { afterCount, keepCounts, type Change, type Recounted } from './counted.ts'
import { moment } from './moment.ts'
import { bookUnnamed } from './serials.ts'

/** The document behind a movement; opening stock has none, and no date, so that it comes before everything else. */
export interface Source {
  companyId: string
  docId: string | null
  type: number
  busiDate: string
  /** Nobody picked its date: it is that of the phone, whose clock may be slow, and its goods move now. */
  isDateOpen?: boolean
  /** The goods are announced or held back, and move when the document is stocked. */
  isWaiting: boolean
  /** Less may be found than is promised to customers: what lies there is what lies there. */
  isCounted?: true
  /** What comes in is what just left another warehouse. */
  isTransfer?: true
  /** It puts a document right that is void by now, whose goods moved at that moment. */
  putsRight?: string | null
  /** What the user says where its goods were counted since. */
  answer?: AfterCount
}

export const openingStock = (companyId: string): Source => ({
  companyId,
  docId: null,
  type: types.product,
  busiDate: '',
  isWaiting: false,
})

/** In main units, 1/10000: in is positive, out negative. */
export interface Movement {
  skuId: string
  warehouseId: string
  count: number
  /** What the goods cost that come in; left out, they come in at the average of the moment. */
  inAmt?: number | null
  expiryId?: string | null
  lineId?: number | null
  /** For kinds whose two sides carry numbers of their own. */
  type?: number
  /** When the goods were counted whose difference it is. */
  countedAt?: string | null
}

export function moveStock(db: Database, source: Source, movements: Movement[]): void {
  const { companyId, docId, busiDate } = source
  const isWaiting = source.isWaiting ? 1 : 0
  const moved = movements.filter(move => move.count)
  // Opening stock lay there before anybody counted: a count knows it, however late it is entered.
  if (docId && !source.isCounted) refuseLocked(db, moved)
  const since = movedSince(db, source, moved)
  const changes: Change[] = []
  let parts: Movement[] = []
  for (const move of moved) {
    const movedAt = move.countedAt ?? since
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
    recounted,
    source.isCounted && { counted: 'realCount', message: '盘亏数量超出现有库存或所选批次：' },
  )
  const hasOnlyLeft = !recounted.length && moved.every(move => move.count < 0)
  if (!isWaiting) settle(db, moved, [source, ...recounted], hasOnlyLeft)
}

/**
 * Since when the goods of a new document are gone, or there: since its day where that is past, or since those of the
 * document that it puts right; unless they were counted after it and the user says that they move only now.
 */
function movedSince(db: Database, source: Source, moved: Movement[]): string {
  const { docId, busiDate, isDateOpen, isWaiting, isCounted, putsRight, answer } = source
  if (!docId) return ''
  const movedAt = putsRight ?? (!isDateOpen && isPast(busiDate) ? busiDate : null)
  if (isWaiting || isCounted || !movedAt) return moment(db)
  const changes = moved.map(move => ({ ...move, movedAt }))
  return afterCount(db, changes, answer, 'stands') === 'moves' ? moment(db) : movedAt
}

/**
 * What follows from goods that moved on some days: what they cost, and which serial numbers are gone though nobody named
 * them.
 */
function settle(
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
    'SELECT warehouseId FROM Warehouse WHERE isLock = 1 AND warehouseId IN (SELECT value FROM json_each(?))',
    JSON.stringify(moved.map(move => move.warehouseId)),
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
  const place = `docId IS NULL AND type = ${types.product} AND skuId = ? AND warehouseId = ?`
  const entered = () => db.all<Move>(`SELECT * FROM StockMove WHERE ${place}`, skuId, warehouseId)
  const former = entered()
  if (former.length) db.run(`DELETE FROM StockMove WHERE ${place}`, skuId, warehouseId)
  moveStock(db, openingStock(companyId), [move])
  const recounted = keepCounts(db, [...former.map(undone), ...entered()])
  if (!former.length && !recounted.length) return
  guardTaken(db, companyId, former, recounted, '期初库存少于已出库的数量：')
  settle(db, [move], [openingStock(companyId)])
}

/** A movement in the parts that lie in different batches; a transfer brings in those that it took out just before. */
function byBatch(db: Database, { isTransfer }: Source, move: Movement, takenOut: Movement[]): Movement[] {
  if (move.count < 0) return leavingByBatch(db, move)
  const arriving = isTransfer
    ? takenOut.map(({ expiryId, count }) => ({ ...move, expiryId, count: -count }))
    : [move]
  return arriving.flatMap(part => arrivingByBatch(db, part))
}

/** What was waiting moves now; its goods leave and come in under the document's own date. */
export function stockDocument(db: Database, companyId: string, docId: string, answer?: AfterCount): void {
  const moves = movesOf(db, docId)
  refuseLocked(db, moves)
  const changes = moves.map(move => ({ ...move, movedAt: move.busiDate }))
  // What waited on the shelf was mostly counted there.
  const stands = afterCount(db, changes, answer, 'moves') === 'stands'
  const movedAt = stands ? moves[0]!.busiDate : moment(db)
  db.run('UPDATE StockMove SET isWaiting = 0, movedAt = ? WHERE docId = ? AND isWaiting = 1', movedAt, docId)
  const recounted = stands ? keepCounts(db, changes) : []
  // They were held back while more could be promised than there was.
  guardStock(
    db,
    companyId,
    moves.filter(move => move.count < 0),
    recounted,
    { counted: 'realCount', message: '库存不足，无法出库！' },
  )
  if (moves[0]) settle(db, moves, [moves[0], ...recounted])
}

/**
 * What a void document moved counts no more. Refused when the goods that came in have left since. An older count gives way
 * to the next one.
 */
export function voidStock(
  db: Database,
  companyId: string,
  docId: string,
  { isCounted, answer, mayCopy }: Pick<Source, 'isCounted' | 'answer'> & { mayCopy?: boolean } = {},
): void {
  const moves = movesOf(db, docId)
  if (!isCounted) refuseLocked(db, moves)
  const changes = moves.filter(move => !move.isWaiting).map(undone)
  const since = isCounted ? 'stands' : afterCount(db, changes, answer, 'stands', true)
  const recounted = since === 'stands' ? keepCounts(db, changes) : []
  if (since === 'moves') db.update('StockMove', { backAt: moment(db) }, { docId })
  const wayOn = mayCopy ? '请先复制此单并入库，再作废' : '不可作废'
  guardTaken(db, companyId, moves, recounted, `商品已出库，${wayOn}：`)
  if (moves[0]) settle(db, moves, [moves[0], ...recounted])
}

export type Place = Pick<Movement, 'skuId' | 'warehouseId' | 'expiryId'>
type Move = Change & { isWaiting: number; busiDate: string }

const movesOf = (db: Database, docId: string) =>
  db.all<Move>(
    `SELECT skuId, warehouseId, expiryId, count, isWaiting, busiDate, movedAt,
       iif(type IN (${types.foundGoods}, ${types.lostGoods}), lineId, NULL) AS countedLineId
     FROM StockMove WHERE docId = ?`,
    docId,
  )

const undone = (move: Move): Move => ({ ...move, count: -move.count })

/** What had come in is taken back, unless it has left since. */
const guardTaken = (
  db: Database,
  companyId: string,
  moves: Move[],
  recounted: Recounted[],
  message: string,
) =>
  guardStock(
    db,
    companyId,
    moves
      .filter(move => move.count > 0 && !move.isWaiting)
      .map(move => (move.expiryId && coversNamed(db, move) ? { ...move, expiryId: null } : move)),
    recounted,
    { message },
  )

/**
 * Unless the company allows negative stock, nothing leaves or is held back beyond what is available there, and no batch
 * gives more than it holds. The refusal names the goods that lack, and the batch where that alone is short. Where a count
 * stands, as many lie there as before: there may be too few for those who wait for them, but this document takes none.
 */
function guardStock(
  db: Database,
  companyId: string,
  moves: (Place & { count: number })[],
  recounted: Recounted[],
  { counted = 'realCount - woutCount', message = '库存不足，无法开单！' } = {},
) {
  if (!moves.length || allowsNegativeStock(db, companyId)) return
  const left = (place: string, ...values: string[]) =>
    db.value(`SELECT coalesce(sum(${counted}), 0) FROM Stock WHERE ${place}`, ...values)
  const lacking = moves.flatMap(({ skuId, warehouseId, expiryId }): Lacking[] => {
    const stands = recounted.some(sku => sku.skuId === skuId && sku.warehouseId === warehouseId)
    if (!stands && left('skuId = ? AND warehouseId = ?', skuId, warehouseId) < 0) return [[skuId]]
    if (!expiryId) return []
    const ofBatch = left('skuId = ? AND warehouseId = ? AND expiryId = ?', skuId, warehouseId, expiryId)
    if (ofBatch >= 0) return []
    const taken = moves.filter(
      move => move.count < 0 && move.expiryId === expiryId && move.warehouseId === warehouseId,
    )
    return [[skuId, expiryId, taken.reduce((held, { count }) => held - count, ofBatch) / scale]]
  })
  refuseIf(lacking.length, message + namesOf(db, lacking))
}

/** Goods of which there are too few; or enough of them, but not in that batch, which held so many. */
type Lacking = [skuId: string, expiryId?: string, held?: number]

const namesOf = (db: Database, lacking: Lacking[]) =>
  db.value<string>(
    `SELECT group_concat(name, '、') FROM (
       SELECT DISTINCT productName || coalesce(' ' || specification, '') || coalesce(' 批次' || expiryNo, '')
         || iif(value ->> 2 >= 0, '仅剩' || (value ->> 2) || unitName, '') AS name
       FROM json_each(?) JOIN ProductSku sku ON sku.skuId = value ->> 0 JOIN Product USING (productId)
         JOIN ProductUnit main ON main.productId = sku.productId AND isMain = 1 JOIN Unit USING (unitId)
         LEFT JOIN ExpiryNo ON expiryId = value ->> 1 LIMIT 5)`,
    JSON.stringify(lacking),
  )

const allowsNegativeStock = (db: Database, companyId: string) =>
  !!db.one(
    `SELECT 1 FROM AppParam WHERE companyId = ? AND paramCode = 'LoseInvertory' AND paramStatus = 0`,
    companyId,
  )
