/*
 * Tests what becomes of a stock count when documents from before it are made void, corrected or
 * typed late. The first test goes through the kinds of document that move goods; the others build
 * a small shop with counting() and receive, sell and count there. Order matters in two ways: that
 * of the calls, and that of the business dates, since receipts are dated a week back and so come
 * before a count that was made earlier in the test. Where a count is in the way, 'stands' keeps
 * its figure, 'moves' shifts stock now, and 'ask' brings up a Question.
 */
import { expect, test } from 'vitest'
import type { AfterCount } from '../action.ts'
import { answer } from '../answer.ts'
import { checkBooks } from '../books.ts'
import { kinds } from '../documents/kinds/index.ts'
import { openSession } from '../people/session.ts'
import { Question, Refusal } from '../refusal.ts'
import { shop } from '../documents/testShop.ts'
import { sql } from '../sql.ts'
import { testCompany, undone } from '../testing.ts'

/**
 * What a document moved of one SKU in one warehouse: above zero where goods came in, below where
 * they left.
 */
interface Moved {
  skuId: string
  warehouseId: string
  count: number
}

test('goods of every kind of document that is made void lie where they were counted since, or move back only now', () => {
  const { db, ask } = testCompany(true)
  db.run(sql`UPDATE Warehouse SET isLock = 0`)
  // Raw figures, ten-thousandths of a main unit, as StockMove has them too, so that both compare
  // without dividing.
  const stockOf = (moved: Moved[]) =>
    moved.map(({ skuId, warehouseId }) =>
      db.value(
        sql`SELECT total(realCount) FROM Stock WHERE skuId = ${skuId} AND warehouseId = ${warehouseId}`,
      ),
    )
  /** One more than in the books is found of everything that the document moved. */
  function count(moved: Moved[]) {
    for (const { skuId, warehouseId } of moved) {
      const [{ realCount, countedAt }] = ask('Invtak/BookList', { warehouseId, skuIds: [skuId] })
      const { productId, unitId } = db.one(
        sql`SELECT productId, unitId FROM ProductSku JOIN ProductUnit USING (productId)
          WHERE skuId = ${skuId} AND isMain = 1`,
      )!
      const line = { productId, skuId, productUnitId: unitId, countedAt, currentCount: realCount }
      // Nobody finds fewer than none, so books at -3 are counted as 1, and books at 5 as 6. Either
      // way the count differs from the books.
      ask('Invtak/Save', {
        warehouseId,
        editStatus: 1,
        sysInvtakDetailList: [{ ...line, realCount: Math.max(0, realCount) + 1 }],
      })
    }
  }

  for (const { name, id, type, counts } of kinds.filter(({ lines }) => lines?.moves)) {
    const documents = db.all<{ docId: string }>(
      sql`SELECT docId FROM Doc WHERE type = ${type} AND isWriteBack = 0 AND isStocked = 1
        AND EXISTS (SELECT 1 FROM StockMove WHERE docId = Doc.docId)`,
    )
    // Counts what a document moved, makes it void and reports the change. All this happens inside
    // undone, so the same document can be used again with the next answer. A refusal comes back as
    // a value, which is why callers look at it with instanceof.
    const made = (docId: string, answer?: AfterCount) =>
      undone(db, () => {
        // Summed, since a document can have several rows for one SKU in one warehouse, as when a
        // sale is split over batches.
        const moved = db.all<Moved>(
          sql`SELECT skuId, warehouseId, sum(count) AS count FROM StockMove WHERE docId = ${docId} GROUP BY 1, 2`,
        )
        count(moved)
        const before = stockOf(moved)
        ask(`${name}/WriteBack`, { [id]: docId }, answer)
        expect(checkBooks(db), name).toEqual([])
        // Before less after, to get the sign of the document: a sale of 10 moved -10, and its void
        // lifts stock from 21 to 31, which is -10 again.
        const back = stockOf(moved).map((stock, i) => before[i]! - stock)
        return { back, moved: moved.map(({ count }) => count) }
      })
    // Takes the first document that can be made void at all. A kind that has none fails here
    // instead of passing untested.
    const { docId } = documents.find(({ docId }) => !(made(docId, 'moves') instanceof Refusal))!
    const { back, moved } = made(docId) as { back: number[]; moved: number[] }
    // Without an answer the count stands, and nothing moves.
    expect(back, name).toEqual(moved.map(() => 0))
    // An older count gives way to the newer one, and nobody is asked.
    if (counts) continue
    expect(made(docId, 'moves'), name).toEqual({ back: moved, moved })
    expect(made(docId, 'ask'), name).toBeInstanceOf(Question)
  }
})

