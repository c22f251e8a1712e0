/*
 * Checks what becomes of stock when a bill is written, stocked or made void after its goods were
 * counted. Its goods may have moved before the count, so the counted figure stands, or they move
 * only now, so the figure changes. Tests work through the same requests as the app: a first call
 * with 'ask' may raise a question, and a later one carries the answer. The helper asked tries both
 * answers from one starting point and undoes each, so a story is set up once and its last act runs
 * several times.
 */
import { expect, test } from 'vitest'
import type { AfterCount } from '../action.ts'
import { checkBooks } from '../books.ts'
import { shop as shopWithGoods } from '../documents/testShop.ts'
import { Question, Refusal } from '../refusal.ts'
import { sql } from '../sql.ts'
import { undone } from '../testing.ts'

/** 30 bottles lie there and are sold, bought and counted. */
function shop() {
  const at = shopWithGoods()
  const { db, ask, bill, line, productId, piece, warehouseId } = at
  const classId = db.value<string>(sql`SELECT classId FROM ClassNode WHERE tree = 'Supplier'`)
  const supplierId = ask<string>('Supplier/Save', { supplierName: '泉水厂', classId })
  const goods = { productId, skuId: 'water', productUnitId: piece }
  // The fields come last and override the bill: outStatus 0 makes the sale wait, and copiedId
  // names the bill it was copied from.
  const sell = (pieces: number, fields = {}, answer?: AfterCount) =>
    ask<string>('Sale/Save', { ...bill, sysSaleDetailList: [line(pieces, 3)], ...fields }, answer)
  // Comes in at once unless the fields set inStatus to 0. A list given in the fields replaces the
  // one made from buyCount.
  const buy = (buyCount: number, fields = {}, answer?: AfterCount) => {
    const sysBuyDetailList = [{ ...goods, buyCount, buyPrice: 2 }]
    const { accountId } = bill
    return ask<string>(
      'Buy/Save',
      { supplierId, warehouseId, accountId, inStatus: 1, sysBuyDetailList, ...fields },
      answer,
    )
  }
  // Takes what lies there, not the difference. The moment of counting is fetched first and sent
  // along, since it decides which movements the count knew of; editStatus 0 leaves it a draft.
  const count = (realCount: number, fields = {}) => {
    const [{ countedAt }] = ask('Invtak/BookList', { warehouseId, skuIds: ['water'] })
    const sysInvtakDetailList = [{ ...goods, countedAt, realCount }]
    return ask<string>('Invtak/Save', { warehouseId, editStatus: 1, sysInvtakDetailList, ...fields })
  }
  const makeVoid = (saleIds: string, answer?: AfterCount) => ask('Sale/WriteBack', { saleIds }, answer)
  /** A sale of 10 that should have been one of 4, found after a count. */
  function wrongSale() {
    // The books say 20 after the sale, and the count finds 26. Once the sale is void and the count
    // stands, 26 remain, so the count now misses 4 of 30: just what the right sale would have
    // taken.
    const saleId = sell(10, { saleCode: 'XS1' })
    count(26)
    makeVoid(saleId, 'stands')
    return saleId
  }
  const stock = () => db.value(sql`SELECT realCount / 1e4 FROM Stock`)
  /** What is asked, if anything, and what lies there once a count that is open is finished, after each answer. */
  function asked(act: (answer: AfterCount) => unknown, finish = () => {}) {
    // What is thrown comes back as a value here, and nothing stays booked, so the answers below
    // start from the same stock.
    const question = undone(db, () => act('ask'))
    // Without a question usual and both names stay undefined, which is what the stories expect
    // where nobody is asked.
    const { usual, instead, copy } = (
      question instanceof Question ? (question.asks as { counted: object }).counted : {}
    ) as Record<string, string | undefined>
    // The look happens before everything is undone, so the figure has to be carried out in a
    // variable. The books are checked in the same moment, for either answer.
    const after = (answer: AfterCount) => {
      let lies = 0
      const look = () => {
        finish()
        lies = stock()
        expect(checkBooks(db)).toEqual([])
      }
      // A refusal would be handed back rather than thrown, and the test would go on with 0 pieces.
      expect(undone(db, () => act(answer), '', look)).not.toBeInstanceOf(Refusal)
      return lies
    }
    // A bill either takes the place of a void one (instead), or is itself the copy that took it
    // (copy).
    return { usual, names: instead ?? copy, stands: after('stands'), moves: after('moves') }
  }
  return { ...at, sell, buy, count, makeVoid, wrongSale, stock, asked }
}
type Shop = ReturnType<typeof shop>

