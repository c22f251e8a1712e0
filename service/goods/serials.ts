import { scale } from '../body.ts'
import type { Database } from '../database.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'

/**
 * Goods can be told apart by serial numbers only when each piece that lies there, or is on its way, has one: with no
 * stock at all, or where serial numbers were turned off by mistake and nothing moved since.
 */
export function checkPieces(db: Database, productId: string): void {
  const unnumbered = db.one(
    sql`SELECT 1 FROM ProductSku sku JOIN Stock USING (skuId) WHERE productId = ${productId}
      GROUP BY sku.skuId, warehouseId
      HAVING total(realCount) != ${raw(scale)} * (SELECT count(*) FROM SerialNo n
          WHERE n.skuId = sku.skuId AND n.warehouseId = Stock.warehouseId AND n.status IN (1, 2))
        OR total(winCount) != ${raw(scale)} * (SELECT count(*) FROM SerialNo n
          WHERE n.skuId = sku.skuId AND n.warehouseId = Stock.warehouseId AND n.status = 0)`,
  )
  refuseIf(unnumbered, '该商品已有库存，不可开启序列号')
}
