import type { Call } from '../action.ts'
import { Body, scale } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { enteredBatch } from '../ledger/batches.ts'
import { enterSerials, forgetAfter } from '../ledger/serials.ts'
import { openingStock } from '../ledger/movement.ts'
import { enterOpening } from '../ledger/stock.ts'
import { ownRecord } from '../masterRecords.ts'
import { types } from '../recordTypes.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { piecesFrom, priceFrom } from './pieces.ts'
import { stockScope } from './stockScope.ts'

/**
 * What lay in the warehouses before the goods were entered, with its cost, batches and serial numbers. A row that is sent
 * again takes the place of what stood there: a slip of the finger must not stay in the books for ever. What it leaves out
 * stays.
 */
export function enterOpeningStock(call: Call, productId: string): void {
  const { db, body, user } = call
  const entered = body.rows('initStockList')
  if (!entered.length) return
  const { companyId } = user
  const { isExpiry, isSerial } = db.one(
    sql`SELECT isExpiry, isSerial FROM Product WHERE productId = ${productId}`,
  )!
  const placeOf = (row: Body) => `${row.text('skuId')} ${row.text('warehouseId')}`
  const batches = new Map(body.rows('expiryStockList').map(row => [placeOf(row), row]))
  const former = new Map(openingStockOf(call, productId).map(row => [placeOf(new Body(row)), row]))
  for (const sent of entered) {
    const row = sent.over(former.get(placeOf(sent)) ?? {})
    const place = { skuId: row.text('skuId'), warehouseId: row.text('warehouseId') }
    const count = piecesFrom(row, 'initStock', '期初库存数量') ?? 0
    const inPrice = priceFrom(row, 'initPrice', '期初成本价')
    refuseIf(count < 0 || inPrice < 0, '期初库存数量和成本单价不能小于0')
    const { skuId, warehouseId } = place
    orRefuse(
      db.one(sql`SELECT 1 FROM ProductSku WHERE skuId = ${skuId} AND productId = ${productId}`),
      '子商品不存在',
    )
    ownRecord(call, 'Warehouse', warehouseId, '仓库不存在或已删除')
    refuseIf(user.warehouses !== 'all' && !user.warehouses.includes(warehouseId), '无此仓库的使用权限')
    const batch = isExpiry ? batches.get(placeOf(row)) : undefined
    const expiryId = batch?.text('expiryNo') ? enteredBatch(db, companyId, skuId, batch, warehouseId) : null
    const inAmt = Math.round((count * inPrice) / scale)
    const numbers = isSerial ? row.texts('serialInitNoArray') : []
    refuseIf(isSerial && numbers.length * scale !== count, '期初库存数量和录入的序列号数量不相等')
    // Where serial numbers are turned off, those of what lies there wait to be turned on again.
    const fresh = isSerial || !count ? newNumbers(db, place, numbers) : []
    enterOpening(db, companyId, { ...place, count, inAmt, expiryId })
    enterSerials(db, openingStock(companyId), place, fresh)
  }
}

/** Numbers that are listed no more were never there, as long as nothing was done with them. */
function newNumbers(
  db: Database,
  { skuId, warehouseId }: { skuId: string; warehouseId: string },
  numbers: string[],
) {
  const former = db.all(
    sql`SELECT serialId, serialNo,
        (SELECT count(*) FROM SerialFlow WHERE serialId = n.serialId AND isWriteBack = 0) AS steps
      FROM SerialNo n JOIN SerialFlow f USING (serialId)
      WHERE skuId = ${skuId} AND f.warehouseId = ${warehouseId} AND f.docId IS NULL AND type = ${types.product}`,
  )
  for (const { serialId, serialNo, steps } of former.filter(({ serialNo }) => !numbers.includes(serialNo))) {
    refuseIf(steps > 1, `序列号${serialNo}已有后续单据，不可去掉`)
    forgetAfter(db, serialId, 0)
  }
  const known = new Set(former.map(({ serialNo }) => serialNo))
  return numbers.filter(number => !known.has(number))
}

/** The same as it was entered, to be looked at and mended. */
export function openingStockOf(call: Call, productId: string): Row[] {
  const scope = stockScope(call)
  return call.db
    .all(
      sql`SELECT m.skuId, warehouseId, sum(count) / 1e4 AS initStock,
        round(sum(inAmt) * 1.0 / sum(count), 4) AS initPrice, expiryNo, productDate, b.validDayNum,
          (SELECT json_group_array(serialNo) FROM SerialFlow f JOIN SerialNo n USING (serialId)
           WHERE n.skuId = m.skuId AND f.warehouseId = m.warehouseId AND f.docId IS NULL
             AND f.type = ${types.product}) AS numbers
        FROM ProductSku JOIN StockMove m USING (skuId) LEFT JOIN ExpiryNo b USING (expiryId)
        WHERE productId = ${productId} AND m.docId IS NULL AND m.type = ${types.product} AND ${scope}
        GROUP BY m.skuId, warehouseId`,
    )
    .map(({ numbers, ...row }) => ({ ...row, serialInitNoArray: JSON.parse(numbers) }))
}
