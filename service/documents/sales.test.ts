/*
 * Checks how sales are listed, and how the money and goods that customers bring settle what they
 * owe. Bills go in through the shop's own actions, while a few states are written straight into
 * the database, where amounts are kept in 1/10000. The tests then read status and settled amount
 * back from the bills, so later expectations rest on the sums left by earlier steps. Several void
 * a document halfway, to see that what it had settled is open again and nothing else is.
 */
import { expect, test } from 'vitest'
import type { Row } from '../database.ts'
import { sql } from '../sql.ts'
import { shop } from './testShop.ts'

test('the list of sales is narrowed by day, state, type, invoice, debt and keyword, and its sums with it', () => {
  const { ask, line, sell } = shop()
  // Unless a case says otherwise, a sale is of 2 May, comes to 5 and is fully paid, so each one
  // below differs just in what it is named for.
  const sale = (saleCode: string, fields = {}) =>
    sell([line(1, 5)], { saleCode, saleDate: '2026-05-02T09:00:00', handleAmt: 5, receiveAmt: 5, ...fields })
  // The last second of 1 May, and further down the first of 3 May: both ends of a day are tried,
  // as an end date has to take in its whole day.
  sale('settled', { saleDate: '2026-05-01T23:59:59' })
  sale('owed', { receiveAmt: 2, isInvoice: 1 })
  sale('waiting', { outStatus: 0, saleDate: '2026-05-03T00:00:00', remark: '送后门' })
  sale('retail', { saleType: 1 })
  ask('Sale/WriteBack', { saleIds: sale('void') })

  // Sent with each query. The nulls must not narrow anything, and a case overrides these fields by
  // naming them again, as the one for void sales does.
  const usual = { isDel: 0, isWriteBack: 0, saleType: null, saleTypeQueryRange: null, isNeedHx: 0 }
  // The codes are in alphabetical order because the found ones are sorted before they are
  // compared. "ETT" finds "settled", so case does not matter, and "%" finds nothing, so it is
  // taken as a plain character and not as a wildcard.
  const cases: [body: object, codes: string][] = [
    [{}, 'owed,retail,settled,waiting'],
    [{ busiDateStart: '2026-05-01', busiDateEnd: '2026-05-01' }, 'settled'],
    [{ busiDateStart: '2026-05-02', busiDateEnd: '2026-05-02' }, 'owed,retail'],
    [{ outStatus: 0 }, 'waiting'],
    [{ outStatus: '', isWriteBack: 1 }, 'void'],
    [{ saleType: 1 }, 'retail'],
    [{ saleTypeQueryRange: 1 }, ''],
    [{ saleTypeQueryRange: 0, hxStatus: 3 }, 'owed'],
    [{ isNeedHx: '1' }, 'owed'],
    [{ isInvoice: 1 }, 'owed'],
    [{ searchKey: '泉' }, 'owed,retail,settled,waiting'],
    [{ searchKey: 'SP1' }, 'owed,retail,settled,waiting'],
    [{ searchKey: 'SP2' }, ''],
    [{ searchKey: '后门' }, 'waiting'],
    [{ searchKey: 'ETT' }, 'settled'],
    [{ customName: '散' }, 'owed,retail,settled,waiting'],
    [{ customName: '%' }, ''],
  ]
  for (const [body, codes] of cases) {
    const { list, total } = ask('Sale/PageQuery', { ...usual, ...body })
    const found = list.map((row: { saleCode: string }) => row.saleCode).toSorted()
    // The body stands on both sides so that a failure tells which query it was.
    expect([body, found.join(), total]).toEqual([body, codes, found.length])
    const { handleAmt, receiveAmt } = ask('Sale/PageQueryTotal', { ...usual, ...body })
    // Every sale comes to 5, and all but "owed" are paid in full; that one got 2, so 3 is missing.
    // With four found the sums are 20 and 17.
    expect([body, handleAmt, receiveAmt]).toEqual([
      body,
      total * 5,
      total * 5 - (found.includes('owed') ? 3 : 0),
    ])
  }
})

test('of sales that were written within one second the last one comes first', () => {
  const { ask, line, sell } = shop()
  // All six carry the same time, so the date cannot order them; what is left is the order in which
  // they were written.
  const saleIds = Array.from({ length: 6 }, () => sell([line(1, 3)], { saleDate: '2026-05-01 10:00:00' }))
  const { list } = ask('Sale/PageQuery')
  expect(list.map(({ saleId }: { saleId: string }) => saleId)).toEqual(saleIds.toReversed())
})

