/*
 * Follows what customers leave unpaid on sales, exchanges and returns until payments or credits
 * settle it. The scenarios run through requests to a sample shop, with goods at 10 a piece so that
 * the sums can be done in the head. Most start from traded(), whose helpers write documents for a
 * customer of their own and read back what he owes; the last uses the customer that shop() brings
 * along. Whether a payment finds its bills by itself or must name them in hxRecordList depends on
 * the setting setFinance, which some tests switch over first.
 */
import { expect, test } from 'vitest'
import { checkBooks } from '../books.ts'
import { sql } from '../sql.ts'
import { shop } from './testShop.ts'

/** A customer who changes goods for dearer ones and pays a part of the difference. */
function traded() {
  const company = shop()
  const { ask, line, sell, bill, warehouseId } = company
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '老王面馆', classId })
  // Puts the new customer in place of the one in the shop's bill; sales get him through their own
  // fields instead.
  const his = { ...bill, customId }
  // The month is pasted behind a zero, so it must have one digit.
  const buys = (count: number, month: number) =>
    sell([line(count, 10)], { customId, saleDate: `2026-0${month}-10 10:00:00` })
  // The index becomes exchaType: one piece comes back as 0, the issued ones go out as 1. With 4
  // issued and 10 paid, 40 goes out against 10 back, so 30 is due and 20 stays unpaid.
  const changes = (month: number, issued: number, paid: number) =>
    ask<string>('Excha/Save', {
      ...his,
      outWarehouseId: warehouseId,
      inWarehouseId: warehouseId,
      status: 1,
      exchaDate: `2026-0${month}-10 10:00:00`,
      receiveAmt: issued * 10 - 10,
      realReceiveAmt: paid,
      sysExchaDetailList: [line(1, 10), line(issued, 10)].map((sent, exchaType) => ({
        ...sent,
        exchaType,
        exchaCount: sent.saleCount,
        price: 10,
      })),
    })
  const pays = (receiveAmt: number, fields = {}) =>
    ask<string>('CustomReceive/Save', { ...his, receiveAmt, ...fields })
  // Without realReturnAmt in the fields nothing is paid out, and the 10 for the piece stays as
  // credit.
  const brings = (month: number, fields: object) =>
    ask<string>('SaleReturn/Save', {
      ...his,
      inStatus: 1,
      returnDate: `2026-0${month}-10 10:00:00`,
      sysSaleReturnDetailList: [{ ...line(1, 10), returnCount: 1, returnPrice: 10 }],
      ...fields,
    })
  const owes = () => ask('Custom/Detail', { customId }).totalAmt
  /** What is open, as the list says, the detail, the report of the day, the statement and the credit lock. */
  const openIn = (month: number, name: string, id: string, docId: string) => {
    // Must be the month of the document itself, and it may be the sole one of its kind for him
    // there, as the list is read by its first entry.
    const [start, end] = [`2026-0${month}-01`, `2026-0${month}-28`]
    const days = { busiDateStart: start, busiDateEnd: end }
    const { arrearsMonthList } = ask('CustomReceivable/Reconciliation', {
      correspondingUnitId: customId,
      startMonth: start.slice(0, 7),
      endMonth: start.slice(0, 7),
    })
    // The statement gives the month's debts and what has settled them apart; their difference is
    // comparable with the other figures.
    const [{ receviveArrearsAmt, saleHxAmount }] = arrearsMonthList
    const lock = ask('Sale/PageQuery', {
      customId,
      hxStatus: 3,
      saleTypeQueryRange: 0,
      outStatus: 1,
      ...days,
    })
    return [
      ask(`${name}/PageQuery`, { customId, ...days }).list[0].openAmt,
      ask(`${name}/Detail`, { [id]: docId }).openAmt,
      ask('ReportBIForManage/BusiData', days).saleUnPayAmt,
      receviveArrearsAmt - saleHxAmount,
      lock.total,
    ]
  }
  const byHand = (isOn: boolean) =>
    ask('AppParam/Save', { paramCode: 'setFinance', paramValue: isOn ? '1,0' : '0,0' })
  return { ...company, customId, buys, changes, pays, brings, owes, openIn, byHand }
}

test('what a customer leaves unpaid on an exchange is a bill like a sale', () => {
  const { ask, db, buys, changes, pays, brings, owes, openIn } = traded()
  buys(5, 1)
  const exchaId = changes(2, 4, 10)
  const open = () => openIn(2, 'Excha', 'exchaId', exchaId)
  // 50 from the January sale and 20 from the exchange make 70.
  expect([owes(), open()]).toEqual([70, [20, 20, 20, 20, 1]])
  // The older sale takes 50 of the 55, which leaves 5 for the exchange: 20 becomes 15.
  const receiveIds = pays(55)
  expect(open()).toEqual([15, 15, 15, 15, 1])
  brings(3, {})
  expect(open()).toEqual([5, 5, 5, 5, 1])
  // Just the receipt's 5 is listed here, though the return has settled 10 as well.
  expect(ask('CustomReceive/PageQuerForHx', { exchaId }).list).toMatchObject([{ hxAmt: 5 }])
  expect(ask('CustomReceive/PageQuerForHx', { receiveId: receiveIds }).list).toHaveLength(2)
  pays(5)
  expect([owes(), open()]).toEqual([0, [0, 0, 0, 0, 0]])
  ask('Excha/WriteBack', { exchaIds: exchaId })
  // A void document owes nothing, whatever had been paid for it.
  expect(ask('Excha/Detail', { exchaId }).openAmt).toBe(0)
  expect(checkBooks(db)).toEqual([])
})