// The sale of 10 leaves 20 of 30 before the count. Only what belongs before that moment changes
// the books it is compared with: a sale that never moved anything gives 30, and a purchase of 7
// dated earlier gives 27.
test.each<[what: string, happens: (shop: Shop, sold: string) => unknown, books: number]>([
  ['what had left before', () => {}, 20],
  ['nothing of what leaves later', ({ sell }) => sell(4), 20],
  ['nothing of what waits', ({ sell }) => sell(4, { outStatus: 0 }), 20],
  ['nothing of goods that come back later', ({ makeVoid }, sold) => makeVoid(sold, 'moves'), 20],
  ['that a wrong bill had moved nothing', ({ makeVoid }, sold) => makeVoid(sold, 'stands'), 30],
  ['what had come in and is typed later', ({ buy }) => buy(7, { buyDate: '2026-05-01T10:00:00' }), 27],
])('a count knows %s', (_, happens, books) => {
  const at = shop()
  const sold = at.sell(10)
  // A draft, so the books of that moment can still be looked at after something else has happened.
  const invtakId = at.count(20, { editStatus: 0 })
  happens(at, sold)
  expect(at.ask('Invtak/Detail', { invtakId }).sysInvtakDetailList[0].currentCount).toBe(books)
})

test('wherever its goods are picked, the app learns that some may have left with a void bill of the same store', () => {
  const { db, ask, productId, warehouseId: stockQueryWarehouseId, wrongSale, sell, stock } = shop()
  const told = () => [
    ask('Product/SpuDetail', { productId, stockQueryWarehouseId }).sysProductSkuList[0].mayHaveLeft,
    ask('Product/PageQuerySKU', { querySkuIdStrs: 'water', stockQueryWarehouseId }).list[0].mayHaveLeft,
  ]
  expect(told()).toEqual([false, false])
  const docId = wrongSale()
  expect(told()).toEqual([true, true])
  ask('Branch/Save', { branchCode: '2', branchName: '分店' })
  // Moves only the bill to the other store, while the goods and the warehouse stay the same.
  db.run(sql`UPDATE Doc SET branchId = (SELECT branchId FROM Branch WHERE isMain = 0) WHERE docId = ${docId}`)
  expect(told()).toEqual([false, false])
  // Going through with 'ask' proves that there was no question: the 4 simply leave the 26.
  sell(4, {}, 'ask')
  expect(stock()).toBe(22)
})

const [stands, moves] = ['stands', 'moves'] as const
/**
 * Where nobody is asked, the answer given makes no difference, so stands and moves are equal in
 * these stories.
 */
const nothing = { usual: undefined, names: undefined }
type Answer = AfterCount | undefined

/** What is done at last, after all that happened before. */
type Story = (shop: Shop) => (answer: Answer) => unknown