test('who may not see others’ sales finds his own, yet learns that a customer still owes', () => {
  const { db, ask, as, line, sell, customId } = shop()
  ask('User/Save', {
    type: 2,
    userName: '李',
    loginName: 'li',
    loginPassword: '123456',
    pricePerm: '000000000',
  })
  const userId = db.value<string>(sql`SELECT userId FROM User WHERE userName = '李'`)
  const seller = as(userId)
  sell([line(1, 5)], { handleAmt: 5, receiveAmt: 0 })
  sell([line(1, 6)], { handleAmt: 6, receiveAmt: 6, busiUserId: userId })
  // Without a customer the list is refused altogether. With one it opens, but holds just the
  // seller's own sale.
  expect(() => seller('Sale/PageQuery')).toThrow('无此操作权限')
  expect(seller('Sale/PageQuery', { customId, busiUserId: '' })).toMatchObject({
    total: 1,
    list: [{ handleAmt: 6 }],
  })
  // The total counts the unpaid sale of somebody else while the list leaves it out: he learns that
  // something is owed, not what was sold.
  expect(seller('Sale/PageQuery', { customId, hxStatus: 3 })).toEqual({ total: 1, list: [] })
})

test('a sale tells who settled it; what a void receipt had settled is open again', () => {
  const { db, ask, line, sell, userId } = shop()
  const saleId = sell([line(10, 10)], { handleAmt: 100, receiveAmt: 30 })
  // Writes a settlement without going through an action. The paying document is a copy of the
  // sale's row, which fills all its columns, under its own id, code and type.
  const settle = (type: number, code: string, yuan: number, hxDate: string) => {
    const sale = db.one(sql`SELECT * FROM Doc WHERE docId = ${saleId}`)
    db.insert('Doc', { ...sale, docId: code, code, type })
    db.insert('WriteOff', {
      payerDocId: code,
      billDocId: saleId,
      amt: yuan * 1e4,
      busiUserId: userId,
      hxDate,
    })
  }
  // Status of the sale, amount settled later, and the number of sales still open.
  const state = () => {
    const { hxStatus, hxAmount } = ask('Sale/Detail', { saleId })
    return [hxStatus, hxAmount, ask('Sale/PageQuery', { isNeedHx: 1 }).total]
  }
  // The 30 paid at the sale itself are not part of the settled amount, which starts at 0.
  expect(state()).toEqual([0, 0, 1])
  settle(103, 'SK1', 20, '2026-05-02T09:00:00')
  expect(state()).toEqual([1, 20, 1])
  settle(103, 'SK2', 30, '2026-05-03T09:00:00')
  settle(202, 'XT1', 20, '2026-05-04T09:00:00')
  // 20 + 30 + 20 = 70, and with the 30 paid at once that makes the full 100, so no sale is open.
  expect(state()).toEqual([2, 70, 0])

  const records = (body: object) => ask('CustomReceive/PageQuerForHx', { page: 1, pageSize: 200, ...body })
  // The receipt with the later date comes first.
  const [newest, first] = records({ saleId, queryType: 0 }).list
  expect(newest).toMatchObject({ receiveId: 'SK2', receiveCode: 'SK2', returnId: null, hxAmt: 30 })
  expect(first).toMatchObject({ receiveCode: 'SK1', hxDate: '2026-05-02T09:00:00' })
  expect(records({ saleId, queryType: 1 }).list).toMatchObject([{ receiveId: null, returnCode: 'XT1' }])
  // The same settlement asked for from the other end: the return names the sale that it paid for.
  expect(records({ returnId: 'XT1', queryType: 1 }).list).toMatchObject([{ saleId, hxAmt: 20 }])

  // Just the flag is set and the settlement's row stays. The amount falls from 70 to 40 all the
  // same, so what a void document paid is left out when it is added up.
  db.update('Doc', { isWriteBack: 1 }, { docId: 'SK2' })
  expect(state()).toEqual([1, 40, 1])
  expect(records({ saleId, queryType: 0 }).total).toBe(1)
})

