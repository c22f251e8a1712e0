import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import type { Row } from '../database.ts'
import { refuseIf } from '../refusal.ts'
import { lastPrices } from './lastPrices.ts'
import type { Line } from './lines.ts'
import { documentInReach } from './reach.ts'

/**
 * Whoever may not change unit prices takes those that are set: the goods' own, what the customer paid last or has a
 * right to as a member, and those of the document that he copies. Gifts cost nothing.
 */
export function refuseOwnPrices(call: Call, { type, partnerId }: Row, lines: Line[]): void {
  const { db, user, body } = call
  if (!user.keepsPrices) return
  const goods = lines.map(({ record }): [string, string] => [record.skuId, record.unitId])
  const last = lastPrices(call, partnerId, goods)
  const copiedId = body.text('copiedId')
  const copied = copiedId
    ? db.all(
        'SELECT skuId, unitId, price FROM DocLine WHERE docId = ?',
        documentInReach(call, type, copiedId).docId,
      )
    : []
  const grade = db.one(
    'SELECT precent, pfPrecent FROM Custom JOIN CustomGrade USING (gradeId) WHERE customId = ? AND CustomGrade.status = 0',
    partnerId,
  )

  for (const { record } of lines) {
    const { skuId, unitId, price, count, amt, giftFlag, productName } = record
    const { salePrice, pfPrice, lowerPrice, buyPrice } = listPrices(call, record)
    const agreed = [...last, ...copied].filter(line => line.skuId === skuId && line.unitId === unitId)
    const known = [salePrice, pfPrice, lowerPrice, buyPrice, ...agreed.map(line => line.price)]
    if (grade) known.push(share(salePrice, grade.precent), share(pfPrice, grade.pfPrecent))
    if (giftFlag) known.push(0)
    refuseIf(
      !known.includes(price) || amt !== cents((price * count) / scale),
      `${productName}：无修改价格权限！`,
    )
  }
}

/** Goods with specifications have prices for each SKU; all others have them for each unit. */
const listPrices = ({ db }: Call, { productId, skuId, unitId }: Row): Row =>
  db.value('SELECT skuOpen FROM Product WHERE productId = ?', productId)
    ? db.one('SELECT * FROM ProductSku WHERE skuId = ?', skuId)!
    : db.one('SELECT * FROM ProductUnit WHERE productId = ? AND unitId = ?', productId, unitId)!

/** Prices and amounts that are computed are rounded to the cent. */
const cents = (amount: number) => Math.round(amount / 100) * 100
const share = (price: number, percent: number) => cents((price * percent) / 100 / scale)