// The outer function prepares, and the one it returns is the act in question. In the first story
// 26 were counted: if the 4 had left before, 26 stay, otherwise 22 do. usual is the answer that is
// suggested. In the last story the counts found 20 and then lost 11; the 9 that are left are less
// than half of the 20 bought, so these just come in and make 59.
test.each<[what: string, story: Story, expected: object]>([
  [
    'a sale like the void one may take its place',
    ({ wrongSale, sell }) => (wrongSale(), answer => sell(4, {}, answer)),
    { usual: moves, names: 'XS1', stands: 26, moves: 22 },
  ],
  [
    'a copy of it mostly does, days later as well',
    ({ db, wrongSale, sell }) => {
      const copiedId = wrongSale()
      // Sets the void back in time. A sale that names the bill as its source is still asked about,
      // while one that doesn't is no longer asked after a week.
      db.run(sql`UPDATE Doc SET voidTime = '2026-01-01T10:00:00' WHERE docId = ${copiedId}`)
      return answer => sell(4, { copiedId }, answer)
    },
    { usual: stands, names: 'XS1', stands: 26, moves: 22 },
  ],
  [
    '… also where another one was said to',
    ({ wrongSale, sell }) => {
      const copiedId = wrongSale()
      sell(4, {}, stands)
      return answer => sell(4, { copiedId }, answer)
    },
    { usual: stands, names: 'XS1', stands: 26, moves: 22 },
  ],
  [
    '… but nobody is asked about a third',
    ({ wrongSale, sell }) => {
      const copiedId = wrongSale()
      // This sale doesn't say what it was copied from, so the copy after it may still claim the
      // place. When both have done so, a third sale just leaves: 26 less 4.
      sell(4, {}, stands)
      sell(4, { copiedId }, stands)
      return answer => sell(4, { copiedId }, answer)
    },
    { ...nothing, stands: 22, moves: 22 },
  ],
  [
    'a copy is asked about a count that came after the void, too',
    ({ sell, makeVoid, count }) => {
      const copiedId = sell(10, { saleCode: 'XS1' })
      // Nobody has counted yet, so the 10 come back without a question and 30 lie there. The count
      // then misses 4, which the copy may explain.
      makeVoid(copiedId)
      count(26)
      return answer => sell(4, { copiedId }, answer)
    },
    { usual: stands, names: 'XS1', stands: 26, moves: 22 },
  ],
  [
    'once a sale took the place, no other is asked',
    ({ wrongSale, sell }) => (wrongSale(), sell(4, {}, stands), answer => sell(4, {}, answer)),
    { ...nothing, stands: 22, moves: 22 },
  ],
  [
    'nor is the fourth that might have',
    ({ wrongSale, sell }) => {
      wrongSale()
      // Each of the three leaves now, so 23 remain and the place is still untaken. Even so the
      // fourth sale is not asked and brings it to 19.
      for (const pieces of [1, 1, 1]) sell(pieces, {}, moves)
      return answer => sell(4, {}, answer)
    },
    { ...nothing, stands: 19, moves: 19 },
  ],
  [
    'nor any after a week',
    ({ db, wrongSale, sell }) => {
      db.run(sql`UPDATE Doc SET voidTime = '2026-01-01T10:00:00' WHERE docId = ${wrongSale()}`)
      return answer => sell(4, {}, answer)
    },
    { ...nothing, stands: 22, moves: 22 },
  ],
  [
    'nor any at the till, where goods came back or nobody had counted',
    ({ sell, count, makeVoid }) => {
      makeVoid(sell(3))
      const sold = sell(10)
      count(20)
      // The goods came back after the count, which makes 30. There is no gap that another sale
      // could explain.
      makeVoid(sold, moves)
      return answer => sell(4, {}, answer)
    },
    { ...nothing, stands: 26, moves: 26 },
  ],
  [
    'what waited in its place had left, and nobody is asked twice',
    ({ ask, wrongSale, sell }) => {
      wrongSale()
      // The answer is given while the sale waits and is kept with its movements as the time they
      // moved. Stocking it finds that time and takes nothing more from the 26.
      const saleIds = sell(4, { outStatus: 0 }, stands)
      return answer => ask('Sale/BatchOutStorage', { saleIds }, answer)
    },
    { ...nothing, stands: 26, moves: 26 },
  ],
  [
    '… nor is anybody where it is void and copied, but once',
    ({ wrongSale, sell, makeVoid }) => {
      wrongSale()
      const copiedId = sell(4, { outStatus: 0, saleCode: 'XS2' }, stands)
      // Passes with 'ask' because what waited in another's place had not left the shelf since the
      // count. Its copy is asked once more, and about XS2 rather than XS1.
      makeVoid(copiedId, 'ask')
      return answer => sell(4, { copiedId }, answer)
    },
    { usual: stands, names: 'XS2', stands: 26, moves: 22 },
  ],
  [
    'who gave the wrong answer makes that bill void, too, and is asked again about its copy',
    ({ wrongSale, sell, makeVoid }) => {
      const copiedId = sell(4, { copiedId: wrongSale() }, moves)
      // 22 become 26 again. The question names XS1, the first wrong bill, and no longer suggests
      // that the goods had left before.
      makeVoid(copiedId)
      return answer => sell(4, { copiedId }, answer)
    },
    { usual: moves, names: 'XS1', stands: 26, moves: 22 },
  ],
  [
    'what was copied before is named when the wrong bill is made void',
    ({ sell, count, makeVoid }) => {
      const copiedId = sell(10)
      count(26)
      // Its source isn't void yet, so nothing is asked and 4 leave the 26.
      sell(4, { copiedId, saleCode: 'XS2' }, 'ask')
      // Making the wrong bill void may also move its copy to before the count, which needs an
      // answer of its own, 'copied', in place of 'stands'. Then 26 stay; otherwise the 10 come
      // back on top of 22.
      return answer => makeVoid(copiedId, answer === stands ? 'copied' : answer)
    },
    { usual: stands, names: 'XS2', stands: 26, moves: 32 },
  ],
  [
    '… also where the copy still waits',
    ({ sell, count, makeVoid }) => {
      const copiedId = sell(10)
      count(26)
      // The copy is only held back and hasn't left, so without moving it the void brings 26 + 10 =
      // 36.
      sell(4, { copiedId, saleCode: 'XS2', outStatus: 0 }, 'ask')
      return answer => makeVoid(copiedId, answer === stands ? 'copied' : answer)
    },
    { usual: stands, names: 'XS2', stands: 26, moves: 36 },
  ],
  [
    '… but not where the wrong bill has moved nothing: what left with its copy is gone',
    ({ sell, count, makeVoid }) => {
      // Held back but never gone, so its void returns nothing and can't date the copy: 30 less 4
      // stay, whatever the answer.
      const copiedId = sell(10, { outStatus: 0 })
      count(30)
      sell(4, { copiedId }, 'ask')
      return answer => makeVoid(copiedId, answer)
    },
    { ...nothing, stands: 26, moves: 26 },
  ],
  [
    'a purchase whose goods the last count found',
    ({ count, buy }) => (count(50), answer => buy(20, {}, answer)),
    { usual: stands, names: undefined, stands: 50, moves: 70 },
  ],
  [
    '… also where it waited',
    ({ ask, count, buy }) => {
      // The 20 wait while 50 are counted, 20 more than the books know. That they were already on
      // the shelf is therefore suggested.
      const buyIds = buy(20, { inStatus: 0 })
      count(50)
      return answer => ask('Buy/BatchInStorage', { buyIds }, answer)
    },
    { usual: stands, names: undefined, stands: 50, moves: 70 },
  ],
  [
    '… and there in any case: other goods may have been missing when it was counted',
    ({ ask, count, buy }) => {
      const buyIds = buy(20, { inStatus: 0 })
      // The count found no surplus, yet the purchase is still asked about. If its 20 had been
      // there, 20 others were missing, and 30 stand.
      count(30)
      return answer => ask('Buy/BatchInStorage', { buyIds }, answer)
    },
    { usual: moves, names: undefined, stands: 30, moves: 50 },
  ],
  [
    'after one of them came in only now, the next mostly does',
    ({ count, buy }) => (count(50), buy(20, {}, moves), answer => buy(20, {}, answer)),
    { usual: moves, names: undefined, stands: 70, moves: 90 },
  ],
  [
    '… and who gave the wrong answer, makes it void and copies it is asked again',
    ({ ask, count, buy }) => {
      count(50)
      const copiedId = buy(20, {}, moves)
      // 70 fall back to 50, and what the count found is free again to be explained by the copy.
      ask('Buy/WriteBack', { buyIds: copiedId })
      return answer => buy(20, { copiedId }, answer)
    },
    { usual: stands, names: undefined, stands: 50, moves: 70 },
  ],
  [
    'nobody is asked about a purchase of which counts found less than half, or lost it again',
    ({ count, buy }) => (count(50), count(39), answer => buy(20, {}, answer)),
    { ...nothing, stands: 59, moves: 59 },
  ],
])('%s', (_, story, expected) => {
  const at = shop()
  expect(at.asked(story(at))).toEqual(expected)
})

