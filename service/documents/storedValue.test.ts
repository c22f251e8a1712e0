/*
 * Runs the endpoints for what a customer leaves with the shop, money paid ahead or goods paid for
 * but not yet taken, from the deposit through the sales that draw on it to voiding either. Each
 * test builds its own shop through `bank`, so no balance carries over from one to the next.
 * Deposits go in first, sales then use them up, and the expectations compare what is left, the
 * stock and the account. Every test ends by asking `checkBooks` for an empty list of findings.
 */
import { expect, test } from 'vitest'
import { checkBooks } from '../books.ts'
import { sql } from '../sql.ts'
import { shop } from './testShop.ts'

/** A shop whose customer can leave money and goods. */
function bank() {
  const at = shop()
  const { db, ask, customId, piece, line, sell } = at
  const accountId = db.value<string>(sql`SELECT accountId FROM Account`)
  const goods = (limitCount: number, fields = {}) => [
    { skuId: 'water', productUnitId: piece, limitCount, price: 3, ...fields },
  ]
  // `fields` is spread last, so a test can replace any default, such as the `receive` that
  // `leaves` works out as 3 for each piece.
  const keep = (fields: object) =>
    ask<string>('CustomCz/Save', { customId, accountId, projectName: '年卡', ...fields })
  return {
    ...at,
    goods,
    paysAhead: (receive: number, fields = {}) => keep({ czType: 1, receive, ...fields }),
    leaves: (count: number, fields = {}) =>
      keep({ czType: 2, receive: 3 * count, sysCustomCzDetailExtendList: goods(count), ...fields }),
    // The sale type decides what a sale draws on: 2 uses money paid ahead, 3 uses goods that were
    // left.
    buys: (count: number, price = 3, fields = {}) => sell([line(count, price, fields)], { saleType: 2 }),
    fetches: (count: number, fields = {}) => sell([line(count, 3, fields)], { saleType: 3 }),
    // Gives two balances in a fixed order: money first, then goods counted in pieces.
    left: () =>
      ask('CustomCz/RemainAmt', { customId }).map(({ useAmount }: { useAmount: number }) => useAmount),
    detail: (czId: string) => ask('CustomCz/Detail', { czId }),
  }
}

test('what a customer paid ahead pays his next sales, the oldest money first, and comes back when one is void', () => {
  const { db, ask, customId, paysAhead, buys, left, detail, figures } = bank()
  const before = figures()
  const first = paysAhead(20, { discount: 5, discountType: 2, busiDate: '2026-05-01 09:00:00' })
  const second = paysAhead(30, { busiDate: '2026-05-02 09:00:00' })
  expect(figures()).toEqual({ ...before, account: before.account + 50 })

  const saleId = buys(10)
  // The sale costs 30. It takes all 25 of the first deposit (20 paid plus 5 discount) and 5 of the
  // second, so 55 - 30 = 25 stay.
  expect(left()).toEqual([25, 0])
  expect(detail(first)).toMatchObject({
    amount: 25,
    useAmount: 25,
    czStatus: 2,
    sysCustomCzDetailExtendList: null,
  })
  expect(detail(second)).toMatchObject({ czStatus: 1, sysSaleExtendList: [{ saleId, czAmount: 5 }] })
  // Goods left, but nobody owes anything and no money came.
  expect(figures()).toMatchObject({ stock: 20, debt: before.debt, account: before.account + 50 })
  expect(ask('Sale/PageQuery', { customId, isNeedHx: 1 }).total).toBe(0)
  expect(ask('Sale/Detail', { saleId })).toMatchObject({ saleAmt: 30, handleAmt: 0, czAmount: 30 })

  // Another 30 is more than the 25 left. The sale is refused as a whole, and the unchanged balance
  // shows that the failed attempt used up nothing.
  expect(() => buys(10)).toThrow('储值余额不足')
  expect(left()).toEqual([25, 0])
  expect(() => ask('CustomCz/WriteBack', { czId: first })).toThrow('已有提货')
  // The sale has to be void first: as long as it uses the first deposit, that one cannot be made
  // void.
  ask('Sale/WriteBack', { saleIds: saleId })
  expect(left()).toEqual([55, 0])
  expect(detail(second)).toMatchObject({ useAmount: 0, czStatus: 0, sysSaleExtendList: null })
  ask('CustomCz/WriteBack', { czId: first })
  expect(left()).toEqual([30, 0])
  expect(figures()).toEqual({ ...before, account: before.account + 30 })
  const listed = (czStatus: string | number, isWriteBack = 0) =>
    ask('CustomCz/PageQuery', { czType: 1, czStatus, isWriteBack }).list.map(
      ({ czId }: { czId: string }) => czId,
    )
  // Filter 3 finds the second deposit although its own `czStatus` is back at 0, while the void one
  // appears only when void ones are asked for.
  expect([listed(''), listed(2), listed(3), listed('', 1)]).toEqual([[second], [], [second], [first]])
  expect(checkBooks(db)).toEqual([])
})

