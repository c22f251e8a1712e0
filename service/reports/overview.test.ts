/*
 * Checks the reports and the to-do counts against documents written straight into the tables, so
 * that each test controls type, day, owner and state by itself. The helper builds a shop and
 * returns a function that adds one document with a single line, always of the same amounts;
 * expected figures are therefore multiples of 100 sold, 60 cost and 13 tax. Each test adds
 * documents that must count next to some that must not, then compares the whole answer.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import type { Value } from '../database.ts'
import { shop as shopWithGoods } from '../documents/testShop.ts'

function shop() {
  const company = shopWithGoods()
  const { ask, db, userId, productId, warehouseId, customId: partnerId } = company
  const accountId = db.value<string>('SELECT accountId FROM Account')
  ask('User/Save', { type: 2, userName: '小李', loginName: '小李', loginPassword: 'secret' })
  const seller = db.value<string>('SELECT userId FROM User WHERE userName = ?', '小李')
  const { companyId, branchId } = db.one('SELECT companyId, branchId FROM User WHERE userId = ?', userId)!
  /** A document of one line: ten pieces for 100, which cost 60. */
  const document = (type: number, more: Record<string, Value> = {}, sourceLineId: number | null = null) => {
    // none
    const docId = randomUUID()
    const busiDate = '2026-05-01T09:00:00'
    const people = { busiUserId: userId, createUserId: userId }
    const head = { docId, companyId, type, code: docId, busiDate, branchId, createTime: busiDate }
    // The given fields are spread last and replace the defaults, so a test can change the day, the
    // seller or the state.
    db.insert('Doc', { ...head, ...people, ...more })
    // Rows skip the conversion that saving through an action would do, so amounts, counts and the
    // ratio are in 1/10000 here: 10_0000 is ten.
    const line = { docId, productId, skuId: 'water', ratio: 1_0000, productName: '茶', count: 10_0000 }
    db.insert('DocLine', { ...line, amt: 100_0000, taxAmt: 13_0000, sourceLineId })
    const lineId = db.value('SELECT max(lineId) FROM DocLine')
    // A sale takes goods out of stock, so its count is negative, and the cost below takes the same
    // sign.
    const count = type === 201 ? -10_0000 : 10_0000
    const move = { companyId, docId, lineId, type, busiDate, skuId: 'water', warehouseId, count }
    // Types 200 and from 300 on get no stock move, so they have no cost. The tests that use them
    // do not ask for one.
    if (type < 300 && type !== 200) db.insert('StockMove', { ...move, costAmt: Math.sign(count) * 60_0000 })
    return { docId, lineId }
  }
  return { ...company, document, seller, partnerId, accountId }
}

const range = { busiDateStart: '2026-05-01', busiDateEnd: '2026-05-01' }

test('a day has its sales, returns and profit; others than the main account see their own sales without cost', () => {
  const { ask, as, document, seller } = shop()
  // A day without documents gives no row at all, not a row of zeros.
  expect(ask('ReportForSale/PageQueryForBusiDate', range)).toEqual({ list: [], total: 0 })
  // Two sales and one return count. The sale written back and the one at the first moment of the
  // next day must not. Fee and discount have figures of their own and leave the gross profit at
  // 200 - 120 = 80, a rate of 0.4.
  document(201, { otherFee: 5_0000, discountAmt: 10_0000 })
  document(201, { busiUserId: seller })
  document(201, { isWriteBack: 1 })
  document(201, { busiDate: '2026-05-02T00:00:00' })
  document(202)
  expect(ask('ReportForSale/PageQueryForBusiDate', range)).toEqual({
    total: 1,
    list: [
      {
        busiDate: '2026-05-01',
        saleBillCount: 2,
        saleAmt: 200,
        saleTaxAmt: 26,
        saleCount: 20,
        saleOtherAmt: 5,
        discountAmt: 10,
        costAmt: 120,
        grossProfitAmt: 80,
        grossProfitRate: 0.4,
        returnAmt: 100,
        returnTaxAmt: 13,
        returnCount: 10,
        returnCostAmt: 60,
        returnOtherAmt: 0,
      },
    ],
  })
  const own = as(seller)<{ list: object[] }>('ReportForSale/PageQueryForBusiDate', range).list
  expect(own).toMatchObject([{ saleBillCount: 1, saleAmt: 100, costAmt: null, grossProfitAmt: null }])
})

