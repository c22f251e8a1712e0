import type { Call } from '../action.ts'
import { type Body, scale } from '../body.ts'
import { enteredBatch } from '../ledger/batches.ts'
import { enterSerials } from '../ledger/serials.ts'
import { moveStock, openingStock } from '../ledger/stock.ts'
import { found, refuseIf } from '../refusal.ts'
import { piecesFrom } from './pieces.ts'

/** What lay in the warehouses before the goods were entered, with its cost, batches and serial numbers. */
export function enterOpeningStock({ db, body, user }: Call, productId: string): void {
  const { companyId } = user
  const source = openingStock(companyId)
  const place = (row: Body) => `${row.text('skuId')} ${row.text('warehouseId')}`
  const batches = new Map(body.rows('expiryStockList').map(row => [place(row), row]))
  for (const row of body.rows('initStockList')) {
    const [skuId, warehouseId] = [row.text('skuId'), row.text('warehouseId')]
    const count = piecesFrom(row, 'initStock', '期初库存数量') ?? 0
    const inPrice = row.amount('initPrice') ?? 0
    refuseIf(count < 0 || inPrice < 0, '期初库存数量和成本单价不能小于0')
    if (!count) continue
    found(
      db.one('SELECT 1 FROM ProductSku WHERE skuId = ? AND productId = ?', skuId, productId),
      '子商品不存在',
    )
    found(
      db.one(
        'SELECT 1 FROM Warehouse WHERE warehouseId = ? AND companyId = ? AND isDel = 0',
        warehouseId,
        companyId,
      ),
      '仓库不存在或已删除',
    )
    refuseIf(user.warehouses !== 'all' && !user.warehouses.includes(warehouseId), '无此仓库的使用权限')
    const batch = body.flag('isExpiry') ? batches.get(place(row)) : undefined
    const expiryId = batch?.text('expiryNo') ? enteredBatch(db, companyId, skuId, batch) : null
    moveStock(db, source, [
      { skuId, warehouseId, count, inAmt: Math.round((count * inPrice) / scale), expiryId },
    ])
    if (body.flag('isSerial')) {
      const numbers = row.texts('serialInitNoArray')
      refuseIf(numbers.length * scale !== count, '期初库存数量和录入的序列号数量不相等')
      enterSerials(db, source, { skuId, warehouseId }, numbers)
    }
  }
}
