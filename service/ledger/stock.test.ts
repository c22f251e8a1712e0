/*
 * Drives the stock ledger against a test database: a bare Doc row becomes the source of a
 * movement, moveStock books it, and the result is read back from Stock and StockMove. The
 * moving-average table alone needs no database and hands its moves straight to valued. Counts and
 * amounts are kept in ten-thousandths, so helpers multiply on the way in and divide on the way
 * out, and expectations speak of pieces and yuan. Within a test the order of calls matters,
 * because a movement acts on what the former ones left.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { shop as shopWithGoods } from '../documents/testShop.ts'
import { types } from '../recordTypes.ts'
import { sql } from '../sql.ts'
import { today } from '../time.ts'
import { emptyStock, valued } from './cost.ts'
import type { Source } from './movement.ts'
import { moveStock, stockDocument, voidStock } from './stock.ts'

const sku = 'water'

/** 30 pieces at 2 yuan lie there. */
function shop() {
  const { db, ask, userId, warehouseId } = shopWithGoods()
  const { companyId, branchId } = db.one(sql`SELECT companyId, branchId FROM User WHERE userId = ${userId}`)!
  // The id doubles as the code, so that two documents of one day stay apart.
  const document = (busiDate: string, isWaiting = false): Source => {
    const docId = randomUUID()
    const people = { busiUserId: userId, createUserId: userId, createTime: busiDate }
    db.insert('Doc', { docId, companyId, type: 201, code: docId, busiDate, branchId, ...people })
    return { companyId, docId, type: 201, busiDate, isWaiting }
  }
  // Negative pieces leave, positive ones come in. The yuan are for the whole line, not for one
  // piece; left out they become null, goods that nobody priced, whereas 0 is a gift.
  const move = (pieces: number, yuan: number | null = null) => [
    { skuId: sku, warehouseId, count: pieces * 1_0000, inAmt: yuan === null ? null : yuan * 1_0000 },
  ]
  const makeVoid = ({ docId, companyId }: Source) => {
    db.update('Doc', { isWriteBack: 1 }, { docId: docId! })
    voidStock(db, { companyId, docId: docId! })
  }
  // Adds up all warehouses and batches; total gives 0 where sum would give null for no rows.
  const stock = () =>
    db.one(
      sql`SELECT total(realCount) / 1e4 AS real, total(winCount) / 1e4 AS win, total(woutCount) / 1e4 AS wout
        FROM Stock`,
    )
  // In order of entry, not of date: opening stock comes first, and a purchase that is entered late
  // stands last however early it is dated.
  const costs = () =>
    db.all(sql`SELECT costAmt / 1e4 AS yuan FROM StockMove ORDER BY moveId`).map(({ yuan }) => yuan)
  return { db, ask, companyId, warehouseId, document, move, makeVoid, stock, costs }
}

test('a purchase dated before a sale changes what the sold goods cost', () => {
  const { db, document, move, costs } = shop()
  moveStock(db, document('2026-05-02T10:00:00'), move(-5))
  expect(costs()).toEqual([60, -10])
  // Now 60 pieces worth 180 yuan lie there before the sale, 3 each. The replay starts at the
  // purchase's date, so the 5 sold cost 15 instead of 10.
  moveStock(db, document('2026-05-01T10:00:00'), move(30, 120))
  expect(costs()).toEqual([60, -15, 120])
})

test('waiting goods are held back, leave when stocked and come back when the document is void', () => {
  const { db, companyId, document, move, makeVoid, stock } = shop()
  const sale = document('2026-05-02T10:00:00', true)
  moveStock(db, sale, move(-20))
  expect(stock()).toEqual({ real: 30, win: 0, wout: 20 })
  // With 20 of 30 held back only 10 can be promised. The guard speaks after the rows are inserted,
  // so db.write has to take them back; otherwise the 10 expected below would be -1.
  expect(() => db.write(() => moveStock(db, document('2026-05-03T10:00:00'), move(-11)))).toThrow(
    '库存不足，无法开单！矿泉水',
  )
  stockDocument(db, { companyId, docId: sale.docId!, type: 201 })
  expect(stock()).toEqual({ real: 10, win: 0, wout: 0 })
  makeVoid(sale)
  expect(stock()).toEqual({ real: 30, win: 0, wout: 0 })
})

