import type { Database } from '../database.ts'
import { scale } from '../body.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'

export interface Moved {
  count: number
  /** What the goods cost that came in; null: they come in at the average. */
  inAmt: number | null
  /** From one warehouse to the other: the goods stay the company's, and so does their value. */
  isTransfer?: boolean | 0 | 1
}

/** What lies in stock after a movement: how much, what it is worth, and what one main unit costs. */
export interface Balance {
  count: number
  amt: number
  price: number
}

export const emptyStock: Balance = { count: 0, amt: 0, price: 0 }

/** Rounded alike on both sides of zero, so that what leaves and comes back is worth the same. */
const worth = (count: number, price: number) =>
  0 + Math.sign(count) * Math.round((Math.abs(count) * price) / scale)

/**
 * Movements at moving average, in their order, each with the value that it moved and the stock after it. Goods come in
 * at what they cost, or at the average where nobody knows, and leave at the average; the last piece takes all that is
 * left of the value. What leaves before it came in costs the last known price at first, and in the end what the goods
 * cost that fill the gap. So the value that came in is always the value that left and the value that lies there.
 */
export function valued(before: Balance, moves: Moved[]): (Balance & { costAmt: number })[] {
  let { count, price } = before
  // Where goods are missing nothing lies there, whatever those that left before they came in are taken to cost.
  let held = count < 0 ? 0 : before.amt
  const costs = moves.map(() => 0)
  const prices: number[] = []
  /** Goods that left before they came in, the oldest first, with what they are taken to cost so far. */
  const gaps: { at: number; count: number; cost: number }[] = []

  /** To the last fraction: of thousands of small things, a rounded price would miss yuan. */
  const atAverage = (some: number) => (count > 0 ? Math.round(held * (some / count)) : worth(some, price))

  const leave = (at: number, leaving: number) => {
    const covered = Math.min(leaving, Math.max(count, 0))
    const cost = atAverage(covered)
    held -= cost
    costs[at] = -cost
    if (leaving === covered) return
    const gap = { at, count: leaving - covered, cost: worth(leaving - covered, price) }
    gaps.push(gap)
    costs[at]! -= gap.cost
  }

  const enter = (at: number, coming: number, inAmt: number | null) => {
    const value = inAmt ?? atAverage(coming)
    costs[at] = value
    let [left, rest] = [coming, value]
    while (left && gaps.length) {
      const gap = gaps[0]!
      const filled = Math.min(left, gap.count)
      const cost = filled === left ? rest : Math.round(value * (filled / coming))
      const guessed = filled === gap.count ? gap.cost : Math.round(gap.cost * (filled / gap.count))
      costs[gap.at]! += guessed - cost
      gap.count -= filled
      gap.cost -= guessed
      left -= filled
      rest -= cost
      if (!gap.count) gaps.shift()
    }
    held += rest
    if (left && inAmt !== null) price = Math.round((held / (Math.max(count, 0) + left)) * scale)
    // What a supplier gives on top does not tell what the next ones cost.
    else if (inAmt) price = Math.round((inAmt / coming) * scale)
  }

  moves.forEach(({ count: moved, inAmt, isTransfer }, at) => {
    if (isTransfer) {
      costs[at] = worth(moved, price)
      held += costs[at]
    } else if (moved < 0) leave(at, -moved)
    else if (moved) enter(at, moved, inAmt)
    count += moved
    prices.push(price)
  })

  let after = before
  return moves.map(({ count: moved }, at) => {
    const costAmt = costs[at]!
    after = { count: after.count + moved, amt: after.amt + costAmt, price: prices[at]! }
    return { ...after, costAmt }
  })
}

const valid = raw`isWaiting = 0 AND isWriteBack = 0`
const transfers = raw`(${types.transferOut}, ${types.transferIn})`

/**
 * Goods that come in unpriced, as by a count, cost the average. The first of a SKU find none: they cost what the shop says
 * that it pays for them, or their first sale would be all profit. It is written down, as that price changes.
 */
