import type { Cost } from '../../rules/lineCost.ts'
import type { Call } from '../action.ts'
import { scale, toCents } from '../body.ts'
import { comboPrices } from '../combos/onOffer.ts'
import type { Database, Row } from '../database.ts'
import { hiding } from '../hidden.ts'
import { isWalkIn } from '../partners/walkIn.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { beginnings } from './beginnings.ts'
import type { Doc, DocLine, DocumentKind, Line } from './kind.ts'
import { documentInReach } from './reach.ts'
import { isShopOrder } from './sources.ts'

/**
 * Whoever may not change unit prices takes those that are set: what lines begin with for this partner, and what was
 * agreed on in the document that he copies, turns or changes, as long as it is for the same one. Gifts are for others
 * to give: of those in that document he gives no more than stand there.
 */
export function refuseOwnPrices(
  call: Call,
  kind: DocumentKind,
  doc: Doc,
  lines: Line[],
  source: Doc | null,
): void {
  const { db, user, body } = call
  if (!user.keepsPrices || !kind.lines?.price) return
  const now = lines.map(({ record }) => record)
  const priced = now.filter(record => !kind.lines!.unpriced?.(record))
  const copiedId = body.text('copiedId')
  const former = copiedId ? documentInReach(call, kind.type, copiedId) : source
  const agreed = isForSame(call, kind, former, doc) ? agreedPrices(db, former!.docId) : []
  const agreedLines = agreed.length ? db.all(sql`SELECT * FROM DocLine WHERE docId = ${former!.docId}`) : null
  const inCombos = kind.hasCombos && comboPrices(call, now)

  const isAgreed = (record: DocLine) =>
    (inCombos && inCombos(record).includes(record.price)) ||
    agreed.some(line =>
      (['skuId', 'unitId', 'ratio', 'price', 'giftFlag'] as const).every(name => line[name] === record[name]),
    )
  // What is sent doesn't tell which choices he had, but they hold for all of it.
  const own = beginnings(call, kind, doc, priced).map(costOf =>
    priced.find(record => {
      const { price, count, amt, giftFlag } = record
      if (amt !== toCents((price * count) / scale)) return true
      return !isAgreed(record) && (giftFlag || !isSameCost(costOf(record), record))
    }),
  )
  refuseIf(own.every(Boolean), `${own[0]?.productName}：无修改价格权限！`)
  if (agreedLines) for (const record of priced) if (record.giftFlag) refuseMoreGifts(record, now, agreedLines)
}

/**
 * What was agreed with one partner is nothing to the next. The walk-in customer is another one each time, unless his
 * own bill is put right; and an online order is for whomever its shopper buys.
 */
function isForSame({ db, body }: Call, kind: DocumentKind, former: Doc | null, { partnerId }: Doc): boolean {
  if (!former || isShopOrder(kind, former)) return !!former
  const isNext = body.text('copiedId') && !former.isWriteBack && isWalkIn(db, partnerId)
  return former.partnerId === partnerId && !isNext
}

/** No more is given than in the `former` document, and for fewer goods less. What is turned has its limit in the order. */
function refuseMoreGifts({ skuId, productName, sourceLineId }: DocLine, now: Row[], former: Row[]): void {
  refuseIf(given(now, skuId) > given(former, skuId), `${productName}：无修改价格权限！`)
  refuseIf(!sourceLineId && !isEarned(now, former, skuId), `${productName}：商品减少后，赠品也要相应减少`)
}

/** How many pieces of a SKU are given away. */
const given = (lines: Row[], skuId: string) =>
  lines.reduce(
    (sum, { giftFlag, count, ratio, ...line }) =>
      giftFlag && line.skuId === skuId ? sum + count * ratio : sum,
    0,
  )

/**
 * Gifts stay beside the goods that earned them, those of their combo or else the same ones: for half of these, half of
 * them.
 */
function isEarned(now: Row[], former: Row[], skuId: string): boolean {
  const gift = former.find(line => line.giftFlag && line.skuId === skuId)!
  const earners = former
    .filter(line => !line.giftFlag)
    .filter(line => (gift.comboId ? line.comboId === gift.comboId : line.skuId === skuId))
    .map(line => line.skuId)
  const goods = (lines: Row[]) =>
    lines
      .filter(line => !line.giftFlag && earners.includes(line.skuId))
      .reduce((sum, { count, ratio }) => sum + count * ratio, 0)
  return given(now, skuId) * goods(former) <= given(former, skuId) * goods(now)
}

/** Goods whose unit holds another number by now are copied by the piece, at their part of the price. */
const agreedPrices = (db: Database, docId: string) =>
  db.all(
    sql`WITH line AS (SELECT * FROM DocLine WHERE docId = ${docId})
  SELECT skuId, unitId, ratio, price, giftFlag FROM line
  UNION ALL SELECT skuId, main.unitId, main.ratio, CAST(round(price * 1e4 / line.ratio) AS INTEGER), giftFlag
  FROM line JOIN ProductUnit today USING (productId, unitId) JOIN ProductUnit main USING (productId)
  WHERE today.ratio != line.ratio AND main.isMain = 1`,
  )

/**
 * A document as its reader may see it: what the shop pays for goods, sums included, is for those who may see purchase
 * prices.
 */
export function withSeenAmounts<Reply>({ user }: Call, kind: DocumentKind, reply: Reply): Reply {
  if (!kind.isBought || user.seesBuyPrices) return reply
  const { discountRate: _, ...amounts } = kind.amounts
  const ofLines = [
    kind.lines?.price,
    kind.lines?.amt,
    'amt',
    'discountAmt',
    'taxAmt',
    'realAmt',
    'hxAmount',
    'openAmt',
    'changeAmt',
  ]
  return hiding(
    new Set([...Object.values(amounts), ...ofLines.filter(name => !!name)] as string[]),
    reply,
  ) as Reply
}

const isSameCost = (cost: Cost, { price, taxRate }: DocLine) =>
  Math.round(Number(cost.price) * scale) === price && Math.round(Number(cost.taxRate) * scale) === taxRate