test('what was held back without a batch leaves, though the one that it would have come out of was made void', () => {
  const { db, companyId, document, move, makeVoid, stock } = shop()
  const arrivals = ['2030-01-01', '2030-02-01'].map(overdueDate => {
    const expiryId = overdueDate
    db.insert('ExpiryNo', { expiryId, companyId, skuId: sku, expiryNo: expiryId, overdueDate })
    const arrival = document('2026-05-01T10:00:00')
    moveStock(db, arrival, [{ ...move(10, 10)[0]!, expiryId }])
    return arrival
  })
  const sale = document('2026-05-02T10:00:00', true)
  moveStock(db, sale, move(-35))
  // Of 50 pieces 40 remain. The 35 were held back under no batch, so they can still leave and 5
  // stay.
  makeVoid(arrivals[0]!)
  stockDocument(db, { companyId, docId: sale.docId!, type: 201 })
  expect(stock()).toEqual({ real: 5, win: 0, wout: 0 })
})

test('a stock-in cannot be void once its goods have left', () => {
  const { db, document, move, makeVoid } = shop()
  const purchase = document('2026-05-01T10:00:00')
  moveStock(db, purchase, move(2, 4))
  moveStock(db, document('2026-05-02T10:00:00'), move(-31))
  // 32 pieces less 31 leave one, and the void would take back two.
  expect(() => makeVoid(purchase)).toThrow('商品已出库')
})

/**
 * The yuan are what the whole line cost. A line without them has no price of its own, and a
 * transfer takes its value from what it moved.
 */
type Story = [count: number, yuan?: number | 'transfer'][]

// Costs are listed per move, though a later one may settle them. Selling 3 with 1 in stock for 2
// yuan leaves a gap of 2; the next 5 cost 20, so the sale costs 2 + 2 × 4 = 10. Value is shared
// out by count, not by the rounded price: 100,000 of 500,000 pieces for 120 yuan cost 24, where
// 0.0002 each would give 20.
test.each<[string, Story, costs: number[], price: number]>([
  ['old and new goods have one average', [[10, 20], [10, 40], [-5]], [20, 40, -15], 3],
  ['the last piece takes the rest of the value', [[3, 10], [-1], [-2]], [10, -3.3333, -6.6667], 3.3333],
  ['what nobody priced comes in at the average', [[2, 6], [1]], [6, 3], 3],
  ['what was sold before it came in costs what filled the gap', [[-100], [100, 400]], [-400, 400], 4],
  ['also where the shop thought to know a price', [[1, 2], [-3], [5, 20]], [2, -10, 20], 4],
  ['and where two deliveries fill it', [[-5], [3, 3], [4, 8]], [-7, 3, 8], 2],
  ['but a gift on top does not tell what is sold next', [[-5], [2, 6], [1, 0], [-1]], [-6, 6, 0, -3], 3],
  [
    'a large delivery is worth what was paid, and so is each part of it',
    [[500_000, 120], [-100_000]],
    [120, -24],
    0.0002,
  ],
  [
    'a transfer carries its value along',
    [[10, 20], [-10, 'transfer'], [10, 'transfer'], [-10]],
    [20, -20, 20, -20],
    2,
  ],
  ['and fills no gap', [[-2], [-5, 'transfer'], [5, 'transfer'], [2, 6]], [-6, 0, 0, 6], 3],
])('moving average: %s', (_, story, costs, price) => {
  const moves = story.map(([count, yuan]) => ({
    count: count * 1e4,
    inAmt: typeof yuan === 'number' ? yuan * 1e4 : null,
    isTransfer: yuan === 'transfer',
  }))
  const after = valued(emptyStock, moves)
  expect(after.map(({ costAmt }) => costAmt / 1e4)).toEqual(costs)
  // The last entry holds the running state, whose value must equal the sum of all costs, so that
  // rounding loses nothing.
  expect(after.at(-1)).toMatchObject({
    price: price * 1e4,
    amt: after.reduce((sum, { costAmt }) => sum + costAmt, 0),
  })
})