/** 30 bottles at 2 yuan lie there; others come in, are counted, and are mended afterwards. */
function counting() {
  const at = shop()
  const { db, ask, productId, piece, warehouseId } = at
  const goods = { productId, skuId: 'water', productUnitId: piece }
  const [{ typeId }] = ask('StorageType/PageQuery', { storageType: 1 }).list
  // Early enough to lie before a count made today, though typed after it. The slice drops
  // milliseconds and zone.
  const lastWeek = new Date(Date.now() - 7 * 86_400_000).toISOString().slice(0, 19)
  const receive = (inCount: number, batch = {}, answer?: AfterCount) => {
    const line = { ...goods, inCount, inPrice: 2, detailId: 'x' }
    // The shared detailId ties the batch to its line. Without a batch number the goods lie in no
    // batch.
    const sysExpiryDetailList = 'expiryNo' in batch ? [{ ...batch, detailId: 'x' }] : []
    const body = { typeId, warehouseId, instorageDate: lastWeek, sysInstorageDetailList: [line] }
    return ask<string>('Instorage/Save', { ...body, sysExpiryDetailList }, answer)
  }
  const count = (realCount: number, skuId = 'water', found = {}, place = warehouseId) => {
    const [{ countedAt }] = ask('Invtak/BookList', { warehouseId: place, skuIds: [skuId] })
    // Other SKUs belong to other goods than the water of the shop, so the product is looked up.
    const { productId } = db.one(sql`SELECT productId FROM ProductSku WHERE skuId = ${skuId}`)!
    const line = { ...goods, productId, skuId, countedAt, realCount, ...found }
    return ask<string>('Invtak/Save', { warehouseId: place, editStatus: 1, sysInvtakDetailList: [line] })
  }
  /** What lies there, by batch. */
  const stock = (skuId = 'water') =>
    Object.fromEntries(
      db
        .all(
          sql`SELECT coalesce(expiryNo, '') AS batch, realCount / 1e4 AS held
            FROM Stock LEFT JOIN ExpiryNo USING (skuId, expiryId) WHERE skuId = ${skuId} AND realCount != 0`,
        )
        .map(({ batch, held }) => [batch, held]),
    )
  // What the books held at the time of the count, then what was found and what was lost, in yuan.
  // It is read anew at each call, as earlier documents change it afterwards.
  const found = (invtakId: string) => {
    const { surplusAmt, lostAmt, sysInvtakDetailList } = ask('Invtak/Detail', { invtakId })
    return [sysInvtakDetailList[0].currentCount, surplusAmt, lostAmt]
  }
  const booksAreRight = () => expect(checkBooks(db)).toEqual([])
  return { ...at, receive, count, stock, found, booksAreRight }
}

test('100 typed for 10, and the wrong batch: put right after a count, what was counted lies in the right one', () => {
  const { ask, receive, count, stock, found, booksAreRight } = counting()
  const batch = { expiryNo: 'B1', productDate: '2026-05-01', validDayNum: 30 }
  const wrong = receive(100, { ...batch, expiryNo: 'B7' })
  const counted = count(40)
  // The books had 30 + 100 and 40 were counted: 90 lost at 2 yuan are 180.
  expect(found(counted)).toEqual([130, 0, 180])
  ask('Instorage/WriteBack', { instorageIds: wrong })
  // Without the wrong receipt the books had 30, so the same 40 now mean 10 found, worth 20.
  expect(found(counted)).toEqual([30, 20, 0])
  receive(10, batch)
  // The right receipt explains those 10, and the count no longer differs from the books.
  expect(found(counted)).toEqual([40, 0, 0])
  expect(stock()).toEqual({ '': 30, B1: 10 })
  booksAreRight()
})

