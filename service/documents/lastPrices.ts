import { signedIn, type Actions } from '../action.ts'
import { sale } from './kind.ts'

export const lastPrices: Actions = {
  /** What a customer paid last for one unit of each SKU; gifts and void sales don't count. */
  'CustomSkuprice/List': signedIn(({ db, user, body }) => {
    const goods = body.rows('skuIdUnitIdConditionList', 1000)
    const wanted = goods.map(row => [row.text('skuId'), row.text('unitId')])
    return db.all(
      `SELECT skuId, unitId, price / 1e4 AS lastSalePrice, busiDate AS updateTime
       FROM json_each(?) JOIN DocLine ON lineId = (
         SELECT lineId FROM DocLine JOIN Doc USING (docId)
         WHERE skuId = value ->> 0 AND unitId = value ->> 1 AND giftFlag = 0
           AND type = ? AND companyId = ? AND partnerId = ? AND isWriteBack = 0
         ORDER BY busiDate DESC, lineId DESC LIMIT 1) JOIN Doc USING (docId)`,
      JSON.stringify(wanted),
      sale.type,
      user.companyId,
      body.text('customId'),
    )
  }),
}
