import { concerned, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { seesCustom } from '../partners/custom.ts'
import { entriesOf } from '../people/menus.ts'
import { types } from '../recordTypes.ts'

const { sale } = types

/**
 * What a customer paid last for one unit of each SKU, at wholesale or retail as it is sold now; gifts and void sales
 * don't count. A box that holds twice as much by now costs twice as much. The walk-in customer is many people, so he has
 * no last prices. For goods that come back, the discount on the whole bill is taken off: he never paid that part. And of
 * a box that he bought, single cans may come back.
 */
export const lastPrices = (
  { db, user }: Call,
  customId: string | null,
  saleType: string | null,
  goods: [skuId: string, unitId: string][],
  comesBack = false,
): Row[] =>
  db.all(
    `SELECT skuId, today.unitId, today.ratio, taxRate, CAST(round(1.0 * price * today.ratio / DocLine.ratio
         * iif(?5 AND realAmt, 1 - 1.0 * discountShare / realAmt, 1)) AS INTEGER) AS price, giftFlag, busiDate
     FROM json_each(?1) JOIN DocLine ON lineId = (
       SELECT lineId FROM DocLine JOIN Doc USING (docId)
       WHERE skuId = value ->> 0 AND (?5 OR unitId = value ->> 1) AND giftFlag = 0
         AND type = ${sale} AND companyId = ?2 AND partnerId = ?3 AND isWriteBack = 0 AND (?4 IS NULL OR subType = ?4)
       ORDER BY unitId = value ->> 1 DESC, busiDate DESC, lineId DESC LIMIT 1) JOIN Doc USING (docId)
       JOIN ProductUnit today ON today.productId = DocLine.productId AND today.unitId = value ->> 1
     WHERE NOT EXISTS (SELECT 1 FROM Custom WHERE customId = ?3 AND isDefault = 1)`,
    JSON.stringify(goods),
    user.companyId,
    customId,
    saleType,
    Number(comesBack),
  )

export const lastPriceActions: Actions = {
  'CustomSkuprice/List': concerned(entriesOf('销售'), call => {
    const { body } = call
    if (!seesCustom(call, body.text('customId'))) return []
    const goods = body.rows('skuIdUnitIdConditionList')
    const comesBack = !!body.flag('comesBack')
    return lastPrices(
      call,
      body.text('customId'),
      body.text('saleType') || null,
      goods.map(row => [row.text('skuId'), row.text('unitId')]),
      comesBack,
    ).map(({ skuId, unitId, price, taxRate, busiDate }) => ({
      skuId,
      unitId,
      lastSalePrice: price / 1e4,
      updateTime: busiDate,
      ...(comesBack && { taxRate: taxRate / 1e4 }),
    }))
  }),
}
