/*
 * Builds the rows that lists and pickers show, one per product or one per SKU. Both kinds go
 * through `gathered`, which loads units, SKUs with stock and main pictures and groups them by
 * product. Prices come from the SKUs when skuSwitch is on and from the main unit otherwise. The
 * code relies on unitsOf listing the main unit first.
 */
import type { Call } from '../action.ts'
import type { Database, Row } from '../database.ts'
import type { Where } from '../query.ts'
import { among, raw, sql } from '../sql.ts'
import { priceColumns, priceNames } from './prices.ts'
import { stockCounts, stockScope } from './stockScope.ts'
import { unitsOf } from './productUnits.ts'

/** What every list and picker reads of a product itself. */
export const productColumns = raw`p.productId, p.productName, p.productCode, p.skuOpen AS skuSwitch, p.status,
  p.isExpiry, p.isSerial, p.validDayNum, p.isOpenSkuCode, p.isDel`

/** Products as lists and pickers show them, with their units, SKUs, stock, prices and main picture. */
export function goodsRows(call: Call, products: Row[]): Row[] {
  // With skuSwitch on, the price fields hold text made by `ranges`; otherwise they hold the main
  // unit's values.
  return gathered(call, products, stockScope(call)).map(({ product, units, skus, pictures }) => ({
    ...product,
    ...mainUnit(units),
    ...(product.skuSwitch ? ranges(skus) : pricesOf(units[0]!)),
    relativePath: pictures[0]?.relativePath ?? null,
    avalidCount: sum(skus.map(sku => sku.avalidCount)),
    sysProductUnitList: units,
    sysProductSkuList: skus.map(({ skuId, specification, realCount }) => ({
      skuId,
      specification,
      realCount,
    })),
  }))
}

/** The same by SKU, in the order of the ids: each with its own stock, code and prices. */
export function skuRows(call: Call, skuIds: string[], scope = stockScope(call)): Row[] {
  // There is no filter on isDel, so SKUs of removed products are still answered.
  const products = call.db.all(
    sql`SELECT ${productColumns} FROM Product p WHERE productId IN (
      SELECT productId FROM ProductSku WHERE skuId IN ${among(skuIds)})`,
  )
  // The order of the spreads matters: `sku` brings price fields of its own, which the main unit's
  // prices must overwrite when skuSwitch is off.
  const rows = gathered(call, products, scope).flatMap(({ product, units, skus, pictures }) =>
    skus.map(sku => ({
      ...product,
      ...mainUnit(units),
      ...sku,
      ...pricesOf(product.skuSwitch ? sku : units[0]!),
      relativePath: pictures.find(picture => picture.detailId === sku.skuId)?.relativePath ?? null,
      sysProductUnitList: units,
    })),
  )
  // `gathered` loads every SKU of the products concerned, so the map serves to pick out those
  // asked for. Callers must pass ids that exist, since an unknown one leaves undefined in its
  // place.
  const bySku = new Map(rows.map(row => [(row as Row).skuId as string, row as Row]))
  return skuIds.map(skuId => bySku.get(skuId)!)
}

/** One query for each kind of rows, whatever the number of products. */
function gathered({ db }: Call, products: Row[], scope: Where) {
  const ids = products.map(product => product.productId as string)
  const units = byProduct(unitsOf(db, ids))
  const skus = byProduct(skusOf(db, ids, scope))
  const pictures = byProduct(
    db.all(
      sql`SELECT busiId AS productId, detailId, relativePath FROM Annex
        WHERE busiId IN ${among(ids)} AND isMainImg = 1 ORDER BY sort`,
    ),
  )
  return products.map(product => ({
    product,
    units: units.get(product.productId) ?? [],
    skus: skus.get(product.productId) ?? [],
    pictures: pictures.get(product.productId) ?? [],
  }))
}

function skusOf(db: Database, productIds: string[], scope: Where): Row[] {
  // The scope stands in the join condition so that a SKU without stock in scope still gets a row;
  // in WHERE it would vanish. Grouping by sort folds a SKU's stock rows into one, which requires
  // that no two SKUs share a sort.
  return db.all(
    sql`SELECT productId, s.skuId, specification, iif(isOpenSkuCode, skuCode, NULL) AS skuCode, upStatus,
      ${priceColumns('s')}, ${stockCounts}
      FROM ProductSku s JOIN Product USING (productId) LEFT JOIN Stock k ON k.skuId = s.skuId AND ${scope}
      WHERE productId IN ${among(productIds)} GROUP BY s.sort ORDER BY s.sort`,
  )
}

/** "12.50~20.00" over the SKUs of a product, one price when all are equal. */
function ranges(skus: Row[]): Row {
  return Object.fromEntries(
    priceNames.map(name => {
      const prices = skus.map(sku => sku[name] as number)
      // A Set keeps one of two equal ends, so 15 and 15 give "15.00". At least one SKU is
      // expected, because Math.min of nothing is Infinity.
      const ends = new Set([Math.min(...prices), Math.max(...prices)])
      return [name, [...ends].map(price => price.toFixed(2)).join('~')]
    }),
  )
}

/**
 * Needs at least one unit, which checkUnits enforces whenever units are written.
 */
const mainUnit = ([main]: Row[]) => ({
  unitId: main!.unitId,
  unitName: main!.unitName,
  barCode: main!.barCode,
})
const pricesOf = (row: Row) => Object.fromEntries(priceNames.map(name => [name, row[name]]))
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

/**
 * Rows keep their query order within each group, so the main unit stays first and SKUs stay
 * sorted.
 */
function byProduct(rows: Row[]): Map<string, Row[]> {
  const groups = new Map<string, Row[]>()
  for (const row of rows) {
    const group = groups.get(row.productId)
    if (group) group.push(row)
    else groups.set(row.productId, [row])
  }
  return groups
}
