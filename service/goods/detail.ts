/*
 * Answers one product of the user's company, or refuses if it is missing or deleted. That lookup
 * has to come first: the later queries for units, specifications and pictures go by the product's
 * id and do not check the company again. SKUs are joined with the stock in scope, their counts add
 * up to the product's `realCount`, and `told` adds its fields to each.
 */
import type { Call } from '../action.ts'
import { countedPlaces, toldByCounts } from '../ledger/counted.ts'
import { orRefuse } from '../refusal.ts'
import { sql } from '../sql.ts'
import { openingStockOf } from './openingStock.ts'
import { priceColumns } from './prices.ts'
import { productColumns } from './rows.ts'
import { stockCounts, stockScope } from './stockScope.ts'
import { isUnitUsed, unitsOf } from './productUnits.ts'

/** One product with all that hangs off it, each list in the order in which it was entered. */
export function productDetail(call: Call) {
  const { db, user, body } = call
  const productId = body.text('productId')
  const product = orRefuse(
    db.one(
      sql`SELECT ${productColumns}, classId, className, remark, warningSwitch
        FROM Product p JOIN ClassNode USING (classId)
        WHERE productId = ${productId} AND p.companyId = ${user.companyId} AND isDel = 0`,
    ),
    '商品不存在或已删除',
  )
  const scope = stockScope(call)
  const told = toldByCounts(db, user, body.text('stockQueryWarehouseId'))
  // The scope stands in the join, not in WHERE, so a SKU without stock there still gets its row.
  // Grouping by `sort` makes one row of a SKU's several stock rows, which needs `sort` to differ
  // between the SKUs of a product.
  const skus = db.all(
    sql`SELECT s.skuId, specification, skuCode, upStatus, 0 AS isDel, lowStock / 1e4 AS lowStock,
      highStock / 1e4 AS highStock, ${priceColumns('s')}, ${stockCounts},
        (SELECT annexId FROM Annex WHERE busiId = productId AND detailId = s.skuId AND isMainImg = 1) AS annexId
      FROM ProductSku s LEFT JOIN Stock k ON k.skuId = s.skuId AND ${scope}
      WHERE productId = ${productId} GROUP BY s.sort ORDER BY s.sort`,
  )
  const pictures = db.all(
    sql`SELECT annexId, detailId, relativePath, annexName FROM Annex WHERE busiId = ${productId}
      ORDER BY isMainImg DESC, sort`,
  )
  // Opening stock is added only if the body asks for it and the user may see buying prices, since
  // it tells what the goods cost; otherwise both keys are absent.
  return {
    ...product,
    realCount: skus.reduce((total, sku) => total + sku.realCount, 0),
    sysProductUnitList: unitsOf(db, [productId]).map(unit => ({
      ...unit,
      isUsed: isUnitUsed(db, productId, unit.unitId) ? 1 : 0,
    })),
    sysProductSkuList: skus.map(sku => ({ ...sku, ...told(sku.skuId, productId) })),
    sysProductSpecList: db.all(
      sql`SELECT specId, specName FROM ProductSpec WHERE productId = ${productId} ORDER BY sort`,
    ),
    sysProductSpecValList: db.all(
      sql`SELECT specId, specValId, specValName FROM ProductSpecVal v JOIN ProductSpec s USING (specId)
        WHERE productId = ${productId} ORDER BY v.sort`,
    ),
    sysProductSkuSpecValList: db.all(
      sql`SELECT skuId, specId, specValId FROM ProductSkuSpecVal JOIN ProductSku USING (skuId)
        WHERE productId = ${productId} ORDER BY sort`,
    ),
    sysAnnexList: pictures.length ? pictures : null,
    ...(body.flag('initStock') &&
      user.seesPrice('buyPrice') && {
        sysInitStockList: openingStockOf(call, productId),
        countedList: countedPlaces(db, productId),
      }),
  }
}
