import { scale } from '../body.ts'
import type { Database } from '../database.ts'
import { serialStatus } from '../ledger/serials.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'

/** The pieces of a SKU in a warehouse whose numbers are in one of these states. */
const numbered = (...statuses: number[]) =>
  raw`${scale} * (SELECT count(*) FROM SerialNo n
    WHERE n.skuId = sku.skuId AND n.warehouseId = Stock.warehouseId AND n.status IN (${statuses}))`

/**
 * Goods can be told apart by serial numbers only when each piece that lies there, or is on its way in or out, has one:
 * with no stock at all, or where serial numbers were turned off by mistake and nothing moved since.
 */
export function checkPieces(db: Database, productId: string): void {
  const { waitingIn, inStock, waitingOut } = serialStatus
  const unnumbered = db.one(
    sql`SELECT 1 FROM ProductSku sku JOIN Stock USING (skuId) WHERE productId = ${productId}
      GROUP BY sku.skuId, warehouseId
      HAVING total(realCount) != ${numbered(inStock, waitingOut)}
        OR total(winCount) != ${numbered(waitingIn)} OR total(woutCount) != ${numbered(waitingOut)}`,
  )
  refuseIf(unnumbered, '该商品已有库存，不可开启序列号')
}