test('money that is for some goods pays these alone, at the price of that day and to the last cent', () => {
  const { db, ask, productId, box, paysAhead, goods, buys, left, detail, sell, line } = bank()
  // 14 for five pieces makes 2.8 each, not the list price of 3.
  const water = paysAhead(14, { sysCustomCzDetailExtendList: goods(5) })
  expect(() => buys(1, 24, { productUnitId: box })).toThrow('储值余额不足')
  expect(() => buys(6)).toThrow('储值余额不足')
  paysAhead(100)
  // The sale asks 9 a piece, yet the deposit gives 4 × 2.8 = 11.2 and keeps 2.8 for its fifth
  // piece.
  buys(4, 9)
  expect(detail(water)).toMatchObject({
    useAmount: 11.2,
    sysCustomCzDetailExtendList: [{ limitCount: 5, useCount: 4 }],
  })
  // Two more are too many for it: the other money pays both.
  buys(2)
  // 100 - 2 × 3 = 94 of the free money, plus the untouched 2.8.
  expect(left()).toEqual([96.8, 0])
  // Sells the remaining 24 of 30 pieces, so that stock on hand cannot be the reason why the
  // product may not be removed.
  sell([line(24, 3)])
  expect(() => ask('Product/Remove', { productId })).toThrow('客户预付的该商品还未提完')
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  // The last piece takes exactly the remaining 2.8, and the sale is worth that instead of 9.
  const saleId = buys(1, 9)
  expect(left()).toEqual([94, 0])
  expect(ask('Sale/Detail', { saleId })).toMatchObject({ saleAmt: 2.8, czAmount: 2.8 })
  for (const name of ['czId', 'czIds'])
    expect(() => ask('CustomCz/WriteBack', { [name]: water })).toThrow('已有提货')
  expect(checkBooks(db)).toEqual([])
})

test('goods that a customer left are fetched in parts and never twice', () => {
  const { db, ask, customId, box, leaves, fetches, left, detail, figures } = bank()
  const czId = leaves(5)
  leaves(2)
  const before = figures()
  fetches(3)
  const saleId = fetches(3)
  // The second fetch takes the last 2 pieces of the older deposit and 1 of the newer, which leaves
  // 1.
  expect(left()).toEqual([0, 1])
  expect(detail(czId)).toMatchObject({
    amount: 5,
    useAmount: 5,
    sysCustomCzDetailExtendList: [{ useCount: 5 }],
  })
  expect(figures()).toEqual({ ...before, stock: before.stock - 6, available: before.available - 6 })
  expect(() => fetches(2)).toThrow('矿泉水：寄存数量不足')
  expect(() => fetches(1, { productUnitId: box })).toThrow('寄存数量不足')
  ask('Sale/WriteBack', { saleIds: saleId })
  expect(left()).toEqual([0, 4])
  // Here `czAmount` counts the 3 pieces fetched, not their worth of 9.
  expect(ask('Sale/PageQuery', { customId, saleTypeQueryRange: 1, isWriteBack: 0 }).list).toMatchObject([
    { czAmount: 3 },
  ])
  expect(() => leaves(0)).toThrow('请填写寄存数量')
  expect(checkBooks(db)).toEqual([])
})

test('a customer fetches what he paid for to the last piece, and it earns what he paid, whatever box and price are by now', () => {
  const { db, ask, productId, box, leaves, goods, fetches, left, sell, line } = bank()
  const change = (ratio: number) => ask('Product/Update', { productId, unitList: [{ unitId: box, ratio }] })
  leaves(2, { receive: 50, sysCustomCzDetailExtendList: goods(2, { productUnitId: box }) })
  change(7)
  // The two boxes stay the 24 pieces they were when paid for. Four boxes of 7 would be 28, so only
  // three can go, and 24 - 21 = 3 pieces remain.
  expect(() => fetches(4, { productUnitId: box })).toThrow('寄存数量不足')
  fetches(3, { productUnitId: box })
  sell([line(9, 3)])
  expect(() => ask('Product/Remove', { productId })).toThrow('客户预付的该商品还未提完')
  ask('AppParam/Save', { paramCode: 'LoseInvertory', paramStatus: 0 })
  fetches(3)
  expect(left()).toEqual([0, 0])
  const { list } = ask('ReportForSale/PageQueryForProduct', { saleType: 3 })
  // All fetches together earn the 50 that was paid, however they were split; 27 is the ordinary
  // sale of 9 pieces at 3.
  expect(list).toMatchObject([{ saleAmt: 50 + 27 }])
  expect(checkBooks(db)).toEqual([])
})

test('a box that was left here is fetched by the piece to the last one, also after some came back', () => {
  const { db, ask, productId, box, leaves, goods, fetches, left, detail } = bank()
  ask('Product/Update', { productId, unitList: [{ unitId: box, ratio: 7 }] })
  const czId = leaves(1, { receive: 20, sysCustomCzDetailExtendList: goods(1, { productUnitId: box }) })
  const fetched = Array.from({ length: 6 }, () => fetches(1))
  // Voiding three of six fetches leaves 3 of 7 pieces taken, so exactly four more can follow. A
  // seventh of a box has no finite decimal, so rounding must not lose or add a piece.
  for (const saleIds of [fetched[0], fetched[2], fetched[4]]) ask('Sale/WriteBack', { saleIds })
  for (let i = 0; i < 4; i++) fetches(1)
  expect(left()).toEqual([0, 0])
  // `useCount` is in the unit that was left: 1 box, not 7 pieces.
  expect(detail(czId)).toMatchObject({ czStatus: 2, sysCustomCzDetailExtendList: [{ useCount: 1 }] })
  expect(() => fetches(1)).toThrow('寄存数量不足')
  expect(checkBooks(db)).toEqual([])
})
