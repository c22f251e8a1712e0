import { concerned, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { seesCustom } from '../partners/custom.ts'
import { isWalkIn } from '../partners/walkIn.ts'
import { entriesOf } from '../people/menus.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'
import { settledOf } from './returns.ts'
import { isSoldHere } from './sources.ts'

const { sale, purchase } = types

const perUnit = (amount: string) => raw`CAST(round(1.0 * ${amount} * today.ratio / DocLine.ratio) AS INTEGER)`

/**
 * What a customer paid last for one unit of each SKU, at wholesale or retail as it is sold now; gifts, combos and void
 * sales don't count, and neither do those from the online shop, which has prices of its own. A box that holds twice as
 * much by now costs twice as much. The walk-in customer is many people, so he has no last prices. Beside each stands what
 * the line's own discount had taken off.
 */
export function lastPrices(
  { db, user }: Call,
  customId: string | null,
  saleType: string | null,
  goods: [skuId: string, unitId: string][],
): Row[] {
  if (isWalkIn(db, customId)) return []
  return db.all(
    sql`SELECT skuId, unitId, busiDate, ${perUnit('price')} AS price,
        ${perUnit('coalesce(DocLine.discountAmt, 0)')} AS discountAmt
      FROM json_each(${JSON.stringify(goods)}) JOIN DocLine ON lineId = (
        SELECT lineId FROM DocLine JOIN Doc USING (docId)
        WHERE skuId = value ->> 0 AND unitId = value ->> 1 AND giftFlag = 0 AND comboId IS NULL
          AND ${isSoldHere} AND companyId = ${user.companyId} AND partnerId = ${customId}
          AND (${saleType} IS NULL OR subType = ${saleType})
        ORDER BY busiDate DESC, lineId DESC LIMIT 1) JOIN Doc USING (docId)
        JOIN ProductUnit today USING (productId, unitId)`,
  )
}

export const lastPriceActions: Actions = {
  'CustomSkuprice/List': concerned(entriesOf('销售'), call => {
    const { body } = call
    const customId = body.text('customId')
    if (!seesCustom(call, customId)) return []
    if (body.flag('comesBack')) return settledOf(call, sale, customId)
    const goods = body.rows('skuIdUnitIdConditionList')
    return lastPrices(
      call,
      customId,
      body.text('saleType') || null,
      goods.map(row => [row.text('skuId'), row.text('unitId')]),
    ).map(({ skuId, unitId, price, discountAmt, busiDate }) => ({
      skuId,
      unitId,
      lastSalePrice: price / 1e4,
      discountAmt: discountAmt / 1e4,
      updateTime: busiDate,
    }))
  }),

  /** At which price and tax goods were bought that go back to their supplier. */
  'SupplierSkuprice/List': concerned(entriesOf('进货'), call =>
    settledOf(call, purchase, call.body.text('supplierId')),
  ),
}
