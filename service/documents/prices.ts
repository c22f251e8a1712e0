import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import { comboPrices } from '../combos/onOffer.ts'
import type { Row } from '../database.ts'
import { hiding } from '../hidden.ts'
import { nameOf } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { lastPrices } from './lastPrices.ts'
import type { Doc, DocLine, DocumentKind } from './kind.ts'
import type { Line } from './lines.ts'
import { documentInReach } from './reach.ts'
import { settledBack } from './returns.ts'
import { isShopOrder } from './sources.ts'

/**
 * Whoever may not change unit prices takes those that are set: the goods' own, what the customer paid last or has a
 * right to as a member, and those of the document that he copies, turns or changes, as long as it is for the same
 * partner. Gifts are for others to give: of those in that document he gives no more than stand there.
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
  const priced = lines.filter(({ record }) => !kind.lines!.unpriced?.(record))
  const goods = priced.map(({ record }): [string, string] => [record.skuId, record.unitId!])
  const copiedId = body.text('copiedId')
  const former = copiedId ? documentInReach(call, kind.type, copiedId) : source
  const agreedIn = isForSame(kind, former, doc) ? former!.docId : null
  const settled = settledBack(call, kind, doc, priced)
  const agreed = [
    ...lastPrices(call, doc.partnerId, doc.subType, goods),
    // Goods that come back and are given out again cost the same on both sides.
    ...settled,
    ...(agreedIn ? db.all(agreedPrices, agreedIn) : []),
  ]
  const grade = db.one(
    'SELECT precent, pfPrecent FROM Custom JOIN CustomGrade USING (gradeId) WHERE customId = ? AND CustomGrade.status = 0',
    doc.partnerId,
  )

  const agreedLines = agreedIn ? db.all('SELECT * FROM DocLine WHERE docId = ?', agreedIn) : null
  const now = lines.map(({ record }) => record)
  const inCombos = kind.hasCombos && comboPrices(call, now)

  for (const { record } of priced) {
    const { skuId, unitId, ratio, price, count, amt, giftFlag, productName, taxRate } = record
    const back = settled.find(line => line.record === record)
    refuseIf(back && back.taxRate !== taxRate, `${productName}：退货税率应与${nameOf(kind.returns!)}时一致`)
    const { salePrice, pfPrice, lowerPrice, buyPrice } = listPrices(call, record)
    const known = agreed
      .filter(line => line.skuId === skuId && line.giftFlag === giftFlag)
      .filter(line => line.unitId === unitId && line.ratio === ratio)
      .map(line => line.price)
    const set = [salePrice, pfPrice, lowerPrice, buyPrice].filter(Boolean)
    // Goods are had for nothing only as long as nobody has set what they are sold for, or bought for.
    const isOpen = !(kind.isBought ? buyPrice : salePrice || pfPrice)
    if (!giftFlag) known.push(...set, ...(isOpen ? [0] : []))
    if (inCombos) known.push(...inCombos(record))
    if (grade && !giftFlag)
      known.push(...[share(salePrice, grade.precent), share(pfPrice, grade.pfPrecent)].filter(Boolean))
    const isKnown = back && back.price !== null ? price === back.price : known.includes(price)
    refuseIf(!isKnown || amt !== cents((price * count) / scale), `${productName}：无修改价格权限！`)
    if (giftFlag && agreedLines) refuseMoreGifts(record, now, agreedLines)
  }
}

/** What was agreed with one partner is nothing to the next. An online order is for whomever its shopper buys. */
const isForSame = (kind: DocumentKind, former: Doc | null, { partnerId }: Doc) =>
  !!former && (former.partnerId === partnerId || isShopOrder(kind, former))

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

/** Gifts stay beside the goods that earned them, those of their combo or else the same ones: for half of these, half of them. */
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
const agreedPrices = `
  WITH line AS (SELECT * FROM DocLine WHERE docId = ?)
  SELECT skuId, unitId, ratio, price, giftFlag FROM line
  UNION ALL SELECT skuId, main.unitId, main.ratio, CAST(round(price * 1e4 / line.ratio) AS INTEGER), giftFlag
  FROM line JOIN ProductUnit today USING (productId, unitId) JOIN ProductUnit main USING (productId)
  WHERE today.ratio != line.ratio AND main.isMain = 1`

/** A document as its reader may see it: what the shop pays for goods, sums included, is for those who may see purchase prices. */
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
  ]
  return hiding(
    new Set([...Object.values(amounts), ...ofLines.filter(name => !!name)] as string[]),
    reply,
  ) as Reply
}

/** Goods with specifications have prices for each SKU; all others have them for each unit. */
const listPrices = ({ db }: Call, { productId, skuId, unitId }: Row): Row =>
  db.value('SELECT skuOpen FROM Product WHERE productId = ?', productId)
    ? db.one('SELECT * FROM ProductSku WHERE skuId = ?', skuId)!
    : db.one('SELECT * FROM ProductUnit WHERE productId = ? AND unitId = ?', productId, unitId)!

/** Prices and amounts that are computed are rounded to the cent. */
const cents = (amount: number) => Math.round(amount / 100) * 100
const share = (price: number, percent: number) => cents((price * percent) / 100 / scale)
