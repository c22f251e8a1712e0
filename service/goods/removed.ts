import type { Database } from '../database.ts'
import { sql } from '../sql.ts'
import { leaveTakenCodes } from './codes.ts'

/**
 * Goods can be removed once nothing of them is in stock. When a void sale brings some back, they are in the catalogue
 * again, off sale, so that nothing lies in stock which no list shows. A number or barcode given to other goods since stays
 * theirs.
 */
export function restoreRemoved(db: Database, docId: string): void {
  const removed = db.all<{ productId: string; companyId: string; isTaken: number }>(
    sql`SELECT DISTINCT p.productId, p.companyId,
      EXISTS (SELECT 1 FROM Product other WHERE other.companyId = p.companyId
          AND other.productCode = p.productCode AND other.isDel = 0) AS isTaken
      FROM Product p JOIN ProductSku USING (productId) JOIN Stock USING (skuId)
      WHERE p.isDel = 1 AND skuId IN (SELECT skuId FROM StockMove WHERE docId = ${docId})
        AND (realCount != 0 OR winCount != 0 OR woutCount != 0)`,
  )
  for (const { productId, companyId, isTaken } of removed) {
    db.update('ProductSku', { upStatus: 0 }, { productId })
    db.run(
      sql`UPDATE Product SET isDel = 0, productCode = productCode || iif(${isTaken}, '-' || sort, '')
        WHERE productId = ${productId}`,
    )
    leaveTakenCodes(db, companyId, productId)
  }
}
