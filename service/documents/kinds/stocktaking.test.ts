/*
 * Checks stocktaking through the same actions that clients call, from saved drafts to finished and
 * voided counts. Every test builds a fresh shop with counting(), saves counts through its helpers
 * and compares stock, serial numbers and the stored differences. Most end by asking checkBooks for
 * an empty list of errors, so a count that shows the right stock but leaves the books inconsistent
 * still fails. Within a test the steps build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { checkBooks } from '../../books.ts'
import { sql } from '../../sql.ts'
import { shop } from '../testShop.ts'

/** A shop whose 30 bottles, bought at 2 yuan, are counted. */
function counting() {
  // The helpers below share this one shop. They are returned together with its own members, which
  // is why tests can also use sell, line and box.
  const at = shop()
  const { db, ask, productId, piece, warehouseId } = at
  const line = (realCount: number, fields = {}) => ({
    productId,
    skuId: 'water',
    productUnitId: piece,
    currentCount: 30,
    realCount,
    ...fields,
  })
  // Gives each count a code of its own. It goes up even when a test passes its own invtakCode,
  // because the default is evaluated before the fields override it.
  let number = 0
  const count = (sysInvtakDetailList: object[], fields = {}) =>
    ask<string>('Invtak/Save', {
      warehouseId,
      editStatus: 1,
      invtakCode: `PD${++number}`,
      sysInvtakDetailList,
      ...fields,
    })
  /** What a phone keeps of the moment in which it counts. */
  const books = () => {
    // The booked amount comes back as realCount but is sent as currentCount, so it is renamed
    // here. Spread into a line, the result replaces the default of 30.
    const [{ realCount, countedAt }] = ask('Invtak/BookList', { warehouseId, skuIds: ['water'] })
    return { currentCount: realCount, countedAt }
  }
  const stock = () => ask('Stock/PageQuery').list[0].realCount
  const detail = (invtakId: string) => ask('Invtak/Detail', { invtakId, isQuerySerialAndExpiry: 1 })
  /** Goods come in with numbers and a batch of their own. */
  const receive = (serialNoArray: string[], expiryNo: string) =>
    ask('Instorage/Save', {
      warehouseId,
      typeId: ask('StorageType/PageQuery', { storageType: 1 }).list[0].typeId,
      sysInstorageDetailList: [
        line(0, { inCount: serialNoArray.length, inPrice: 2, serialNoArray, detailId: 'x' }),
      ],
      sysExpiryDetailList: [{ detailId: 'x', expiryNo, productDate: '2026-05-01', validDayNum: 30 }],
    })
  const serials = () => ask('SerialNo/SeriList', { status: 1, skuId: 'water', warehouseId })
  const booksAreRight = () => expect(checkBooks(db)).toEqual([])
  return { ...at, books, count, counted: line, stock, detail, receive, serials, booksAreRight }
}