test('goods that a count knew in a batch of another number were neither found nor lost', () => {
  const { ask, sell, line, receive, count, stock, found, booksAreRight } = counting()
  const wrong = receive(20, { expiryNo: 'B7' })
  // The 30 in no batch leave first, then 5 of B7, of which 15 stay.
  sell([line(35, 3)])
  const counted = count(14)
  ask('Instorage/WriteBack', { instorageIds: wrong })
  receive(20, { expiryNo: 'B1' })
  expect(stock()).toEqual({ B1: 14 })
  // The books now had 30 + 20 - 35 = 15, and 14 were counted: 1 lost at 2 yuan.
  expect(found(counted)).toEqual([15, 0, 2])
  booksAreRight()
})

test('a bill of 30 that should have been one of 3 is made void and copied: what was counted between lies there', () => {
  const { ask, sell, line, count, stock, booksAreRight } = counting()
  const copiedId = sell([line(30, 3)])
  count(27)
  ask('Sale/WriteBack', { saleIds: copiedId })
  // With copiedId this bill stands in for the void one: 30 - 3 are the 27 that were counted, so
  // nothing more leaves. The same sale without copiedId is a new one and takes 3 away.
  sell([line(3, 3)], { copiedId })
  expect(stock()).toEqual({ '': 27 })
  sell([line(3, 3)])
  expect(stock()).toEqual({ '': 24 })
  booksAreRight()
})

test('yesterday’s sale is typed after today’s count, where nothing is sold that is not there', () => {
  const { ask, sell, line, count, warehouseId, stock, found, booksAreRight } = counting()
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 1 })
  const told = () =>
    ask('Product/PageQuerySKU', { querySkuIdStrs: 'water', stockQueryWarehouseId: warehouseId }).list[0]
  expect(told().countedAt).toBe(null)
  const counted = count(0)
  expect(told()).toMatchObject({ avalidCount: 0, countedAt: expect.any(String) })
  const yesterday = { saleDate: new Date(Date.now() - 86_400_000).toISOString().slice(0, 19) }
  expect(() => sell([line(25, 3)])).toThrow('库存不足')
  sell([line(25, 3)], yesterday)
  // 25 of the 30 were sold before the count, so the books had 5 when it found none: 5 lost at 2
  // yuan. Stock stays at zero, as counted.
  expect([stock(), found(counted)]).toEqual([{}, [5, 0, 10]])
  booksAreRight()
})

test('where a count stands, nothing lacks that lacked before; other goods do, and so does a batch that holds too few', () => {
  const { ask, productId, sell, line, count, receive, stock, booksAreRight } = counting()
  const batch = { expiryNo: 'B1', productDate: '2026-05-01', validDayNum: 30 }
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 1 })
  const { classId } = ask('ProductClass/RootQuery')
  const unitList = [{ unitId: line(1, 1).productUnitId, isMain: 1, ratio: 1, salePrice: 1 }]
  const skuList = [{ skuId: 'cola', upStatus: 1 }]
  ask('Product/Save', { productCode: 'SP2', productName: '可乐', classId, unitList, skuList })
  const cola = ask('Product/PageQuery').list.find((row: { productId: string }) => row.productId !== productId)
  const instorageIds = receive(10)
  receive(2, batch)
  sell([line(40, 3)], { outStatus: 0 })
  // 42 lie there, 40 of them sold and waiting to leave. With 35 counted, 5 are lacking already,
  // and 4 more sold before the count do not add to that.
  count(35)
  const [{ expiryId }] = ask('ExpiryNo/ExpiryList', { skuId: 'water' })
  const yesterday = { saleDate: new Date(Date.now() - 86_400_000).toISOString().slice(0, 19) }
  sell([line(4, 3)], yesterday)
  const ofBatch = { ...yesterday, sysExpiryDetailList: [{ detailId: 'x', expiryId }] }
  // The batch holds 2, so 6 taken from it by name are refused, whatever the count says of the SKU
  // as a whole.
  expect(() => sell([line(6, 3, { detailId: 'x' })], ofBatch)).toThrow('库存不足，无法开单！矿泉水 批次B1')
  ask('Instorage/WriteBack', { instorageIds })
  const other = { ...line(1, 1), productId: cola.productId, skuId: 'cola' }
  // The message names 可乐 first: the 4 bottles on the same bill are no reason to refuse it.
  expect(() => sell([line(4, 3), other], yesterday)).toThrow('库存不足，无法开单！可乐')
  expect(stock()).toEqual({ '': 33, B1: 2 })
  booksAreRight()
})

