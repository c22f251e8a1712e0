import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { pieces } from '../ledger/pieces.ts'
import { isWalkIn } from '../partners/walkIn.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'
import type { Doc } from './kind.ts'

/** So much of one SKU, in one of its units, goes back to where it came from. */
interface Back {
  skuId: string
  unitId: string | null
  /** 1/10000 of the unit. */
  count: number
}

/** What was settled for it when it came. */
interface Settled {
  /** What is given back for one unit; null where that is not known: then it costs what it does today. */
  price: number | null
  taxRate: number
  busiDate: string
  /** More of the product go back than are left of those that came: somebody may be writing it down twice. */
  isBeyond: boolean
}

/** Of an exchange, the goods that the customer got are sold, and the others have come back. */
const came = raw`(type IN (${types.sale}, ${types.purchase}) OR type = ${types.exchange} AND side = 1)`

/**
 * The last time that the partner got the goods, or brought them, before another document. What cost nothing is asked for a
 * price only where none of them cost anything; and of a box that he bought, single cans may come back.
 */
const lastTime = (
  { db, user }: Call,
  partnerId: string | null,
  { skuId, unitId }: Omit<Back, 'count'>,
  { busiDate, nr }: Row,
) =>
  db.one(
    sql`SELECT lineId, DocLine.productId, taxRate, busiDate, Doc.rowid AS nr, today.ratio,
        round(1.0 * price * today.ratio / DocLine.ratio * iif(realAmt, 1 - 1.0 * discountShare / realAmt, 1)) AS price
      FROM DocLine JOIN Doc USING (docId)
        JOIN ProductUnit today ON today.productId = DocLine.productId AND today.unitId = ${unitId}
      WHERE skuId = ${skuId} AND Doc.companyId = ${user.companyId} AND partnerId = ${partnerId} AND ${came}
        AND isWriteBack = 0 AND (busiDate, Doc.rowid) < (${busiDate}, ${nr})
      ORDER BY DocLine.price = 0, DocLine.unitId = ${unitId} DESC, busiDate DESC, lineId DESC LIMIT 1`,
  )

/** What was swapped evenly for goods that a customer got: on both sides, all of that product at the same price. */
const evenSwap = (db: Database, lineId: number) =>
  db.all(
    sql`SELECT other.side, other.skuId, sum(other.count) AS count
      FROM DocLine got JOIN DocLine other USING (docId, productId, unitId, price, taxRate)
      WHERE got.lineId = ${lineId} AND got.side = 1 GROUP BY other.side, other.skuId`,
  )

/**
 * What was settled for goods when they came last. An even swap changes nothing about that: what came for shirts of another
 * size goes back as those would; and where more went out than came back, the rest at the price of the exchange.
 */
function lastSettled(call: Call, partnerId: string | null, goods: Back) {
  // Sizes that are swapped to and fro lead to the same exchanges again and again.
  const known = new Map<number, Row>()
  function before(next: Row, skuId: string): Row | undefined {
    const last = lastTime(call, partnerId, { ...goods, skuId }, next)
    if (!last || known.has(last.lineId)) return last && known.get(last.lineId)
    const swap = evenSwap(call.db, last.lineId)
    const more = swap.reduce((sum, { side, count }) => sum + (side ? count : -count), 0)
    const parts = swap
      .filter(({ side }) => !side)
      .map(({ skuId, count }) => ({ ...(before(last, skuId) ?? last), count }))
    if (more > 0) parts.push({ ...last, count: more })
    const settled = parts.length ? { ...last, ...average(parts) } : last
    known.set(last.lineId, settled)
    return settled
  }
  return before({ busiDate: '~', nr: 0 }, goods.skuId)
}

/** What one of these costs, and its tax. */
function average(parts: Row[]) {
  const total = (of: (part: Row) => number) => parts.reduce((sum, part) => sum + part.count * of(part), 0)
  const amt = total(({ price }) => price)
  const taxed = total(({ price, taxRate }) => price * taxRate)
  return { price: Math.round(amt / total(() => 1)), taxRate: amt ? Math.round(taxed / amt) : 0 }
}

/** All lines of goods that came from there, or with `way` -1 went back. What others trade is more than what he does. */
const traded = ({ user }: Call, partnerId: string | null) =>
  sql`(SELECT iif(${came}, 1, -1) AS way, busiDate, Doc.rowid AS nr, DocLine.* FROM Doc CROSS JOIN DocLine USING (docId)
    WHERE Doc.companyId = ${user.companyId} AND partnerId = ${partnerId}
      AND (${came} OR type IN (${types.saleReturn}, ${types.purchaseReturn}, ${types.exchange})) AND isWriteBack = 0)`

