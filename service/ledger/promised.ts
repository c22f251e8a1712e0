import type { Database } from '../database.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'

/** How much of a pre-order's line valid bills have turned so far. */
export const turnedCount = (line = 'line') =>
  raw`(SELECT coalesce(sum(turned.count), 0) FROM DocLine turned JOIN Doc bill USING (docId)
    WHERE turned.sourceLineId = ${line}.lineId AND bill.isWriteBack = 0)`

/** How many pieces of a line's goods, paid ahead or left here, the customer has fetched by valid sales. */
export const pickedUpPieces = (line: string) =>
  raw`(SELECT coalesce(sum(PickUp.pieces), 0) FROM PickUp JOIN Doc sale ON sale.docId = saleDocId
    WHERE PickUp.lineId = ${line}.lineId AND sale.isWriteBack = 0)`

/** The same in the line's unit: 3 of 12 bottles are a quarter of the box. */
export const pickedUpCount = (line: string) =>
  raw`CAST(round(${pickedUpPieces(line)} * 1e4 / ${line}.ratio) AS INTEGER)`

/** Somebody waits for goods of this product, or has them on order, here or in the online shop. */
export const isOrdered = (db: Database, productId: string): boolean =>
  !!db.one(
    sql`SELECT 1 FROM ProductSku JOIN DocLine line USING (skuId) JOIN Doc USING (docId)
      LEFT JOIN ShopOrder USING (docId)
      WHERE ProductSku.productId = ${productId}
        AND type IN (${types.salePreOrder}, ${types.purchasePreOrder}, ${types.shopOrder})
        AND isWriteBack = 0 AND coalesce(orderStatus, 0) NOT IN (1, 4) AND line.count > ${turnedCount()}`,
  )
