import { signedIn, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { sale } from './kind.ts'

/** What a customer paid last for one unit of each SKU; gifts and void sales don't count. */
export const lastPrices = (
  { db, user }: Call,
  customId: string | null,
  goods: [skuId: string, unitId: string][],
): Row[] =>
  db.all(
    `SELECT skuId, unitId, price, busiDate
     FROM json_each(?) JOIN DocLine ON lineId = (
       SELECT lineId FROM DocLine JOIN Doc USING (docId)
       WHERE skuId = value ->> 0 AND unitId = value ->> 1 AND giftFlag = 0
         AND type = ? AND companyId = ? AND partnerId = ? AND isWriteBack = 0
       ORDER BY busiDate DESC, lineId DESC LIMIT 1) JOIN Doc USING (docId)`,
    JSON.stringify(goods),
    sale.type,
    user.companyId,
    customId,
  )

export const lastPriceActions: Actions = {
  'CustomSkuprice/List': signedIn(call => {
    const goods = call.body.rows('skuIdUnitIdConditionList', 1000)
    return lastPrices(
      call,
      call.body.text('customId'),
      goods.map(row => [row.text('skuId'), row.text('unitId')]),
    ).map(({ skuId, unitId, price, busiDate }) => ({
      skuId,
      unitId,
      lastSalePrice: price / 1e4,
      updateTime: busiDate,
    }))
  }),
}
