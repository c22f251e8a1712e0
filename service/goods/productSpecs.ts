import type { Body } from '../body.ts'
import type { Database } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'

export function addSpecValues(db: Database, productId: string, values: Body[]): void {
  for (const value of values) {
    db.insert('ProductSpecVal', {
      specId: specOf(db, productId, value),
      specValId: value.required('specValId', '规格值不存在', 50),
      specValName: value.text('specValName', 50),
    })
  }
}

const specOf = (db: Database, productId: string, row: Body): string =>
  found(
    db.one(
      'SELECT specId FROM ProductSpec WHERE specId = ? AND productId = ?',
      row.text('specId'),
      productId,
    ),
    '规格不存在',
  ).specId

/** Ties new SKUs to one value of each specification; the names of these make up what the SKU is called. */
export function nameSkus(db: Database, productId: string, links: Body[]): void {
  for (const link of links) {
    const specId = specOf(db, productId, link)
    const [skuId, specValId] = [link.text('skuId'), link.text('specValId')]
    found(
      db.one('SELECT 1 FROM ProductSku WHERE skuId = ? AND productId = ?', skuId, productId),
      '子商品不存在',
    )
    found(
      db.one('SELECT 1 FROM ProductSpecVal WHERE specValId = ? AND specId = ?', specValId, specId),
      '规格值不存在',
    )
    db.insert('ProductSkuSpecVal', { skuId, specId, specValId })
  }
  const unnamed = db.all<{ skuId: string; names: string; values: number }>(
    `SELECT skuId, group_concat(specValName, ';' ORDER BY ProductSpec.sort) AS names, count(specValName) AS "values"
     FROM ProductSku LEFT JOIN ProductSkuSpecVal USING (skuId) LEFT JOIN ProductSpec USING (specId)
       LEFT JOIN ProductSpecVal USING (specValId)
     WHERE ProductSku.productId = ? AND specification IS NULL GROUP BY ProductSku.sort`,
    productId,
  )
  const specs = db.value('SELECT count(*) FROM ProductSpec WHERE productId = ?', productId)
  for (const { skuId, names, values } of unnamed) {
    refuseIf(values !== specs, '子商品缺少规格值')
    db.update('ProductSku', { specification: names }, { skuId })
  }
}
