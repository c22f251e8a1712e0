import { signedIn, type Actions } from '../action.ts'
import { matchingGoods, ofSkus } from '../goods/filter.ts'
import { skuRows } from '../goods/rows.ts'
import { stockCounts, stockScope } from '../goods/stockScope.ts'
import { pageOf, Where } from '../query.ts'
import { raw, sql } from '../sql.ts'
import { movedCounts, stockMoves } from './movements.ts'

const batch = raw`e.expiryId, expiryNo, productDate, overdueDate, e.validDayNum`

/** Batches of goods that keep a shelf life, and the stock that lies in them. */
export const batches: Actions = {
  /** The batches of one SKU to choose from: those with stock first, of these the one that expires first. */
  'ExpiryNo/ExpiryList': signedIn(call => {
    const scope = stockScope(call)
    return call.db.all(
      sql`SELECT ${batch}, ${stockCounts} FROM ExpiryNo e JOIN Stock k USING (skuId, expiryId)
        WHERE e.companyId = ${call.user.companyId} AND skuId = ${call.body.text('skuId')} AND ${scope}
        GROUP BY e.expiryId ORDER BY avalidCount > 0 DESC, overdueDate, expiryNo`,
    )
  }),

  'ExpiryFlow/PageQueryForStock': signedIn(call => {
    const { db, body } = call
    const scope = stockScope(call, 'warehouseId')
    const where = matchingGoods(call, [...ofSkus, 'expiryNo'])
      .and(sql`p.isExpiry = 1 AND (p.isDel = 0 OR realCount != 0)`)
      .andIf(sql`s.upStatus = ${body.text('upStatus')}`)
    const { list, total } = pageOf(db, body, {
      select: sql`s.skuId, ${batch}, ${stockCounts}`,
      from: sql`Product p JOIN ProductSku s USING (productId) JOIN Stock k USING (skuId)
        LEFT JOIN ExpiryNo e USING (expiryId)`,
      where: where.and(scope),
      group: sql`s.skuId, k.expiryId${raw(body.flag('queryZero') ? ' HAVING total(realCount) != 0' : '')}`,
      order: sql`overdueDate IS NULL, overdueDate, p.sort DESC, s.sort, e.expiryId`,
    })
    const goods = skuRows(
      call,
      list.map(row => row.skuId),
    )
    return {
      list: list.map((row, i) => ({ ...goods[i], ...row, mainPictureURL: goods[i]!.relativePath })),
      total,
    }
  }),

  'ExpiryFlow/ExpiryFlow': signedIn(call => {
    const { body, user } = call
    const expiryId = body.text('expiryId')
    // Movements are found by their goods: a batch is asked for with them, or all that ever moved would be read.
    const where = new Where(sql`m.companyId = ${user.companyId} AND m.isWriteBack = 0`)
      .and(sql`m.skuId = (SELECT skuId FROM ExpiryNo WHERE expiryId = ${expiryId})`)
      .and(sql`m.expiryId = ${expiryId}`)
    return stockMoves(call, where, movedCounts)
  }),
}