test.each([
  ['what is sold leaves the expired batch alone', types.sale, 5, { expired: 10, soon: 5, late: 10 }],
  ['as long as there are others', types.sale, 25, { expired: 5, soon: 0, late: 0 }],
  ['so does what goods are made of', types.assemblyOut, 5, { expired: 10, soon: 5, late: 10 }],
  ['what is thrown away had expired', types.stockOut, 5, { expired: 5, soon: 10, late: 10 }],
  ['and what a count misses', types.lostGoods, 5, { expired: 5, soon: 10, late: 10 }],
])('without a batch: %s', (_, type, pieces, left) => {
  const { db, companyId, document, move } = shop()
  const inDays = (days: number) => today(new Date(Date.now() + days * 86_400_000))
  // Entered with the latest date first, so that taking batches in order of arrival would fail.
  // Dates count from today, because the choice depends on the day.
  for (const [expiryId, overdueDate] of Object.entries({
    late: inDays(60),
    soon: inDays(30),
    expired: inDays(1),
  })) {
    db.insert('ExpiryNo', { expiryId, companyId, skuId: sku, expiryNo: expiryId, overdueDate })
    moveStock(db, document('2026-05-01T10:00:00'), [{ ...move(10, 10)[0]!, expiryId }])
  }
  // The first 30 use up what lies without a batch; only the remaining pieces have to choose one.
  moveStock(db, document('2026-05-02T10:00:00'), [{ ...move(-30 - pieces)[0]!, type }])
  const held = db.all(sql`SELECT expiryId, realCount / 1e4 AS held FROM Stock WHERE expiryId != ''`)
  expect(Object.fromEntries(held.map(batch => [batch.expiryId, batch.held]))).toEqual(left)
})

test('no batch goes on holding what was sold without one, nor what was sold ahead of it', () => {
  const { db, ask, companyId, warehouseId, document, move, makeVoid } = shop()
  ask('Warehouse/Save', { warehouseCode: '2', warehouseName: '后仓' })
  const store = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseCode = '2'`)
  for (const [expiryId, overdueDate] of Object.entries({ late: '2030-02-01', soon: '2030-01-01' }))
    db.insert('ExpiryNo', { expiryId, companyId, skuId: sku, expiryNo: expiryId, overdueDate })
  const held = (at = warehouseId) =>
    Object.fromEntries(
      db
        .all(
          sql`SELECT expiryId, realCount / 1e4 AS held FROM Stock WHERE warehouseId = ${at} AND realCount != 0`,
        )
        .map(row => [row.expiryId, row.held]),
    )
  const into = (expiryId: string, pieces: number) =>
    moveStock(db, document('2026-05-01T10:00:00'), [{ ...move(pieces, pieces)[0]!, expiryId }])
  into('late', 10)
  into('soon', 10)
  const sale = document('2026-05-02T10:00:00')
  // 30 come from no batch, 10 from soon and 2 from late. Each part is booked under its own batch,
  // which is how the void can put all of them back where they lay.
  moveStock(db, sale, move(-42))
  expect(held()).toEqual({ late: 8 })
  makeVoid(sale)
  expect(held()).toEqual({ '': 30, late: 10, soon: 10 })

  const [out] = move(-35)
  // The way out must come first: what comes in copies the batches of the line before it, here 30
  // without one and 5 of soon. Each line's own type overrides that of the document.
  moveStock(db, { ...document('2026-05-03T10:00:00'), isTransfer: true }, [
    { ...out!, type: 851 },
    { ...out!, count: -out!.count, warehouseId: store, type: 852 },
  ])
  expect(held()).toEqual({ late: 10, soon: 5 })
  expect(held(store)).toEqual({ '': 30, soon: 5 })

  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  // With the parameter at 0 stock may fall below zero. Only 15 are there, so 3 are owed under no
  // batch, and the next 10 that arrive pay them first and leave 7.
  moveStock(db, document('2026-05-04T10:00:00'), move(-18))
  expect(held()).toEqual({ '': -3 })
  into('late', 10)
  expect(held()).toEqual({ late: 7 })
})