test('lost and found goods have their value, batch and numbers, in a draft as in the books, until the count is void', () => {
  const { ask, count, counted, stock, detail, receive, serials, warehouseId, booksAreRight } = counting()
  receive(['A1', 'A2', 'A3'], 'B1')
  const [lost] = serials()
  const [batch] = ask('ExpiryNo/ExpiryList', { skuId: 'water', stockQueryWarehouseId: warehouseId })
  const { expiryId, expiryNo } = batch
  const loss = counted(32, {
    currentCount: 33,
    lostSerialid: [lost.serialId],
    lostExpiry: [{ expiryId, expiryNo, count: 1 }],
  })
  const draft = count([loss], { editStatus: 0 })
  // A draft moves nothing: the 30 bottles and the 3 received are all still there.
  expect([stock(), serials().length]).toEqual([33, 3])
  const told = {
    currentCount: 33,
    realCount: 32,
    lostCount: 1,
    surplusCount: 0,
    lostExpiryNo: 'B1',
    lostSerialNoString: lost.serialNo,
    lostSerialNo: JSON.stringify([lost.serialId]),
    lostExpiry: JSON.stringify([{ expiryId, expiryNo, count: 1 }]),
  }
  expect(detail(draft)).toMatchObject({
    editStatus: 0,
    invtakStatus: 1,
    lostAmt: 0,
    sysInvtakDetailList: [told],
  })
  // Finishing with the draft's id keeps the same document. Only now does the loss get a value: 1
  // bottle at 2 yuan.
  const lossId = count([loss], { invtakId: draft })
  expect(lossId).toBe(draft)
  expect(detail(draft)).toMatchObject({
    editStatus: 1,
    lostAmt: 2,
    surplusAmt: 0,
    sysInvtakDetailList: [{ ...told, lostAmt: 2 }],
  })

  // From 32 to 34 is a surplus of 2, worth 4 yuan. One number is new and the other is the one just
  // lost, so 2 numbers become 4.
  const gainId = count([counted(34, { currentCount: 32, surplusSerialno: ['N1', lost.serialNo] })])
  expect([stock(), serials().length]).toEqual([34, 4])
  expect(detail(gainId)).toMatchObject({
    surplusAmt: 4,
    lostAmt: 0,
    sysInvtakDetailList: [{ surplusCount: 2, surplusSerialNoString: `N1,${lost.serialNo}` }],
  })
  // The gain put the lost number back in stock, so the loss cannot be voided while the gain
  // stands. The loop below therefore voids the newer count first, which takes stock from 34 to 32
  // and then to 33.
  expect(() => ask('Invtak/WriteBack', { invtakIds: lossId })).toThrow('已有后续单据')
  for (const invtakIds of [gainId, lossId]) ask('Invtak/WriteBack', { invtakIds })
  expect([stock(), serials().length]).toEqual([33, 3])
  expect(detail(lossId)).toMatchObject({ isWriteBack: 1, lostAmt: 2 })
  booksAreRight()
})

test('less may lie there than is promised, but no more is lost than there is, and no number that was sold', () => {
  const { count, counted, stock, receive, serials, sell, line, booksAreRight } = counting()
  receive(['A1'], 'B1')
  // Not stocked out yet, so these 20 are promised but still among the 31. Counting only 5 is
  // accepted all the same.
  sell([line(20, 3)], { outStatus: 0 })
  count([counted(5, { currentCount: 31 })])
  expect(stock()).toBe(5)
  // This would lose 6 where the books hold 5.
  expect(() => count([counted(0, { currentCount: 6 })])).toThrow('盘亏数量超出现有库存或所选批次：矿泉水')
  const [{ serialId }] = serials()
  count([counted(30, { currentCount: 5 })])
  sell([line(1, 3, { serialIdArray: [serialId] })])
  // By quantity alone 2 could be lost from 29; the refusal comes from the number, which left with
  // the sale above.
  expect(() => count([counted(28, { currentCount: 30, lostSerialid: [serialId] })])).toThrow('不在库中')
  expect(stock()).toBe(29)
  booksAreRight()
})