/** All pieces of a product that came, gifts included, without those that went back, and what was paid for them. */
const kept = (call: Call, partnerId: string | null, productId: string) =>
  call.db.one<Had>(
    sql`SELECT coalesce(sum(way * count * ratio / ${raw(scale)}), 0) AS pieces,
        coalesce(sum(way * (realAmt - discountShare)), 0) AS paid
      FROM ${traded(call, partnerId)} WHERE productId = ${productId}`,
  )!

/**
 * Goods of a bill that went back already: made void, it would take them and their money back once more. What goes back
 * belongs to the last bill before it: so these are of this one as soon as more went back since than came. Nobody knows
 * what a stranger brings back. The "+" keeps SQLite from going through all trades for each of the bill's goods.
 */
export function cameBack(call: Call, { docId, busiDate, partnerId }: Doc): string | null {
  const { db } = call
  if (isWalkIn(db, partnerId)) return null
  const all = traded(call, partnerId)
  return db.value(
    sql`SELECT group_concat(productName, '、') FROM (
      SELECT productName FROM (
        SELECT productName, sum(way * count * ratio) OVER (PARTITION BY skuId ORDER BY busiDate, nr) AS kept
        FROM ${all} WHERE +skuId IN (
            SELECT skuId FROM ${all} WHERE docId = ${docId} GROUP BY skuId HAVING sum(way * count * ratio) > 0)
          AND (busiDate, nr) > (${busiDate}, (SELECT rowid FROM Doc WHERE docId = ${docId})))
      WHERE kept < 0 GROUP BY productName)`,
  )
}

/**
 * What goods that go back were settled at, for each of them; null for those that never came from there. They have the
 * tax of that day, and cost what was paid last, the discount on the whole bill taken off, as nobody paid that part. But
 * all sizes of them together cost no more than was paid: of 5 bought and 1 given, 6 come back for the price of 5. The
 * walk-in customer is many people, so nobody knows what this one paid.
 */
export function settledFor(
  call: Call,
  from: number,
  partnerId: string | null,
  goods: Back[],
): (Settled | null)[] {
  const { db, user } = call
  const isKnown = from === types.sale ? !isWalkIn(db, partnerId) : user.seesBuyPrices
  const lasts = goods.map(back => {
    const last = lastSettled(call, partnerId, back)
    return last && ({ ...last, back: pieces(back.count, last.ratio) } as Row)
  })
  const shares = new Map<string, ReturnType<typeof paidShare>>()
  if (isKnown)
    for (const [productId, some] of Map.groupBy(lasts.filter(Boolean) as Row[], last => last.productId))
      shares.set(productId, paidShare(some, kept(call, partnerId, productId)))
  return lasts.map(last => {
    if (!last) return null
    const { productId, taxRate, busiDate } = last
    const { share, isBeyond } = shares.get(productId) ?? { share: null, isBeyond: false }
    return { price: share === null ? null : Math.round(last.price * share), taxRate, busiDate, isBeyond }
  })
}

/** What somebody has of a product, in all its sizes, and what he paid for it. */
interface Had {
  pieces: number
  paid: number
}

/**
 * How much of their last prices was paid for these goods of one product. Pieces that the books don't know may be from
 * before the first bill, or from one without his name: they cost as much as the others.
 */
function paidShare(lasts: Row[], had: Had) {
  const total = (of: (last: Row) => number) => lasts.reduce((sum, last) => sum + of(last), 0)
  const asked = total(
    ({ back, price, ratio, taxRate }) => ((back * price) / ratio) * (1 + taxRate / scale / 100),
  )
  const back = total(last => last.back)
  const unknown = Math.max(back - Math.max(had.pieces, 0), 0)
  const most = Math.max(had.paid, 0) + (asked * unknown) / (back || 1)
  // Every sale was rounded to the cent.
  return { share: asked <= most + 100 ? 1 : most / asked, isBeyond: unknown > 0 }
}

/** The same as the app asks for it, so that a line of a return begins with it. */
export function settledOf(call: Call, from: number, partnerId: string) {
  const goods = call.body.rows('skuIdUnitIdConditionList').map(row => ({
    skuId: row.text('skuId'),
    unitId: row.text('unitId'),
    count: row.amount('count') ?? 0,
  }))
  return settledFor(call, from, partnerId, goods).flatMap((settled, i) => {
    if (!settled) return []
    const { price, taxRate, busiDate, isBeyond } = settled
    const { skuId, unitId } = goods[i]!
    const lastSalePrice = price === null ? null : price / scale
    return [{ skuId, unitId, lastSalePrice, taxRate: taxRate / scale, updateTime: busiDate, isBeyond }]
  })
}