test.each(['0,0', '1,0'])(
  'what a customer brings back pays for his oldest open sales, setting %s',
  paramValue => {
    const company = shop()
    const { ask, line } = company
    const { classId } = ask('CustomClass/RootQuery')
    const customId = ask<string>('Custom/Save', { customName: '老王', classId })
    const bill = { ...company.bill, customId }
    const sell = (lines: object[], fields = {}) => company.sell(lines, { customId, ...fields })
    ask('AppParam/Save', { paramCode: 'setFinance', paramValue, paramStatus: 0 })
    // Each return is dated a day after the one before it, and all of them after the first two
    // sales.
    let day = 10
    const bringsBack = (returnCount: number, realReturnAmt = 0) =>
      ask<string>('SaleReturn/Save', {
        ...bill,
        realReturnAmt,
        inStatus: 1,
        returnDate: `2026-05-${day++}T09:00:00`,
        sysSaleReturnDetailList: [line(returnCount, 10, { returnCount, returnPrice: 10 })],
      })
    // The id is sent under both names, so that one function can read sales and returns.
    const states = (name: string, ids: string[]) =>
      ids.map(id => {
        const { hxStatus, hxAmount } = ask(`${name}/Detail`, { saleId: id, returnId: id })
        return [hxStatus, hxAmount]
      })
    const first = sell([line(4, 10)], { saleDate: '2026-05-02T09:00:00' })
    const second = sell([line(3, 10)], { saleDate: '2026-05-03T09:00:00', receiveAmt: 10 })
    // The first sale is open with 40, the second with 30 - 10 = 20. These 10 go to the older one.
    bringsBack(1)
    expect(states('Sale', [first])).toEqual([[1, 10]])

    // With the 10 from before, 55 of 60 yuan.
    const back = bringsBack(5, 5)
    // 50 came back and 5 were paid out in cash, which leaves 45: 30 fill up the first sale, and 15
    // go to the second.
    expect(states('Sale', [first, second])).toEqual([
      [2, 40],
      [1, 15],
    ])
    expect(states('SaleReturn', [back])).toEqual([[2, 45]])
    expect(ask('SaleReturn/PageQuery', { isNeedHx: 1 }).total).toBe(0)
    ask('SaleReturn/WriteBack', { returnIds: back })
    // Just the 45 of the void return are taken back. The 10 from the return before it stay.
    expect(states('Sale', [first, second])).toEqual([
      [1, 10],
      [0, 0],
    ])

    // What is left of a larger return pays for the next sale.
    const larger = bringsBack(7)
    // 70 came back, but 30 + 20 = 50 were open, so 20 are left over and the return stays partly
    // open.
    expect(states('SaleReturn', [larger])).toEqual([[1, 50]])
    const next = sell([line(3, 10)])
    // The new sale of 30 takes those 20 by itself, and the return is used up with 70.
    expect([...states('Sale', [next]), ...states('SaleReturn', [larger])]).toEqual([
      [1, 20],
      [2, 70],
    ])
    // 10 + 70 = 80: the return of 50 is void and not counted.
    expect(ask('SaleReturn/PageQueryTotal', { isWriteBack: 0 })).toEqual({
      returnAmt: 80,
      retireAmt: 80,
      realReturnAmt: 0,
      otherFee: 0,
      openAmt: 0,
    })
  },
)

test('what a customer paid beyond a sale, or has in credit from an exchange, settles his older ones after his first debts', () => {
  const { ask, line, sell, bill, warehouseId } = shop()
  const { classId } = ask('CustomClass/RootQuery')
  // 20 owed from before the first bill, which is a debt without a sale.
  const customId = ask<string>('Custom/Save', { customName: '老王', classId, initAmt: 20 })
  const owes = () => ask('Custom/PageQuery', { searchKey: '老王' }).list[0].totalAmt
  const buys = (count: number, receiveAmt = 0) => sell([line(count, 10)], { customId, receiveAmt })
  const settled = (saleId: string) => ask('Sale/Detail', { saleId }).hxAmount
  const first = buys(10)
  const later = buys(1, 50)
  // The second sale comes to 10 and 50 are paid, 40 too much: 20 go to the old debt first, the
  // other 20 to the first sale. He owes 20 + 100 + 10 - 50 = 80.
  expect([owes(), settled(first)]).toEqual([80, 20])
  // The position in the list becomes the `exchaType`: 4 at 10 on the first side, 1 at 10 on the
  // second. The 30 between them are his credit.
  const exchaIds = ask<string>('Excha/Save', {
    ...bill,
    customId,
    outWarehouseId: warehouseId,
    inWarehouseId: warehouseId,
    status: 1,
    payAmt: 30,
    sysExchaDetailList: [line(4, 10), line(1, 10)].map((sent, exchaType) => ({
      ...sent,
      exchaType,
      exchaCount: sent.saleCount,
      price: 10,
    })),
  })
  expect([owes(), settled(first)]).toEqual([50, 50])
  const by = { saleId: first, customId, queryType: 1 }
  expect(ask('CustomReceive/PageQuerForHx', by).list).toMatchObject([
    { exchaId: exchaIds, hxAmt: 30 },
    { saleId: later, hxAmt: 20 },
  ])
  // His money was for what he owed; the next sale is open.
  ask('CustomReceive/Save', { ...bill, customId, receiveAmt: 50 })
  // The values are worked out from left to right, so the debt of 0 is read before the new sale of
  // 20 is made.
  expect([owes(), settled(first), settled(buys(2))]).toEqual([0, 100, 0])
  ask('Excha/WriteBack', { exchaIds })
  // Without the exchange its 30 are open again, so the first sale falls from 100 to 70; with the
  // 20 of the last sale he owes 50.
  expect([owes(), settled(first)]).toEqual([50, 70])
})

