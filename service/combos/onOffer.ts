import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { Where } from '../query.ts'
import type { User } from '../people/session.ts'
import { sql } from '../sql.ts'
import { today } from '../time.ts'

/** Combos that can be sold today, in the user's store. One whose goods or gifts are gone could not be taken whole. */
export const onOffer = (user: User) =>
  new Where(sql`c.companyId = ${user.companyId} AND giftStatus = 1 AND isWriteBack = 0 AND channelType != 1`)
    .andIf(sql`c.branchId = ${user.isMultiStore ? user.branchId : ''}`)
    .and(sql`ifnull(beginDate <= ${today()}, 1) AND ifnull(endDate >= ${today()}, 1)`)
    .and(
      sql`NOT EXISTS (SELECT 1 FROM ComboGoods g JOIN ProductSku USING (skuId) JOIN Product p USING (productId)
        LEFT JOIN ProductUnit u ON u.productId = p.productId AND u.unitId = g.unitId
        WHERE g.comboId = c.comboId AND (isDel = 1 OR status = 1 OR u.unitId IS NULL))`,
    )

/** Goods that a document has to take, or gifts that it may, each in one unit. */
const isOf = (part: Row) => (line: Row) => line.productId === part.productId && line.unitId === part.unitId

const total = (lines: Row[], figure: 'count' | 'amt') => lines.reduce((sum, line) => sum + line[figure], 0)

/**
 * What goods cost in the combos that a document takes whole, with enough of each of their goods. Its gifts cost nothing,
 * as many as those goods earn.
 */
export function comboPrices({ db, user }: Call, lines: Row[]): (line: Row) => number[] {
  const where = onOffer(user)
  const combos = db.all(sql`SELECT comboId, giftType, giftRule FROM Combo c WHERE ${where}`)
  const taken = combos.flatMap(({ comboId, giftType, giftRule }) => {
    const parts = db.all(
      sql`SELECT giftId, productId, unitId, count, price FROM ComboGoods JOIN ProductSku USING (skuId)
        WHERE comboId = ${comboId}`,
    )
    const goods = parts.filter(({ giftId }) => !giftId)
    const linesOf = (part: Row) =>
      lines.filter(line => isOf(part)(line) && !line.giftFlag && line.price === part.price)
    if (goods.some(part => total(linesOf(part), 'count') < part.count)) return []
    const tiers = db.all(sql`SELECT * FROM ComboTier WHERE comboId = ${comboId} ORDER BY sort`).map(tier => {
      const all = goods.flatMap(linesOf)
      // An amount earns its gifts once, a count each time.
      const times =
        giftType === 2
          ? Number(total(all, 'amt') >= tier.giftAmount)
          : Math.floor(total(all, 'count') / tier.giftCount)
      return parts
        .filter(({ giftId }) => giftId === tier.giftId)
        .map(gift => ({ ...gift, price: 0, giftFlag: 1, count: gift.count * times }))
    })
    const best = tiers.toSorted((a, b) => total(b, 'count') - total(a, 'count')).slice(0, 1)
    return [...goods, ...(giftRule === 1 ? best : tiers).flat()]
  })
  return line => {
    const offers = taken.filter(part => isOf(part)(line) && !part.giftFlag === !line.giftFlag)
    const given = lines.filter(other => isOf(line)(other) && other.giftFlag)
    return line.giftFlag && total(given, 'count') > total(offers, 'count')
      ? []
      : offers.map(({ price }) => price)
  }
}
