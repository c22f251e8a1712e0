import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { Where } from '../query.ts'
import type { User } from '../people/session.ts'
import { today } from '../time.ts'

/** Combos that can be sold today, in the user's store. One whose goods or gifts are gone could not be taken whole. */
export const onOffer = (user: User) =>
  new Where('c.companyId = ? AND giftStatus = 1 AND isWriteBack = 0 AND channelType != 1', user.companyId)
    .andIf(user.isMultiStore ? user.branchId : '', 'c.branchId = ?')
    .and('ifnull(beginDate <= ?, 1) AND ifnull(endDate >= ?, 1)', today(), today())
    .and(`NOT EXISTS (SELECT 1 FROM ComboGoods g JOIN ProductSku USING (skuId) JOIN Product p USING (productId)
      LEFT JOIN ProductUnit u ON u.productId = p.productId AND u.unitId = g.unitId
      WHERE g.comboId = c.comboId AND (isDel = 1 OR status = 1 OR u.unitId IS NULL))`)

/** What goods cost in the combos on offer; as gifts of theirs they cost nothing. */
export function comboPrices({ db, user }: Call, { productId, unitId, giftFlag }: Row): number[] {
  const where = onOffer(user)
    .and('productId = ? AND unitId = ?', productId, unitId)
    .and(giftFlag ? 'giftId IS NOT NULL' : 'giftId IS NULL')
  return db
    .all(
      `SELECT price FROM Combo c JOIN ComboGoods USING (comboId) JOIN ProductSku USING (skuId) WHERE ${where}`,
      ...where.values,
    )
    .map(({ price }) => (giftFlag ? 0 : price))
}
