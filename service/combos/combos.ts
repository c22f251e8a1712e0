/*
 * Answers the requests about combos, which are goods sold together with gifts. The list and the
 * detail are limited by `seen`, while the choice for a sale goes by onOffer. ComboDetail finds the
 * combo first and only then reads its goods and gift tiers, so these are not read for a combo
 * outside the user's view. Saving is left to saveCombo.
 */
import { allowed, signedIn, writing, type Actions } from '../action.ts'
import { pageOf, Where } from '../query.ts'
import { orRefuse } from '../refusal.ts'
import { onlyStoreOf } from '../scope.ts'
import type { User } from '../people/session.ts'
import { raw, sql } from '../sql.ts'
import { onOffer } from './onOffer.ts'
import { saveCombo } from './save.ts'

/**
 * Every query that uses this must call the table Combo c. The names without a prefix have to stay
 * unambiguous in ComboDetail, which joins User and Branch.
 */
const columns = raw`c.comboId, c.code, c.name, c.imageUrl, giftStatus, giftType, giftRule, channelType, beginDate,
  endDate, c.remark, isWriteBack`

/** In several stores each has combos of its own, and the main account sees them all. */
const seen = (user: User) =>
  new Where(sql`c.companyId = ${user.companyId}`).andIf(sql`c.branchId = ${onlyStoreOf(user)}`)

export const combos: Actions = {
  'ProductCombo/ComboPageQuery': allowed('combo.see', ({ db, user, body }) =>
    pageOf(db, body, {
      select: columns,
      from: sql`Combo c`,
      where: seen(user)
        .andIf(sql`giftStatus = ${body.number('giftStatus')}`)
        .search(body.text('name'), 'c.name'),
      order: sql`c.sort DESC`,
    }),
  ),

  /** What can be chosen today for a sale that is written in the app. */
  'ProductCombo/ComboPageQueryByProduct': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: columns,
      from: sql`Combo c`,
      where: onOffer(user).and(
        sql`c.comboId IN (SELECT comboId FROM ComboGoods JOIN ProductSku USING (skuId)
          WHERE giftId IS NULL AND productId = ${body.text('productId')})`,
      ),
      order: sql`c.sort DESC`,
    }),
  ),

  'ProductCombo/ComboDetail': signedIn(({ db, user, body }) => {
    // A combo outside the user's view gives no row and is treated like one that does not exist.
    const where = seen(user).and(sql`c.comboId = ${body.text('comboId')}`)
    const combo = orRefuse(
      db.one(
        sql`SELECT ${columns}, userName AS busiUserName, branchName
          FROM Combo c JOIN User ON User.userId = busiUserId JOIN Branch b ON b.branchId = c.branchId
          WHERE ${where}`,
      ),
    )
    // Goods and gifts come from one table in one query; a row without a giftId is goods of the
    // combo itself. Counts and prices are stored in ten-thousandths: 60000 is 6.
    const rows = db.all(
      sql`SELECT g.giftId, p.productId, g.skuId, productName, g.unitId AS productUnitId, unitName, g.remark,
          g.count / 1e4 AS count, g.price / 1e4 AS comboPrice
        FROM ComboGoods g JOIN ProductSku s USING (skuId) JOIN Product p USING (productId) JOIN Unit USING (unitId)
        WHERE comboId = ${combo.comboId} ORDER BY g.sort`,
    )
    // giftId stays in the gift rows, where it ties each to its tier in giftList.
    return {
      ...combo,
      productList: rows
        .filter(({ giftId }) => !giftId)
        .map(({ count, ...row }) => ({ ...row, comboCount: count })),
      giftList: db.all(
        sql`SELECT giftId, name, giftCount / 1e4 AS giftCount, giftAmount / 1e4 AS giftAmount
          FROM ComboTier WHERE comboId = ${combo.comboId} ORDER BY sort`,
      ),
      giftProductList: rows
        .filter(({ giftId }) => giftId)
        .map(({ count, ...row }) => ({ ...row, giftCount: count })),
    }
  }),

  'ProductCombo/ComboSave': writing.mainOnly(saveCombo),
}