test('goods that two phones count are put right once, and neither writes over the other’s draft', () => {
  const { ask, books, count, counted, stock, detail, booksAreRight } = counting()
  // Both phones read 30 before either has saved, so each carries the same booked amount into its
  // count.
  const [morning, noon] = [books(), books()]
  const draftCode = 'PD1'
  const invtakId = count([counted(28, noon)], { editStatus: 0, invtakCode: draftCode })
  // This count books the loss of 2. The noon count found the same 28 and must not take them off
  // again.
  const other = count([counted(28, morning)])
  expect(stock()).toBe(28)
  // Names the draft by its id and by the code it had when the phone opened it, while saving it
  // under a new code.
  const onPhone = { invtakId, draftCode, formId: 'phone', editStatus: 0, invtakCode: 'PD8' }
  count([counted(28, noon)], onPhone)
  // The reply was lost, and the phone that sent it goes on counting.
  count([counted(29, noon)], onPhone)
  // The draft now bears PD8, so a save that still names PD1 becomes a document of its own instead
  // of overwriting it.
  const own = [count([counted(26, noon)], { invtakId, draftCode })]
  expect(stock()).toBe(26)
  // PD8 matches, so this one finishes the draft itself: 26 booked, 27 found, a surplus of 1.
  count([counted(27, noon)], { invtakId, draftCode: 'PD8' })
  expect(stock()).toBe(27)
  expect(detail(invtakId).sysInvtakDetailList).toMatchObject([{ currentCount: 26, surplusCount: 1 }])
  // The draft is finished by now, so the same id and code lead to another document.
  own.push(count([counted(25, noon)], { invtakId, draftCode: 'PD8' }))
  expect(stock()).toBe(25)

  // What the older counts had put right, the newer one does once they are void.
  for (const invtakIds of [other, ...own]) ask('Invtak/WriteBack', { invtakIds })
  // With the other three void, the remaining count is held against the original 30 and loses 3 by
  // itself.
  expect(stock()).toBe(27)
  expect(detail(invtakId).sysInvtakDetailList).toMatchObject([{ currentCount: 30, lostCount: 3 }])
  booksAreRight()
})

test('a sale of the day before that is typed while a draft waits is known to the draft when it is opened again', () => {
  const { books, count, counted, stock, detail, receive, serials, sell, line, booksAreRight } = counting()
  receive(['A1', 'A2', 'A3'], 'B1')
  const [first, second] = serials()
  const evening = counted(31, { ...books(), lostSerialid: [first.serialId, second.serialId] })
  const draft = count([evening], { editStatus: 0 })
  // 86,400,000 milliseconds are one day, so the sale is dated before the draft's count although it
  // is entered after it.
  const saleDate = new Date(Date.now() - 86_400_000).toISOString().slice(0, 19)
  sell([line(1, 3, { serialIdArray: [first.serialId] })], { saleDate })
  // The 33 at the time of counting become 32 once the earlier sale is known, so only 1 of the 2
  // losses is left.
  expect(detail(draft).sysInvtakDetailList).toMatchObject([{ currentCount: 32, realCount: 31, lostCount: 1 }])
  // Two numbers are still named for a loss of one bottle, so finishing is refused until the sold
  // number is dropped.
  expect(() => count([evening], { invtakId: draft })).toThrow('序列号数量与数量不一致')
  count([{ ...evening, lostSerialid: [second.serialId] }], { invtakId: draft })
  expect([stock(), serials().length]).toEqual([31, 1])
  booksAreRight()
})

test('last evening’s count, typed after this morning’s first sale, is held against last evening’s books', () => {
  const { db, ask, warehouseId, count, counted, stock, sell, line, booksAreRight } = counting()
  // toISOString writes UTC, so 8 hours are added to get the wall clock of UTC+8.
  const hoursAgo = (hours: number) =>
    new Date(Date.now() + (8 - hours) * 3_600_000).toISOString().slice(0, 19)
  // The opening stock must be older than the count's date, or the books of 12 hours ago would not
  // hold the 30 bottles.
  db.run(sql`UPDATE StockMove SET movedAt = ${hoursAgo(48)}`)
  const invtakDate = hoursAgo(12)
  sell([line(2, 3)])
  const [{ realCount, countedAt }] = ask('Invtak/BookList', { warehouseId, skuIds: ['water'], invtakDate })
  expect([realCount, countedAt]).toEqual([30, invtakDate])
  // One bottle is missing against last evening's 30. Today's sale of 2 stays untouched, so 30 - 2
  // - 1 leaves 27.
  count([counted(29, { currentCount: realCount, countedAt })], { invtakDate })
  expect(stock()).toBe(27)
  booksAreRight()
})