test('whose phone is slow and who picked no date sells after the count, not before it', () => {
  const { sell, line, count, stock, booksAreRight } = counting()
  // toISOString writes UTC, so seven hours ahead reads as an hour ago on a clock eight hours ahead
  // of UTC.
  const hourAgo = { saleDate: new Date(Date.now() + 7 * 3_600_000).toISOString().slice(0, 19) }
  count(20)
  // With isDateOpen 0 the date sent holds: these 4 were sold before the count, and 20 stay.
  sell([line(4, 3)], { ...hourAgo, isDateOpen: 0 })
  expect(stock()).toEqual({ '': 20 })
  // With isDateOpen 1 the same date does not put the sale before the count: 20 - 4 = 16.
  sell([line(4, 3)], { ...hourAgo, isDateOpen: 1 })
  expect(stock()).toEqual({ '': 16 })
  booksAreRight()
})

test('a customer brings back what he bought before the count and takes less of it: that is no slip of the pen', () => {
  const { ask, sell, line, bill, count, stock, booksAreRight } = counting()
  const copiedId = sell([line(10, 3)])
  count(20)
  ask('Sale/WriteBack', { saleIds: copiedId }, 'moves')
  // The void brought 10 back after the count, 20 + 10 = 30, so the copy takes its 4 from there. A
  // question would make this call throw, as the answer is 'ask'.
  ask('Sale/Save', { ...bill, copiedId, sysSaleDetailList: [line(4, 3)] }, 'ask')
  expect(stock()).toEqual({ '': 26 })
  booksAreRight()
})

const dates = { productDate: '2026-05-01', validDayNum: 30 }

test('a count that found some of one batch loses some of another that was entered late, and keeps its numbers', () => {
  const { ask, sell, line, count, receive, stock, booksAreRight } = counting()
  const found = { surplusExpiry: [{ expiryNo: 'B1', ...dates }], surplusSerialno: ['N1', 'N2'] }
  count(35, 'water', found)
  const [{ expiryId }] = ask('ExpiryNo/ExpiryList', { skuId: 'water' })
  sell([line(4, 3, { detailId: 'x' })], { sysExpiryDetailList: [{ detailId: 'x', expiryId }] })
  receive(2, { expiryNo: 'B2', ...dates })
  // 35 counted less 4 sold are 31: 30 in no batch and 1 of the 2 in B2. B1 got no more from the
  // count than was sold out of it.
  expect(stock()).toEqual({ '': 30, B2: 1 })
  booksAreRight()
})

test.each([
  [
    'found some of another batch',
    21,
    { surplusExpiry: [{ expiryNo: 'B3', ...dates }] },
    { B1: 10, B2: 6, B3: 5 },
  ],
  ['lost some of whichever expires first', 11, {}, { B1: 5, B2: 6 }],
])('a count that %s still does when bills are made void and written anew', (_, counted, found, lying) => {
  const { ask, sell, line, count, receive, stock, booksAreRight } = counting()
  sell([line(30, 3)])
  const instorageIds = receive(10, { expiryNo: 'B1', ...dates })
  receive(10, { expiryNo: 'B2', ...dates })
  // The second batch in the list is B2: after the sale of four, 10 of B1 and 6 of B2 lie there.
  const { expiryId } = ask('ExpiryNo/ExpiryList', { skuId: 'water' })[1]
  const sellFour = (fields = {}) =>
    sell([line(4, 3, { detailId: 'x' })], { sysExpiryDetailList: [{ detailId: 'x', expiryId }], ...fields })
  const copiedId = sellFour()
  // Against those 16, counting 21 finds 5, which go to B3, and counting 11 loses 5, which come out
  // of B1.
  count(counted, 'water', found)
  expect(stock()).toEqual(lying)
  ask('Sale/WriteBack', { saleIds: copiedId })
  sellFour({ copiedId })
  expect(stock()).toEqual(lying)
  // The receipt of B1 is now replaced too, after the sale of B2, and the division among the
  // batches must come out the same.
  ask('Instorage/WriteBack', { instorageIds })
  receive(10, { expiryNo: 'B1', ...dates })
  expect(stock()).toEqual(lying)
  booksAreRight()
})

