import type { Body } from '../body.ts'
import type { Database } from '../database.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** Which value a SKU has in one of the specifications. */
interface Link {
  skuId: string
  specId: string
  specValId: string
}

/**
 * Adds values and answers with the links as they then hold: a value that the specification has by that name already,
 * since another phone added it meanwhile, takes the place of the one that was sent.
 */
export function addSpecValues(db: Database, productId: string, values: Body[], links: Body[]): Link[] {
  const idOf = new Map<string, string>()
  for (const value of values) {
    const specId = specOf(db, productId, value.text('specId'))
    const specValId = value.required('specValId', '规格值不存在', 50)
    const specValName = value.text('specValName', 50)
    const known = db.one<{ specValId: string }>(
      sql`SELECT specValId FROM ProductSpecVal WHERE specId = ${specId} AND specValName = ${specValName}`,
    )
    if (known) idOf.set(specValId, known.specValId)
    else db.insert('ProductSpecVal', { specId, specValId, specValName })
  }
  return links.map(link => {
    const specValId = link.text('specValId')
    return {
      skuId: link.text('skuId'),
      specId: link.text('specId'),
      specValId: idOf.get(specValId) ?? specValId,
    }
  })
}

const specOf = (db: Database, productId: string, specId: string): string =>
  orRefuse(
    db.one(sql`SELECT specId FROM ProductSpec WHERE specId = ${specId} AND productId = ${productId}`),
    '规格不存在',
  ).specId

/** Of SKUs that are to be added, those whose very values the product has in one, with what that one is called. */
export function skusThere(db: Database, productId: string, links: Link[]): Map<string, string> {
  const combination = (ids: string[]) => ids.toSorted().join()
  const names = new Map(
    db
      .all<{ specValIds: string; specification: string }>(
        sql`SELECT group_concat(specValId) AS specValIds, specification
          FROM ProductSku JOIN ProductSkuSpecVal USING (skuId)
          WHERE productId = ${productId} GROUP BY skuId`,
      )
      .map(({ specValIds, specification }) => [combination(specValIds.split(',')), specification]),
  )
  const there = new Map<string, string>()
  for (const [skuId, own] of Map.groupBy(links, link => link.skuId)) {
    const name = names.get(combination(own.map(({ specValId }) => specValId)))
    if (name) there.set(skuId, name)
  }
  return there
}

/** Ties new SKUs to one value of each specification; the names of these make up what the SKU is called. */
export function nameSkus(db: Database, productId: string, links: Link[]): void {
  for (const { skuId, specId, specValId } of links) {
    specOf(db, productId, specId)
    orRefuse(
      db.one(sql`SELECT 1 FROM ProductSku WHERE skuId = ${skuId} AND productId = ${productId}`),
      '子商品不存在',
    )
    orRefuse(
      db.one(sql`SELECT 1 FROM ProductSpecVal WHERE specValId = ${specValId} AND specId = ${specId}`),
      '规格值不存在',
    )
    db.insert('ProductSkuSpecVal', { skuId, specId, specValId })
  }
  const unnamed = db.all<{ skuId: string; names: string; values: number }>(
    sql`SELECT skuId, group_concat(specValName, ';' ORDER BY ProductSpec.sort) AS names,
      count(specValName) AS "values"
      FROM ProductSku LEFT JOIN ProductSkuSpecVal USING (skuId) LEFT JOIN ProductSpec USING (specId)
        LEFT JOIN ProductSpecVal USING (specValId)
      WHERE ProductSku.productId = ${productId} AND specification IS NULL GROUP BY ProductSku.sort`,
  )
  const specs = db.value(sql`SELECT count(*) FROM ProductSpec WHERE productId = ${productId}`)
  for (const { skuId, names, values } of unnamed) {
    refuseIf(values !== specs, '子商品缺少规格值')
    db.update('ProductSku', { specification: names }, { skuId })
  }
}

/** SKUs stand in the order in which their values were entered, S before M before L, also when M came last. */
export function orderSkus(db: Database, productId: string): void {
  const skus = db.all<{ skuId: string }>(
    sql`SELECT sku.skuId FROM ProductSku sku JOIN ProductSkuSpecVal link USING (skuId)
        JOIN ProductSpec spec USING (specId) JOIN ProductSpecVal value USING (specValId)
      WHERE sku.productId = ${productId} GROUP BY sku.skuId
      ORDER BY group_concat(printf('%012d', value.sort) ORDER BY spec.sort)`,
  )
  const places = db.all<{ sort: number }>(
    sql`SELECT sort FROM ProductSku WHERE productId = ${productId} ORDER BY sort`,
  )
  // No two rows have one place at any time.
  db.run(sql`UPDATE ProductSku SET sort = -sort WHERE productId = ${productId}`)
  for (const [i, { skuId }] of skus.entries()) db.update('ProductSku', { sort: places[i]!.sort }, { skuId })
}