function priceFirst(db: Database, skuId: string, fromDate: string): void {
  const first = db.one<KeptMove>(
    sql`SELECT moveId, count, inAmt FROM StockMove
      WHERE skuId = ${skuId} AND ${valid} AND busiDate >= ${fromDate} AND count > 0 AND type NOT IN ${transfers}
      ORDER BY busiDate, moveId LIMIT 1`,
  )
  if (!first || first.inAmt !== null) return
  // Where only the box has a price, a bottle costs its part of it.
  const price = db.value(
    sql`SELECT iif(skuOpen, sku.buyPrice, unit.buyPrice * 1e4 / ratio)
      FROM ProductSku sku JOIN Product USING (productId) JOIN ProductUnit unit USING (productId)
      WHERE skuId = ${skuId} AND (skuOpen OR unit.buyPrice) ORDER BY isMain DESC, ratio LIMIT 1`,
  )
  if (!price) return
  const priced = sql`SELECT 1 FROM StockMove
    WHERE skuId = ${skuId} AND ${valid} AND busiDate < ${fromDate} AND inAmt IS NOT NULL`
  if (db.one(priced)) return
  db.update('StockMove', { inAmt: worth(first.count, price) }, { moveId: first.moveId })
}

type KeptMove = Moved & {
  moveId: number
  costAmt: number
  afterCount: number
  afterAmt: number
  afterPrice: number
}

/**
 * Values a SKU's movements anew from a business date on, over all warehouses. A document dated back, stocked later or
 * made void so changes the cost of everything sold after it; and where goods were missing at that date, of those too.
 * Not so where goods only leave from then on: a shop that sells what it never entered sells its thousandth piece as fast
 * as its first.
 */
export function replayCost(db: Database, skuId: string, fromDate: string, hasOnlyLeft = false): void {
  priceFirst(db, skuId, fromDate)
  const coming = sql`SELECT 1 FROM StockMove
    WHERE skuId = ${skuId} AND ${valid} AND busiDate >= ${fromDate} AND count > 0`
  const fillsNoGap = hasOnlyLeft && !db.one(coming)
  const start = db.one<Balance & { busiDate: string; moveId: number }>(
    sql`SELECT busiDate, moveId, afterCount AS count, afterAmt AS amt, afterPrice AS price FROM StockMove
      WHERE skuId = ${skuId} AND ${valid} AND busiDate < ${fromDate} ${raw(fillsNoGap ? '' : 'AND afterCount >= 0')}
      ORDER BY busiDate DESC, moveId DESC LIMIT 1`,
  )
  const moves = db.all<KeptMove>(
    sql`SELECT moveId, count, inAmt, type IN ${transfers} AS isTransfer, costAmt, afterCount, afterAmt, afterPrice
      FROM StockMove WHERE skuId = ${skuId} AND ${valid}
        AND (busiDate, moveId) > (${start?.busiDate ?? ''}, ${start?.moveId ?? 0}) ORDER BY busiDate, moveId`,
  )
  const values = valued(start ?? emptyStock, moves)
  moves.forEach((move, i) => {
    const { costAmt, count, amt, price } = values[i]!
    if (
      move.costAmt === costAmt &&
      move.afterCount === count &&
      move.afterAmt === amt &&
      move.afterPrice === price
    )
      return
    db.run(
      sql`UPDATE StockMove
        SET costAmt = ${costAmt}, afterCount = ${count}, afterAmt = ${amt}, afterPrice = ${price}
        WHERE moveId = ${move.moveId}`,
    )
  })
  const { count, amt, price } = values.at(-1) ?? start ?? emptyStock
  db.run(
    sql`INSERT INTO SkuCost VALUES (${skuId}, ${price}, ${count ? (amt / count) * scale : price})
      ON CONFLICT DO UPDATE SET costPrice = excluded.costPrice, worth = excluded.worth`,
  )
}