test('whoever hears no answer to what he chose is not asked again, and nothing comes back twice', () => {
  const { db, folder, userId, sell, line, count, stock } = counting()
  const saleIds = sell([line(10, 3)])
  count(20)
  const { token } = openSession(db, userId)
  // Both calls have the same tryId, so the second is the first one sent again: its 'ask' raises no
  // question, and the 10 are not added twice, which would make 40.
  const makeVoid = (afterCount: AfterCount) =>
    answer(db, folder, 'Sale/WriteBack', token, { saleIds, tryId: 'void' }, '', afterCount)
  makeVoid('moves')
  makeVoid('ask')
  expect(stock()).toEqual({ '': 30 })
})

test('what waited on the shelf when it was counted leaves now, unless it was gone; the question tells both', () => {
  const { ask, sell, line, count, stock, booksAreRight } = counting()
  // With outStatus 0 the goods are sold but still lie on the shelf.
  const waiting = [4, 6].map(pieces => sell([line(pieces, 3)], { outStatus: 0 }))
  count(25)
  const leave = (saleIds: string, answer?: AfterCount) => ask('Sale/BatchOutStorage', { saleIds }, answer)
  // For the first bill: 25 if the count stands, 25 - 4 = 21 if the goods leave now.
  const goods = [{ name: '矿泉水', unitName: '个', stands: 25, moves: 21 }]
  expect(() => leave(waiting[0]!, 'ask')).toThrow(
    expect.objectContaining({ asks: { counted: expect.objectContaining({ usual: 'moves', goods }) } }),
  )
  // No answer is given, and the usual one for goods that waited is 'moves', unlike the voids
  // above, where the count stands.
  leave(waiting[0]!)
  expect(stock()).toEqual({ '': 21 })
  // These 6 were gone when the shelf was counted, so 21 stay and not 15.
  leave(waiting[1]!, 'stands')
  expect(stock()).toEqual({ '': 21 })
  booksAreRight()
})

test('where both ends of a transfer were counted, the question tells what lies at which', () => {
  const { db, ask, productId, box, count, warehouseId, booksAreRight } = counting()
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '后仓' })
  const inWarehouseId = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseCode = '02'`)
  const line = { productId, skuId: 'water', productUnitId: box, transCount: 1 }
  const transIds = ask<string>('Trans/Save', {
    outWarehouseId: warehouseId,
    inWarehouseId,
    outStatus: 1,
    sysTransDetailList: [line],
  })
  count(17)
  count(12, 'water', {}, inWarehouseId)
  const named = { name: '矿泉水', unitName: '个' }
  // The box holds 12. Taking the transfer back would make 17 + 12 = 29 here and 12 - 12 = 0 there.
  const goods = [
    { ...named, place: '默认仓库', stands: 17, moves: 29 },
    { ...named, place: '后仓', stands: 12, moves: 0 },
  ]
  expect(() => ask('Trans/WriteBack', { transIds }, 'ask')).toThrow(
    expect.objectContaining({ asks: { counted: expect.objectContaining({ goods }) } }),
  )
  booksAreRight()
})

test('where the first count of new goods is made void, those of the next one cost their 进货价', () => {
  const { db, ask, productId, piece, warehouseId, count, found, booksAreRight } = counting()
  const enter = (fields: object) => ask('Product/Update', { productId, ...fields })
  enter({ unitList: [{ unitId: piece, isMain: 1, ratio: 1, buyPrice: 6, isNew: 1 }] })
  // Takes away the 30 at 2 yuan, so that a count is the first to bring goods in.
  enter({ initStockList: [{ skuId: 'water', warehouseId, initStock: 0, initPrice: 0 }] })
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '后仓' })
  const second = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseCode = '02'`)
  const invtakIds = count(20)
  const next = count(5, 'water', {}, second)
  ask('Invtak/WriteBack', { invtakIds })
  // With the count of 20 void, the one in the second warehouse comes first and takes the buying
  // price: 5 at 6 yuan are 30.
  expect(found(next)).toEqual([0, 30, 0])
  booksAreRight()
})