test('a bill from the wrong warehouse was copied first: the copy had left before the count of its own', () => {
  const { db, ask, productId, warehouseId, sell, count, makeVoid } = shop()
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '地下室' })
  const cellar = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseCode = '02'`)
  const initStockList = [warehouseId, cellar].map(warehouseId => ({
    skuId: 'water',
    warehouseId,
    initStock: 30,
    initPrice: 2,
  }))
  // Gives both warehouses 30 pieces, so either one can show what a bill changes there.
  ask('Product/Update', { productId, initStockList })
  const here = () => db.value(sql`SELECT realCount / 1e4 FROM Stock WHERE warehouseId = ${warehouseId}`)
  const copiedId = sell(10, { warehouseId: cellar })
  count(20)
  sell(10, { copiedId, saleCode: 'XS2' }, 'ask')
  // The goods are empty because nobody has counted in the cellar, where the wrong bill took its
  // 10. What has to be settled is only the time of the copy here.
  expect(undone(db, () => makeVoid(copiedId, 'ask'))).toMatchObject({
    asks: { counted: { copy: 'XS2', goods: [] } },
  })
  // With this answer the copy has left after the count of 20, so 10 remain here; it is undone to
  // try the other one.
  undone(
    db,
    () => makeVoid(copiedId, moves),
    '',
    () => expect(here()).toBe(10),
  )
  // The copy gets the time of the wrong bill, which lies before the count. The count of 20 then
  // already knows of it.
  makeVoid(copiedId, 'copied')
  expect(here()).toBe(20)
  expect(checkBooks(db)).toEqual([])
})

test('of a purchase only what a count has found may have come before it: its other goods come in now', () => {
  const { db, ask, piece, warehouseId, count, buy } = shop()
  const { classId } = ask('ProductClass/RootQuery')
  const productId = ask<string>('Product/Save', {
    productCode: 'SP2',
    productName: '食用油',
    classId,
    skuList: [{ skuId: 'oil', upStatus: 1 }],
    unitList: [{ unitId: piece, isMain: 1, ratio: 1, buyPrice: 50 }],
    initStockList: [{ skuId: 'oil', warehouseId, initStock: 30, initPrice: 50 }],
  })
  count(50)
  const water = {
    productId: db.value(sql`SELECT productId FROM ProductSku WHERE skuId = 'water'`),
    skuId: 'water',
  }
  // Both goods stand on one bill, so a single answer must treat them differently. The 0 passed to
  // buy below plays no part, as this list replaces its own.
  const sysBuyDetailList = [water, { productId, skuId: 'oil' }].map(goods => ({
    ...goods,
    productUnitId: piece,
    buyCount: 20,
    buyPrice: 2,
  }))
  expect(undone(db, () => buy(0, { sysBuyDetailList }, 'ask'))).toMatchObject({
    asks: { counted: { goods: [{ name: '矿泉水', stands: 50, moves: 70 }] } },
  })
  // The water stays at the 50 counted, while 20 of the oil join the 30, because no count of it
  // could have known them.
  buy(0, { sysBuyDetailList }, stands)
  expect(db.all(sql`SELECT skuId, realCount / 1e4 AS lies FROM Stock ORDER BY skuId`)).toEqual([
    { skuId: 'oil', lies: 50 },
    { skuId: 'water', lies: 50 },
  ])
  expect(checkBooks(db)).toEqual([])
})

test('what had left with a wrong bill does not lack where the right one waits, and is not held back from others', () => {
  const { ask, sell, count, makeVoid, stock } = shop()
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 1 })
  const copiedId = sell(30)
  count(0)
  makeVoid(copiedId, stands)
  const waits = (answer: AfterCount) => sell(30, { copiedId, outStatus: 0 }, answer)
  // After the void the count of 0 stands. A waiting sale that moves later would need 30 pieces
  // that aren't there, so it is refused.
  expect(() => waits(moves)).toThrow('库存不足')
  // The inner call comes first and holds nothing back, as its goods are taken to have left
  // already. Stocking it then raises neither a question nor a shortage.
  ask('Sale/BatchOutStorage', { saleIds: waits(stands) }, 'ask')
  expect(stock()).toBe(0)
})

test('goods that a count brought into the books are bought for the first time afterwards, and nobody is asked', () => {
  const { ask, warehouseId, productId, count, buy, stock } = shop()
  ask('Product/Update', {
    productId,
    initStockList: [{ skuId: 'water', warehouseId, initStock: 0, initPrice: 0 }],
  })
  // Count and purchase are the same as in the story that does ask, but there 30 pieces lay in the
  // books before. Here all 50 come from the count, so the 20 are simply added.
  count(50)
  buy(20, {}, 'ask')
  expect(stock()).toBe(70)
})

test.each<[what: string, begin: (shop: Shop) => (answer: Answer) => unknown, expected: object]>([
  [
    'a sale that is made void',
    ({ sell, makeVoid }) => {
      const sold = sell(10)
      return answer => makeVoid(sold, answer)
    },
    { usual: stands, stands: 20, moves: 30 },
  ],
  [
    'a sale that waited',
    ({ ask, sell }) => {
      const saleIds = sell(10, { outStatus: 0 })
      return answer => ask('Sale/BatchOutStorage', { saleIds }, answer)
    },
    { usual: moves, stands: 20, moves: 10 },
  ],
])('while a count is open as a draft, the same is asked: %s', (_, begin, expected) => {
  const at = shop()
  const act = begin(at)
  // Has to come between the preparation and the act: the count must know the first and not the
  // second.
  const invtakId = at.count(20, { editStatus: 0, invtakCode: 'PD1' })
  const draftCode = 'PD1'
  // The moment is read back from the draft, so finishing it later still compares with the books of
  // that time.
  const { countedAt } = at.ask('Invtak/Detail', { invtakId }).sysInvtakDetailList[0]
  const { productId, piece: productUnitId, warehouseId } = at
  const line = { productId, skuId: 'water', productUnitId, countedAt, realCount: 20 }
  // Runs after each answer and before it is undone, so the draft is open again for the next one.
  const finish = () =>
    at.ask('Invtak/Save', { warehouseId, invtakId, draftCode, editStatus: 1, sysInvtakDetailList: [line] })
  const question = undone(at.db, () => act('ask')) as Question
  const { goods } = (question.asks as { counted: { goods: object[] } }).counted
  const told = at.asked(act, finish)
  expect(told).toMatchObject(expected)
  // What the question foretells has to be what lies there once the draft is finished. For the sale
  // made void that is 20 if the count stands, and 30 if the 10 come back now.
  expect(goods).toMatchObject([{ stands: told.stands, moves: told.moves }])
})
