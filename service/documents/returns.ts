import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import type { Row } from '../database.ts'
import { pieces } from '../ledger/pieces.ts'
import { isWalkIn } from '../partners/walkIn.ts'
import { types } from '../recordTypes.ts'
import type { Doc, DocumentKind } from './kind.ts'
import type { Line } from './lines.ts'

/** So much of one SKU, in one of its units, goes back to where it came from. */
interface Back {
  skuId: string
  unitId: string | null
  /** 1/10000 of the unit. */
  count: number
}

/** What was settled for it when it came. */
interface Settled {
  /** What a customer gets back for one unit; null where that is not known: then it costs what it does today. */
  price: number | null
  taxRate: number
  busiDate: string
}

/** Of an exchange, the goods that the customer got are sold, and the others have come back. */
const came = `(type = ?3 OR type = ${types.exchange} AND side = 1)`

/**
 * The last time that the partner got the goods, or brought them. A gift is asked for a price only where he never paid for
 * any; and of a box that he bought, single cans may come back.
 */
const lastTime = `
  SELECT taxRate, busiDate, today.ratio,
    round(1.0 * price * today.ratio / DocLine.ratio * iif(realAmt, 1 - 1.0 * discountShare / realAmt, 1)) AS price
  FROM DocLine JOIN Doc USING (docId) JOIN ProductUnit today ON today.productId = DocLine.productId AND today.unitId = ?5
  WHERE skuId = ?4 AND Doc.companyId = ?1 AND partnerId = ?2 AND ${came} AND isWriteBack = 0
  ORDER BY giftFlag, DocLine.unitId = ?5 DESC, busiDate DESC, lineId DESC LIMIT 1`

/** All pieces of a SKU that a customer got, gifts included, without those that came back, and what he paid for them. */
const kept = `
  SELECT coalesce(sum(way * count * ratio / ${scale}), 0) AS pieces, coalesce(sum(way * (realAmt - discountShare)), 0) AS paid
  FROM (SELECT iif(${came}, 1, -1) AS way, DocLine.* FROM DocLine JOIN Doc USING (docId)
    WHERE skuId = ?4 AND Doc.companyId = ?1 AND partnerId = ?2 AND type IN (?3, ${types.saleReturn}, ${types.exchange}) AND isWriteBack = 0)`

/**
 * What goods that go back were settled at, for each of them; null for those that never came from there. They have the tax
 * of that day. A customer gets back what he paid last, the discount on the whole bill taken off, as he never paid that
 * part; but for all of them no more than he paid: of 5 bought and 1 given, 6 come back for the price of 5. The walk-in
 * customer is many people, so nobody knows what this one paid.
 */
function settledFor(
  { db, user }: Call,
  from: number,
  partnerId: string | null,
  goods: Back[],
): (Settled | null)[] {
  const isKnown = from === types.sale && !isWalkIn(db, partnerId)
  const has = new Map<string, Had>()
  return goods.map(({ skuId, unitId, count }) => {
    const last = db.one(lastTime, user.companyId, partnerId, from, skuId, unitId)
    if (!last) return null
    const { taxRate, busiDate } = last
    if (!isKnown) return { price: null, taxRate, busiDate }
    if (!has.has(skuId)) has.set(skuId, db.one<Had>(kept, user.companyId, partnerId, from, skuId)!)
    return { price: refundFor(count, last, has.get(skuId)!), taxRate, busiDate }
  })
}

/** What a customer has of a SKU, and what he paid for it. */
interface Had {
  pieces: number
  paid: number
}

/**
 * What each unit costs that comes back, and takes it off what he has. Pieces that the books don't know may be from before
 * the first bill, or from one without his name: they cost as much as the others.
 */
function refundFor(count: number, { price, taxRate, ratio }: Row, had: Had): number {
  const worth = (some: number) => ((some * price) / ratio) * (1 + taxRate / scale / 100)
  const back = pieces(count, ratio)
  const known = Math.min(back, Math.max(had.pieces, 0))
  const asked = worth(back)
  const most = Math.max(had.paid, 0) + worth(back - known)
  had.pieces -= known
  had.paid -= Math.min(asked, had.paid)
  // Every sale was rounded to the cent.
  return asked <= most + 100 ? price : Math.round((price * most) / asked)
}

/** What was settled for the lines of a document by which goods go back; of an exchange, for those that come back. */
export function settledBack(call: Call, kind: DocumentKind, { partnerId }: Doc, lines: Line[]) {
  if (!kind.returns) return []
  const back = lines.map(({ record }) => record).filter(({ side }) => !side)
  return settledFor(call, kind.returns, partnerId, back).flatMap((settled, i) => {
    const record = back[i]!
    const { skuId, unitId, ratio, giftFlag } = record
    return settled ? [{ record, skuId, unitId, ratio, giftFlag, ...settled }] : []
  })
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
    const { price, taxRate, busiDate } = settled
    const { skuId, unitId } = goods[i]!
    const lastSalePrice = price === null ? null : price / scale
    return [{ skuId, unitId, lastSalePrice, taxRate: taxRate / scale, updateTime: busiDate }]
  })
}