test('what a count found first costs its part of the box, also when an older bill is typed after that price has changed', () => {
  const { ask, productId, piece, box, warehouseId, receive, count, found, booksAreRight } = counting()
  const priceBox = (buyPrice: number) =>
    ask('Product/Update', {
      productId,
      unitList: [
        { unitId: piece, isMain: 1, ratio: 1, isNew: 1 },
        { unitId: box, isMain: 0, ratio: 12, buyPrice, isNew: 1 },
      ],
    })
  priceBox(25)
  ask('Product/Update', {
    productId,
    initStockList: [{ skuId: 'water', warehouseId, initStock: 0, initPrice: 0 }],
  })
  const counted = count(60)
  // A box of 12 costs 25, so 60 pieces cost 60 * 25 / 12 = 125.
  expect(found(counted)).toEqual([0, 125, 0])
  priceBox(30)
  receive(24)
  // 24 were there before the count, so it found 36, still at the old price of the box: 36 * 25 /
  // 12 = 75. The average of the receipt would give 72, the new price 90.
  expect(found(counted)).toEqual([24, 75, 0])
  booksAreRight()
})

test('goods that were counted before anybody entered them cost their 进货价, and their opening stock is no second one', () => {
  const { db, ask, piece, warehouseId, sell, line, count, stock, found, booksAreRight } = counting()
  ask('Product/Save', {
    productCode: 'SP2',
    productName: '礼盒',
    classId: ask('ProductClass/RootQuery').classId,
    unitList: [{ unitId: piece, isMain: 1, ratio: 1, salePrice: 20, buyPrice: 12 }],
    skuList: [{ skuId: 'gift', upStatus: 1 }],
  })
  const counted = count(100, 'gift')
  expect(found(counted)).toEqual([0, 1200, 0])
  const productId = db.value<string>(sql`SELECT productId FROM ProductSku WHERE skuId = 'gift'`)
  const gift = { productId, skuId: 'gift', productUnitId: piece }
  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 19)
  const instorageIds = ask<string>('Instorage/Save', {
    typeId: ask('StorageType/PageQuery', { storageType: 1 }).list[0].typeId,
    warehouseId,
    instorageDate: inDays(1),
    sysInstorageDetailList: [{ ...gift, inCount: 1, inPrice: 10 }],
  })
  const saleIds = sell([{ ...line(2, 20), ...gift }], { saleDate: inDays(-1) })
  // The sale lies before the count and leaves the books at -2, so 102 were found at 12 yuan, which
  // is 1224. The receipt dated tomorrow has no part in it.
  expect(found(counted)).toEqual([-2, 1224, 0])
  ask('Sale/WriteBack', { saleIds })
  ask('Instorage/WriteBack', { instorageIds })

  const enter = (initStock: number) =>
    ask('Product/Update', {
      productId,
      initStockList: [{ skuId: 'gift', warehouseId, initStock, initPrice: 10 }],
    })
  // Others are still being counted.
  ask('Warehouse/Update', { warehouseId, isLock: 1 })
  enter(100)
  // Opening stock comes before the count, so it explains the 100 that were found instead of adding
  // to them.
  expect([stock('gift'), found(counted)]).toEqual([{ '': 100 }, [100, 0, 0]])
  const { countedList } = ask('Product/SpuDetail', { productId, initStock: 1 })
  expect(countedList).toEqual([{ skuId: 'gift', warehouseId }])
  enter(90)
  // 10 more were counted than entered. They cost the 10 yuan of the opening stock, no longer the
  // buying price of 12, and make 100.
  expect([stock('gift'), found(counted)]).toEqual([{ '': 100 }, [90, 100, 0]])
  booksAreRight()
})
