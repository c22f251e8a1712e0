import { allowed, type Actions } from '../action.ts'
import { heldStock, seesStock, stockScope } from '../goods/stockScope.ts'
import { pageOf } from '../query.ts'
import { raw, sql } from '../sql.ts'
import { chosenSkus } from './stock.ts'

/**
 * Goods on sale of which there is less, or more, than the limit the shop set. A limit of 0 stands for none, unless the
 * page asks for these too.
 */
const beyond = (limit: 'lowStock' | 'highStock', sign: '<' | '>') =>
  allowed('stockWarning.see', call => {
    const { db, body } = call
    const border = raw`s.${limit}`
    if (!seesStock(call, 'warehouseId')) return { list: [], total: 0 }
    const scope = stockScope(call, 'warehouseId')
    const available = heldStock('realCount - woutCount', scope)
    const where = chosenSkus(call)
      .and(sql`p.warningSwitch = 1 AND s.upStatus = 1`)
      .and(sql`${available} ${raw(sign)} ${border}`)
    if (body.text('isHaveEqualValue') !== '0') where.and(sql`${border} != 0`)
    return pageOf(db, body, {
      select: sql`productName, productCode, specification, unitName, ${available} / 1e4 AS avalidCount,
        ${heldStock('realCount', scope)} / 1e4 AS realCount, ${border} / 1e4 AS ${raw(limit)}`,
      from: sql`Product p JOIN ProductSku s USING (productId)
        JOIN ProductUnit u ON u.productId = p.productId AND isMain = 1 JOIN Unit USING (unitId)`,
      where,
      order: sql`p.sort DESC, s.sort`,
    })
  })

export const stockWarning: Actions = {
  'StockWarning/LowPageQuery': beyond('lowStock', '<'),
  'StockWarning/HigherPageQuery': beyond('highStock', '>'),
}
