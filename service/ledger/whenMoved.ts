import type { AfterCount } from '../action.ts'
import { scale } from '../body.ts'
import type { Database } from '../database.ts'
import { Question } from '../refusal.ts'
import { sql } from '../sql.ts'
import { weekAgo } from '../time.ts'
import { draftFinds, foundSince, nextCount, type Found } from './counted.ts'
import { sumOf } from './countedBatches.ts'
import type { Change, Decided, Earlier, Movement, Place } from './movement.ts'

/**
 * Whether goods had moved when they were counted (the count stands), or move only now; nothing where nobody has counted
 * them since they may have moved. Only the shop knows: a slip of the pen that is put right moves no goods, a customer
 * who brings some back does.
 */
export function whenMoved(
  db: Database,
  moves: Movement[],
  { since, usual, instead, copy }: Earlier,
  answer: AfterCount | undefined,
  { isVoid, isWaiting }: { isVoid?: boolean; isWaiting?: boolean } = {},
): Decided | undefined {
  const countedOf = (moves: Movement[]) =>
    moves.flatMap(({ skuId, warehouseId, count }) => {
      const movedAt = since({ skuId, warehouseId })
      const change = { skuId, warehouseId, count, movedAt }
      const known = movedAt && nextCount(db, change, true)
      return known ? [{ ...change, ...known }] : []
    })
  const counted = countedOf(moves)
  // Where the warehouse or the goods were wrong, maybe only those of the copy were counted.
  const looks = [...counted, ...(copy ? countedOf(copy.moves) : [])]
  const isLater = copy?.moves.some(
    ({ movedAt }) => looks.length && (!movedAt || looks.some(({ countedAt }) => movedAt > countedAt)),
  )
  if (!counted.length && !isLater) return
  if (answer === 'ask') {
    const isSpread = new Set(moves.map(({ warehouseId }) => warehouseId)).size > 1
    const { code, countedAt, isDraft } = looks[0]!
    const count = { code, countedAt: countedAt.slice(0, 19), isDraft }
    const told = { usual, instead, copy: isLater ? copy!.code : undefined, isVoid, isWaiting }
    throw new Question('商品已盘点过，请选择货是什么时候进出的', {
      counted: { ...count, ...told, goods: results(db, counted, isSpread, isVoid) },
    })
  }
  return counted.length || answer === 'copied' ? (answer ?? usual) : undefined
}

const keyOf = ({ skuId, warehouseId }: Place) => `${skuId} ${warehouseId}`

/** What lies there afterwards either way, with its place where a document has to do with more than one. */
function results(db: Database, changes: Change[], isSpread: boolean, isVoid?: boolean) {
  return [...Map.groupBy(changes, keyOf).values()].map(parts => {
    const { skuId, warehouseId } = parts[0]!
    const changed = sumOf(parts)
    const { name, unitName, place, held } = db.one(
      sql`SELECT productName || coalesce(' ' || specification, '') AS name, unitName, warehouseName AS place,
          (SELECT total(realCount) FROM Stock WHERE skuId = sku.skuId AND warehouseId = w.warehouseId) AS held
        FROM ProductSku sku JOIN Product USING (productId)
          JOIN ProductUnit main ON main.productId = sku.productId AND isMain = 1 JOIN Unit USING (unitId)
          JOIN Warehouse w ON warehouseId = ${warehouseId}
        WHERE skuId = ${skuId}`,
    )!
    const lies = held + (draftFinds(db, { skuId, warehouseId })?.count ?? 0)
    const moves = isVoid ? lies : lies + changed
    return {
      name,
      unitName,
      ...(isSpread && { place }),
      stands: (moves - changed) / scale,
      moves: moves / scale,
    }
  })
}

/**
 * What comes in is often counted before anybody types it: the counts of the last seven days have found at least half of
 * some goods that had come in before. Once such goods were said to come in only now, the next ones mostly do, too.
 */
export function foundLately(db: Database, moves: Movement[], type: number): Earlier | undefined {
  const found = new Map<string, string>()
  let usual: Decided = 'stands'
  for (const [place, parts] of Map.groupBy(moves, keyOf)) {
    const lately = lastFound(db, parts[0]!)
    if (!lately || 2 * lately.count < sumOf(parts)) continue
    // Before the count itself: its time without the last figure.
    found.set(place, lately.countedAt.slice(0, -1))
    if (cameSince(db, parts[0]!, type, lately)) usual = 'moves'
  }
  return found.size ? { since: place => found.get(keyOf(place)) ?? '', usual } : undefined
}

/** The most that counts of the last seven days have found and later ones have not lost again, and the first of them. */
function lastFound(db: Database, place: Place): Found | undefined {
  let [sum, most]: [number, Found | undefined] = [0, undefined]
  for (const { count, countedAt } of foundSince(db, place, weekAgo())) {
    sum += count
    if (sum > (most?.count ?? 0)) most = { count: sum, countedAt }
  }
  const cameBefore =
    most &&
    db.one(
      sql`SELECT 1 FROM StockMove
        WHERE skuId = ${place.skuId} AND count > 0 AND isWaiting = 0 AND movedAt < ${most.countedAt} LIMIT 1`,
    )
  return cameBefore ? most : undefined
}

/** Whether so few of these goods have come in since that the same was asked of them. */
const cameSince = (db: Database, { skuId, warehouseId }: Place, type: number, found: Found) =>
  db.one(
    sql`SELECT 1 FROM StockMove
      WHERE skuId = ${skuId} AND warehouseId = ${warehouseId} AND type = ${type} AND movedAt > ${found.countedAt}
        AND count <= ${2 * found.count} AND isWaiting = 0 AND isWriteBack = 0 LIMIT 1`,
  )
