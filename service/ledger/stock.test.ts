import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { testCompany } from '../testing.ts'
import { valued } from './cost.ts'
import { moveStock, openingStock, stockDocument, voidStock, type Source } from './stock.ts'

const sku = 'sku'
const warehouseId = 'warehouse'

function shop() {
  const { db, userId } = testCompany()
  const { companyId, branchId } = db.one('SELECT companyId, branchId FROM User WHERE userId = ?', userId)!
  const document = (busiDate: string, isWaiting = false): Source => {
    const docId = randomUUID()
    const users = { busiUserId: userId, createUserId: userId }
    db.insert('Doc', {
      docId,
      companyId,
      type: 201,
      code: docId,
      busiDate,
      branchId,
      createTime: busiDate,
      ...users,
    })
    return { companyId, docId, type: 201, busiDate, isWaiting }
  }
  const stock = () => db.one('SELECT realCount, winCount, woutCount FROM Stock WHERE skuId = ?', sku)
  const costs = () => db.all('SELECT costAmt FROM StockMove ORDER BY moveId').map(move => move.costAmt)
  return { db, companyId, document, stock, costs }
}

const move = (count: number, inPrice: number | null = null) => [{ skuId: sku, warehouseId, count, inPrice }]

test('a purchase dated before a sale changes what the sold goods cost', () => {
  const { db, companyId, document, costs } = shop()
  moveStock(db, openingStock(companyId), move(10, 2_0000))
  moveStock(db, document('2026-05-02T10:00:00'), move(-5))
  expect(costs()).toEqual([20, -10])
  moveStock(db, document('2026-05-01T10:00:00'), move(10, 4_0000))
  expect(costs()).toEqual([20, -15, 40])
})

test('waiting goods are held back, leave when stocked and come back when the document is void', () => {
  const { db, companyId, document, stock } = shop()
  moveStock(db, openingStock(companyId), move(3, 1_0000))
  const sale = document('2026-05-02T10:00:00', true)
  moveStock(db, sale, move(-2))
  expect(stock()).toEqual({ realCount: 3, winCount: 0, woutCount: 2 })
  expect(() => moveStock(db, document('2026-05-03T10:00:00'), move(-2))).toThrow('库存不足')
  db.run('DELETE FROM StockMove WHERE busiDate = ?', '2026-05-03T10:00:00')
  stockDocument(db, sale.companyId, sale.docId!)
  expect(stock()).toEqual({ realCount: 1, winCount: 0, woutCount: 0 })
  voidStock(db, companyId, sale.docId!)
  expect(stock()).toEqual({ realCount: 3, winCount: 0, woutCount: 0 })
})

test('a stock-in cannot be void once its goods have left', () => {
  const { db, companyId, document } = shop()
  const purchase = document('2026-05-01T10:00:00')
  moveStock(db, purchase, move(2, 1_0000))
  moveStock(db, document('2026-05-02T10:00:00'), move(-1))
  expect(() => voidStock(db, companyId, purchase.docId!)).toThrow('商品已出库')
})

test.each([
  [
    'the average of old and new',
    { count: 10, amt: 20, price: 2_0000 },
    { count: 10, inPrice: 4_0000 },
    { amt: 60, price: 3_0000 },
  ],
  [
    'the last piece takes the rest of the value',
    { count: 3, amt: 10, price: 3_3333 },
    { count: -3, inPrice: null },
    { amt: 0, price: 3_3333 },
  ],
  [
    'a return comes in at the average',
    { count: 2, amt: 6, price: 3_0000 },
    { count: 1, inPrice: null },
    { amt: 9, price: 3_0000 },
  ],
  [
    'goods on top of a shortage set the price',
    { count: -2, amt: -4, price: 2_0000 },
    { count: 5, inPrice: 3_0000 },
    { amt: 9, price: 3_0000 },
  ],
])('moving average: %s', (_, before, movement, after) => {
  expect(valued(before, movement)).toMatchObject(after)
})