test('a day of purchases has its goods, bills and returns apart', () => {
  const { ask, document } = shop()
  // The draft and the return from the last second of the day before stay out, which leaves two
  // purchases and one return.
  document(301, { otherFee: 5_0000 })
  document(301)
  document(301, { isDraft: 1 })
  document(302, { otherFee: 1_0000 })
  document(302, { busiDate: '2026-04-30T23:59:59' })
  expect(ask('ReportForBuy/PageQueryForBusiDate', range)).toEqual({
    total: 1,
    list: [
      {
        busiDate: '2026-05-01',
        buyBillCount: 2,
        buyAmt: 200,
        buyCount: 20,
        buyTaxAmt: 26,
        buyOtherAmt: 5,
        returnAmt: 100,
        returnCount: 10,
        returnTaxAmt: 13,
        returnOtherAmt: 1,
      },
    ],
  })
})

test('profit adds up what sales, settlements and daily business earned and cost', () => {
  const { ask, db, document, partnerId, accountId } = shop()
  const move = { companyId: db.value<string>('SELECT companyId FROM Company'), busiDate: '2026-05-01' }
  document(201, { discountAmt: 10_0000 })
  document(202)
  // Object keys are strings, hence the plus signs. Discounts of settlements are read from the
  // moves of partners and daily business from those of money; the line of 100 that each of these
  // documents also has must not enter the profit.
  for (const [type, discountAmt] of Object.entries({ 103: 3_0000, 104: 4_0000 }))
    db.insert('PartnerMove', { ...move, docId: document(+type).docId, type: +type, partnerId, discountAmt })
  for (const [type, amt] of Object.entries({ 105: 5_0000, 106: -6_0000 }))
    db.insert('MoneyMove', { ...move, docId: document(+type).docId, type: +type, accountId, amt })
  const items = ask<{ financeType: number; financeName: string; financeAmt: number }[]>(
    'ReportForProfit/List',
    range,
  )
  const side = (type: number) =>
    Object.fromEntries(
      items.filter(row => row.financeType === type).map(row => [row.financeName, row.financeAmt]),
    )
  // A discount granted on a payment to a supplier is a gain, one given to a customer a loss. The
  // money that left as -6 is listed among the losses as 6, and items that come to 0 are missing.
  expect(side(1)).toEqual({ 销售毛利: 40, 付款优惠: 4, 日常收入: 5 })
  expect(side(2)).toEqual({ 退货额: 40, 整单优惠: 10, 收款优惠: 3, 日常支出: 6 })
})

test('the to-do counts hold what still waits, each user for his own documents', () => {
  const { ask, as, document, seller } = shop()
  const todo = (run: typeof ask) =>
    run<{ count: number }[]>('Data/TodoCount', { busiUserId: '' }).map(({ count }) => count)
  expect(todo(ask)).toEqual([0, 0, 0, 0, 0, 0])
  document(200, { auditStatus: 0, busiUserId: seller })
  document(201, { isStocked: 0 })
  document(201, { isStocked: 0, isWriteBack: 1 })
  document(301, { isStocked: 0 })
  const sold = document(200, { auditStatus: 1 })
  // A sale that points to the order and to its line settles it, so this order no longer waits.
  document(201, { sourceId: sold.docId }, sold.lineId)
  const partly = document(200, { auditStatus: 1 })
  // This sale was written back and settles nothing, so its order is still open.
  document(201, { sourceId: partly.docId, isWriteBack: 1 }, partly.lineId)
  document(300, { auditStatus: 1 })
  expect(todo(ask)).toEqual([1, 0, 1, 1, 1, 1])
  // Of all that waits, only the document with his busiUserId is left for the seller.
  expect(todo(as(seller))).toEqual([1, 0, 0, 0, 0, 0])
})
