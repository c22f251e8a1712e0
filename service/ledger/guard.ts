import { scale } from '../body.ts'
import { settingOf } from '../company/settingOf.ts'
import type { Database } from '../database.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql, type Sql } from '../sql.ts'
import { coversNamed } from './batches.ts'
import type { Movement, Place } from './movement.ts'

/** What had come in is taken back, unless it has left since. */
export const guardTaken = (
  db: Database,
  companyId: string,
  moves: (Movement & { isWaiting: number })[],
  recounted: Place[],
  message: string,
) =>
  guardStock(
    db,
    companyId,
    moves.filter(move => move.count > 0 && !move.isWaiting).map(ofAnyBatch(db)),
    recounted,
    { message },
  )

/** What nobody took out of a batch by name may as well come out of another one. */
export const ofAnyBatch =
  (db: Database) =>
  (move: Movement): Movement =>
    move.expiryId && coversNamed(db, move) ? { ...move, expiryId: null } : move

/**
 * Unless the company allows negative stock, nothing leaves or is held back beyond what is available there, and no batch
 * gives more than it holds. The refusal names the goods that lack, and the batch where that alone is short. Where a
 * count stands, as many lie there as before: there may be too few for those who wait for them, but this document takes
 * none.
 */
export function guardStock(
  db: Database,
  companyId: string,
  moves: (Place & { count: number })[],
  recounted: Place[],
  { counted = 'realCount - woutCount', message = '库存不足，无法开单！' } = {},
) {
  if (!moves.length || allowsNegativeStock(db, companyId)) return
  const left = (place: Sql) =>
    db.value(sql`SELECT coalesce(sum(${raw(counted)}), 0) FROM Stock WHERE ${place}`)
  const lacking = moves.flatMap(({ skuId, warehouseId, expiryId }): Lacking[] => {
    const stands = recounted.some(sku => sku.skuId === skuId && sku.warehouseId === warehouseId)
    const place = sql`skuId = ${skuId} AND warehouseId = ${warehouseId}`
    if (!stands && left(place) < 0) return [[skuId]]
    if (!expiryId) return []
    const ofBatch = left(sql`${place} AND expiryId = ${expiryId}`)
    if (ofBatch >= 0) return []
    const taken = moves.filter(
      move => move.count < 0 && move.expiryId === expiryId && move.warehouseId === warehouseId,
    )
    return [[skuId, expiryId, taken.reduce((held, { count }) => held - count, ofBatch) / scale]]
  })
  refuseIf(lacking.length, message + namesOf(db, lacking))
}

/** Goods of which there are too few; or enough of them, but not in that batch, which held so many. */
type Lacking = [skuId: string, expiryId?: string, held?: number]

const namesOf = (db: Database, lacking: Lacking[]) =>
  db.value<string>(
    sql`SELECT group_concat(name, '、') FROM (
      SELECT DISTINCT productName || coalesce(' ' || specification, '') || coalesce(' 批次' || expiryNo, '')
        || iif(value ->> 2 >= 0, '仅剩' || (value ->> 2) || unitName, '') AS name
      FROM json_each(${JSON.stringify(lacking)}) JOIN ProductSku sku ON sku.skuId = value ->> 0
        JOIN Product USING (productId)
        JOIN ProductUnit main ON main.productId = sku.productId AND isMain = 1 JOIN Unit USING (unitId)
        LEFT JOIN ExpiryNo ON expiryId = value ->> 1 LIMIT 5)`,
  )

const allowsNegativeStock = (db: Database, companyId: string) =>
  settingOf(db, companyId, 'LoseInvertory')?.paramStatus === 0