test('what has paid for a bill keeps its day when another bill is made void', () => {
  const { ask, db, buys, pays } = traded()
  const [first, second] = [buys(1, 1), buys(1, 2)]
  // Pays the first bill in full and half of the second.
  pays(15)
  // Moves the settlements to a day of their own, so that one written anew with today's date would
  // show.
  db.run(sql`UPDATE WriteOff SET hxDate = '2026-02-11T10:00:00'`)
  ask('Sale/WriteBack', { saleIds: buys(1, 3) })
  const settled = () => ask('CustomReceive/PageQuerForHx', { saleId: second }).list
  expect(settled()).toMatchObject([{ hxAmt: 5, hxDate: '2026-02-11T10:00:00' }])
  // The 10 that paid for the first bill moves on to the second, joining the 5 in one entry that
  // keeps its day.
  ask('Sale/WriteBack', { saleIds: first })
  expect(settled()).toMatchObject([{ hxAmt: 10, hxDate: '2026-02-11T10:00:00' }])
})

test('where bills are written off by hand, all that a customer owes can be chosen', () => {
  const { ask, customId, buys, changes, pays, brings, openIn, byHand } = traded()
  byHand(true)
  const exchaId = changes(2, 4, 10)
  const returnId = brings(3, { realReturnAmt: 25 })
  const saleId = buys(1, 4)
  const choices = () => ask('Sale/PageQuery', { customId, hxStatus: 3 }).list
  // Newest first. The return shows -15, as 25 was refunded for goods worth 10, yet it is chosen
  // with a positive 15 below.
  expect(choices()).toMatchObject([
    { saleId, busiType: 201, openAmt: 10 },
    { saleId: returnId, busiType: 202, openAmt: -15 },
    { saleId: exchaId, busiType: 250, openAmt: 20 },
  ])
  const hxRecordList = [
    { saleId: exchaId, hxAmount: 20 },
    { saleId: returnId, hxAmount: 15 },
  ]
  pays(35, { hxRecordList })
  expect(choices()).toMatchObject([{ saleId }])
  expect(openIn(2, 'Excha', 'exchaId', exchaId)).toEqual([0, 0, 0, 0, 0])
  // The exchange has nothing open any more, so a further 5 is refused.
  expect(() => pays(5, { hxRecordList: [{ saleId: exchaId, hxAmount: 5 }] })).toThrow('可核金额')
})

test('who was refunded too much owes that, in the month in which it happened', () => {
  const { pays, brings, owes, openIn } = traded()
  const returnId = brings(3, { realReturnAmt: 25 })
  const open = () => openIn(3, 'SaleReturn', 'returnId', returnId)
  // List and detail show a refund from the customer's side, hence -15, while the report and the
  // statement count the same 15 as a debt.
  expect([owes(), open()]).toEqual([15, [-15, -15, 15, 15, 1]])
  pays(15)
  expect([owes(), open()]).toEqual([0, [0, 0, 0, 0, 0]])
})

test('a credit that was paid out again settles no later bill', () => {
  const { ask, buys, pays, brings, owes } = traded()
  brings(3, {})
  brings(4, { realReturnAmt: 20 })
  const saleId = buys(1, 5)
  const open = () => ask('Sale/Detail', { saleId }).openAmt
  // The credit of 10 from the first return is used up by the 10 refunded too much on the second,
  // so the sale stays open in full.
  expect([owes(), open()]).toEqual([10, 10])
  pays(10)
  expect([owes(), open()]).toEqual([0, 0])
})

test.each([
  ['', '0,0'],
  [', though it is written off by hand', '1,0'],
])('what one stranger leaves here, pays or brings back settles no other’s bill%s', (_, paramValue) => {
  const { ask, db, sell, line, bill, customId, productId, piece } = shop()
  const pays = (receiveAmt: number) => ask<string>('CustomReceive/Save', { ...bill, receiveAmt })
  const open = (saleId: string) => ask('Sale/Detail', { saleId }).openAmt
  const ordered = { productId, skuId: 'water', productUnitId: piece, offerCount: 10, offerPrice: 10 }
  ask('AppParam/Save', { paramCode: 'setFinance', paramValue })
  ask('SaleOffer/Save', { ...bill, depositAmt: 100, sysSaleOfferDetailList: [ordered] })
  // The sale is worth 30, against a deposit of 100 that stands on the order.
  const first = sell([line(3, 10)])
  // The deposit of the one is nothing that the other has paid.
  expect(ask('Custom/Detail', { customId })).toMatchObject({ totalAmt: -70, openAmt: 30 })
  expect(() => pays(30.01)).toThrow('请找零')
  const receiveId = pays(30)
  // By hand the receipt names no bill, so the sale stays open; even so, the next payment is
  // refused under both settings.
  expect(open(first)).toBe(paramValue === '1,0' ? 30 : 0)
  expect(() => pays(1)).toThrow('请找零')

  ask('Sale/WriteBack', { saleIds: first })
  const returnId = ask<string>('SaleReturn/Save', {
    ...bill,
    inStatus: 1,
    sysSaleReturnDetailList: [{ ...line(1, 10), returnCount: 1, returnPrice: 10 }],
  })
  // Dates the receipt and the return before the next sale. Together they hold 40 in credit, yet
  // that sale must still open with its full 30.
  db.run(sql`UPDATE Doc SET createTime = '2026-01-01T00:00:00' WHERE docId IN (${receiveId}, ${returnId})`)
  expect(open(sell([line(3, 10)]))).toBe(30)
  pays(30)
})
