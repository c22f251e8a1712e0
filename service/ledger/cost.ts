import type { Database } from '../database.ts'
import { scale } from '../body.ts'

interface Move {
  moveId: number
  count: number
  inPrice: number | null
}

/** What lies in stock after a movement: how much, what it is worth, and what one main unit costs. */
interface Balance {
  count: number
  amt: number
  price: number
}

/**
 * One movement at moving average: goods come in at their own price (or at the average of the moment when they have
 * none) and leave at the average. The price outlives an empty stock. Goods sold before they came in leave at the last
 * known price; what comes in on top of such a shortage sets the price anew.
 */
export function valued(
  before: Balance,
  { count, inPrice }: Pick<Move, 'count' | 'inPrice'>,
): Balance & { costAmt: number } {
  const after = before.count + count
  if (count < 0) {
    const all = after === 0 && before.count > 0
    const costAmt = all ? -before.amt : worth(count, before.price)
    return { count: after, amt: before.amt + costAmt, price: before.price, costAmt }
  }
  const costAmt = worth(count, inPrice ?? before.price)
  if (inPrice === null) return { count: after, amt: before.amt + costAmt, price: before.price, costAmt }
  if (before.count <= 0) return { count: after, amt: worth(after, inPrice), price: inPrice, costAmt }
  const amt = before.amt + costAmt
  return { count: after, amt, price: Math.round((amt / after) * scale), costAmt }
}

const worth = (count: number, price: number) => Math.round((count * price) / scale)

/**
 * Values a SKU's movements anew from a business date on, over all warehouses. A document dated back, stocked later or
 * made void so changes the cost of everything sold after it.
 */
export function replayCost(db: Database, skuId: string, fromDate: string): void {
  const valid = 'skuId = ? AND isWaiting = 0 AND isWriteBack = 0'
  let balance = db.one<Balance>(
    `SELECT afterCount AS count, afterAmt AS amt, afterPrice AS price FROM StockMove
     WHERE ${valid} AND busiDate < ? ORDER BY busiDate DESC, moveId DESC LIMIT 1`,
    skuId,
    fromDate,
  ) ?? { count: 0, amt: 0, price: 0 }
  const moves = db.all<Move>(
    `SELECT moveId, count, inPrice FROM StockMove WHERE ${valid} AND busiDate >= ? ORDER BY busiDate, moveId`,
    skuId,
    fromDate,
  )
  for (const move of moves) {
    const { costAmt, ...after } = valued(balance, move)
    db.run(
      'UPDATE StockMove SET costAmt = ?, afterCount = ?, afterAmt = ?, afterPrice = ? WHERE moveId = ?',
      costAmt,
      after.count,
      after.amt,
      after.price,
      move.moveId,
    )
    balance = after
  }
  db.run(
    'INSERT INTO SkuCost VALUES (?, ?) ON CONFLICT DO UPDATE SET costPrice = excluded.costPrice',
    skuId,
    balance.price,
  )
}