test('who counts on after a save without an answer loses nothing, and finds and loses no goods twice', () => {
  const { ask, books, count, counted, stock, detail, booksAreRight } = counting()
  const form = { formId: 'a', invtakCode: 'PD70' }
  const morning = counted(28, books())
  const draft = count([morning], { ...form, editStatus: 0 })
  // The same formId finds the draft again, so the repeated line replaces the first and is not
  // added to it: 28 + 1 make the 29 below.
  expect(count([morning, counted(1, { ...books(), currentCount: 1 })], { ...form, editStatus: 0 })).toBe(
    draft,
  )
  expect(detail(draft).productCount).toBe(29)
  expect(count([morning], form)).toBe(draft)
  expect(stock()).toBe(28)

  // All of it was finished, though nobody said so: the line as it stands changes nothing any more.
  const more = count([morning], { ...form, remark: '又盘了一遍' })
  expect(more).not.toBe(draft)
  expect([stock(), detail(more).invtakStatus]).toEqual([28, 0])
  // Once the first count is void, the second takes over its loss of 2: stock stays at 28 and the
  // status turns to 1.
  ask('Invtak/WriteBack', { invtakIds: draft })
  expect([stock(), detail(more).invtakStatus]).toEqual([28, 1])
  count([counted(27, books())], form)
  expect(stock()).toBe(27)
  booksAreRight()
})

test('a whole warehouse is counted at once', () => {
  const { ask, count, counted } = counting()
  // Every line finds the 30 that are booked, so this is about the number of lines, not about
  // differences.
  const everything = Array.from({ length: 3000 }, () => counted(30))
  expect(ask('Invtak/Detail', { invtakId: count(everything) }).sysInvtakDetailList).toHaveLength(3000)
})

test('31 bottles told as boxes of 12 are still 31', () => {
  const { count, counted, stock, box, booksAreRight } = counting()
  count([counted(31)])
  // 2.5833 boxes are 30.9996 bottles, a rounded way to say 31. Taken literally, the loss would
  // leave 24.0004 instead of the 24 bottles in 2 boxes.
  count([counted(2, { productUnitId: box, currentCount: 2.5833 })])
  expect(stock()).toBe(24)
  booksAreRight()
})

test('drafts are found and deleted by their own store; a finished count is only made void', () => {
  const { db, ask, count, counted, stock } = counting()
  const draft = count([counted(28)], { editStatus: 0 })
  const done = count([counted(30)])
  const listed = (asked = {}) => ask('Invtak/PageQuery', asked).list.map((doc: any) => doc.invtakId) // eslint-disable-line @typescript-eslint/no-explicit-any
  expect([listed({ editStatus: 0 }), listed({ editStatus: 1 }), listed().length]).toEqual([
    [draft],
    [done],
    2,
  ])
  expect(ask('Invtak/PageQuery', { editStatus: 1 }).list).toMatchObject([{ invtakStatus: 0 }])
  expect(() => ask('Invtak/Remove', { invtakIds: done })).toThrow('不可删除')
  expect(() => ask('Invtak/WriteBack', { invtakIds: draft })).toThrow('请直接删除')
  const { branchId } = db.one(sql`SELECT branchId FROM Doc WHERE docId = ${draft}`)!
  db.run(
    sql`INSERT INTO Branch (branchId, companyId, branchCode, branchName) SELECT 'far', companyId, '02', '分店'
      FROM Company`,
  )
  // Moves every document to the other store while the user stays in his own, so removing, voiding
  // and saving over a draft are each refused.
  db.run(sql`UPDATE Doc SET branchId = 'far'`)
  expect(() => ask('Invtak/Remove', { invtakIds: draft })).toThrow('不支持跨店')
  expect(() => ask('Invtak/WriteBack', { invtakIds: done })).toThrow('不支持跨店')
  expect(() => count([counted(1)], { invtakId: draft })).toThrow('不支持跨店')
  // Back in its own store the draft can be removed. It never moved stock, so 30 remain.
  db.run(sql`UPDATE Doc SET branchId = ${branchId}`)
  ask('Invtak/Remove', { invtakIds: draft })
  expect(listed()).toEqual([done])
  expect(stock()).toBe(30)
})