test('the walk-in customer leaves no money here, whoever is proposed on new bills: what he gives too much is his change', () => {
  const { ask, line, sell, figures, customId: walkIn } = shop()
  const { classId } = ask('CustomClass/RootQuery')
  // Being the default does not make him the walk-in customer: the sales below that name nobody
  // else keep to the rule for strangers.
  const customId = ask<string>('Custom/Save', { customName: '老王', classId, initAmt: 500, isDefault: 1 })
  const before = figures()
  expect(() => sell([line(2, 3)], { receiveAmt: 100 })).toThrow('请找零')
  const bill = sell([line(2, 3)], { receiveAmt: 5 })
  // Who is known by name pays his debts with it.
  const own = sell([line(2, 3)], { customId, receiveAmt: 506 })
  // 5 from the stranger and 506 from the named customer, who pays his 6 and the 500 from before;
  // the refused 100 left nothing in the account.
  expect(figures()).toMatchObject({ debt: 0, account: before.account + 511 })
  expect(ask('Sale/Detail', { saleId: own }).totalReceviceAmt).toBe(0)
  expect(ask('Custom/Detail', { customId: walkIn }).totalAmt).toBe(1)
  // For the walk-in customer the field is missing altogether, not null or 0.
  expect(ask('Sale/Detail', { saleId: bill })).not.toHaveProperty('totalReceviceAmt')
})

test('a remark is changed without touching the delivery that goes with it', () => {
  const { db, ask, line, sell } = shop()
  const saleId = sell([line(1, 5)], { remark: '旧' })
  db.update('Doc', { deliveryCompany: '顺达', deliveryFee: 8_0000 }, { docId: saleId })
  // A null means that the field is left as it is, so these must not wipe out the delivery.
  const change = { deliveryCompany: null, deliveryNo: null, deliveryFee: null }
  ask('Sale/UpdateExtend', { saleId, remark: '新', ...change })
  expect(ask('Sale/Detail', { saleId })).toMatchObject({
    remark: '新',
    deliveryCompany: '顺达',
    deliveryFee: 8,
  })
  // An empty remark, unlike a null, does replace the old one.
  ask('Sale/UpdateExtend', { saleId, remark: '', ...change })
  expect(ask('Sale/Detail', { saleId }).remark).toBe('')
})

test('debts and money are kept to the cent, so that nobody owes what cannot be paid', () => {
  const { ask, bill, line, sell } = shop()
  const { classId } = ask('CustomClass/RootQuery')
  // 4.999 is kept as 5 and the 0.996 below as 1, so he owes 5 + 3 - 1 = 7. Unrounded it would be
  // 7.003, and paying 7 would leave a rest that no coin can settle.
  const customId = ask<string>('Custom/Save', { customName: '面馆', classId, initAmt: 4.999 })
  const owes = () => ask('Custom/Detail', { customId }).totalAmt
  sell([line(1, 3)], { customId, receiveAmt: 0.996 })
  expect(owes()).toBe(7)
  ask('CustomReceive/Save', { ...bill, customId, receiveAmt: 7 })
  expect(ask('Sale/PageQuery', { customId, isNeedHx: 1 }).total).toBe(0)
  expect(owes()).toBe(0)
})

test('goods that sell well are listed by how often they were sold, or in the order that is asked for', () => {
  const { db, ask, line, sell, piece, warehouseId } = shop()
  ask('Product/Save', {
    productName: '可乐',
    productCode: 'Z1',
    classId: db.value(sql`SELECT classId FROM Product`),
    unitList: [{ unitId: piece, isMain: 1, ratio: 1 }],
    skuList: [{ skuId: 'cola', upStatus: 1 }],
    initStockList: [{ skuId: 'cola', warehouseId, initStock: 9, initPrice: 1 }],
  })
  const productId = db.value<string>(sql`SELECT productId FROM ProductSku WHERE skuId = 'cola'`)
  // Water is on two bills with one piece each, cola on one bill with five. Water comes first, so
  // bills are counted and not pieces.
  const bills = [line(1, 3), line(5, 3, { skuId: 'cola', productId }), line(1, 3)]
  for (const each of bills) sell([each])
  const listed = (sortOrder: string, sortType: string) =>
    ask('Product/PageQuery', { dimension: 1, sortOrder, sortType }).list.map((row: Row) => row.productCode)
  expect(listed('', 'desc')).toEqual(['SP1', 'Z1'])
  expect(listed('', 'asc')).toEqual(['Z1', 'SP1'])
  // Sorted by code, Z1 leads although it was sold less often: an order that is asked for sets the
  // count aside.
  expect(listed('product_code', 'desc')).toEqual(['Z1', 'SP1'])
})
