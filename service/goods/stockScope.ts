import type { Call } from '../action.ts'
import { Where } from '../query.ts'
import { raw, sql } from '../sql.ts'

/** Whose stock a query counts, as a condition on `warehouseId`: the warehouse it names, else all that the user may use. */
export function stockScope({ user, body }: Call, field = 'stockQueryWarehouseId'): Where {
  const named = body.text(field)
  const where = new Where(sql`1`).andIf(sql`warehouseId = ${named}`)
  const { warehouses } = user
  return warehouses === 'all' || (named && user.looksIntoEveryWarehouse)
    ? where
    : where.in('warehouseId', warehouses)
}

/** Whether that is any warehouse at all: where a user sees none, goods are neither there nor missing. */
export function seesStock({ user, body }: Call, field = 'stockQueryWarehouseId'): boolean {
  const { warehouses, looksIntoEveryWarehouse } = user
  const asked = body.text(field)
  if (warehouses === 'all') return true
  return asked ? looksIntoEveryWarehouse || warehouses.includes(asked) : warehouses.length > 0
}

/** The figures of stock in main units, as sums over the rows of `Stock`; goods that were never there have 0 of each. */
export const stockCounts = raw`total(realCount - woutCount) / 1e4 AS avalidCount,
  total(realCount) / 1e4 AS realCount, total(inCount) / 1e4 AS inCount,
  total(inCount - realCount) / 1e4 AS outCount, total(winCount) / 1e4 AS winCount,
  total(woutCount) / 1e4 AS woutCount`

/** One of the figures for a SKU `s`, where lists are sorted or narrowed by it. */
export const heldStock = (count: string, scope: Where) =>
  sql`(SELECT total(${raw(count)}) FROM Stock WHERE skuId = s.skuId AND ${scope})`

/** Of rows grouped by SKU and warehouse: something lies there, or is on its way. Batches alone may owe each other. */
export const holdsStock = raw`total(realCount) != 0 OR total(winCount) != 0 OR total(woutCount) != 0`
