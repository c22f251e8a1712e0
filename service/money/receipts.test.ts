/*
 * Checks how receipts, prepaid money, deposits, returns and supplier payments are spread over open
 * bills, and that statements, lists and balances agree with the result. `counter` gives each test
 * a customer with three unpaid sales, and helpers that pay and read what is open. `bySale`
 * switches between writing off by hand and settling the oldest sales first; a test that never
 * calls it relies on the latter. Expected amounts are worked out from the bills, so changing a
 * count or price in `counter` shifts many of them.
 */
import { expect, test } from 'vitest'
import { checkBooks } from '../books.ts'
import { shop } from '../documents/testShop.ts'
import { sql } from '../sql.ts'

function counter() {
  const company = shop()
  const { ask, line } = company
  const { classId } = ask('CustomClass/RootQuery')
  // Who is known by name can pay ahead.
  const customId = ask<string>('Custom/Save', {
    customName: '老客',
    classId,
    phone: '13800000007',
    isDefault: 1,
  })
  const bill = { ...company.bill, customId }
  const sell = (lines: object[], fields = {}) => company.sell(lines, { customId, ...fields })
  // Sales of 10, 20 and 30, a month apart, so that the place in `owed` is also the order of age.
  // Tests about the oldest sale depend on this.
  const owed = [1, 2, 3].map(count => sell([line(count, 10)], { saleDate: `2026-0${count}-01 10:00:00` }))
  const { accountId } = bill
  const receive = (fields: object) =>
    ask<string>('CustomReceive/Save', { customId, accountId, receiveAmt: 0, ...fields })
  // Per sale, what it came to less what was paid with it and what was written off later. `owed` is
  // read at each call, so a test may put another sale in a place and see that one instead.
  const open = () =>
    owed.map(saleId => {
      const { handleAmt, receiveAmt, hxAmount } = ask('Sale/Detail', { saleId })
      return handleAmt - receiveAmt - hxAmount
    })
  const bySale = (isOn: boolean) =>
    ask('AppParam/Save', { paramCode: 'setFinance', paramValue: isOn ? '1,0' : '0,0' })
  return { ...company, customId, bill, sell, owed, receive, open, bySale }
}

test('whoever works with a customer learns that money of his waits to be written off; the receipt is for its readers', () => {
  const { ask, as, customId, receive, bySale } = counter()
  ask('Role/Save', { roleName: '销售员' })
  const [{ roleId }] = ask('Role/PageQuery').list
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '10002', menuValue: '1111111111' }] })
  const account = { type: 2, userName: '李', loginName: 'li', loginPassword: '123456', roleIds: roleId }
  const seller = as(ask<string>('User/Save', { ...account, pricePerm: '000001000' }))
  const waits = (who: typeof ask) =>
    who('CustomReceivable/Reconciliation', { correspondingUnitId: customId }).waitingReceipt
  ask('Custom/Update', { customId, shareFlag: 1 })
  bySale(true)
  expect(waits(ask)).toBe(null)
  // This one paid what he owed before his first bill.
  ask('Custom/Update', { customId, initAmt: 50 })
  receive({ receiveAmt: 50, receiveCode: 'SK6' })
  expect(waits(ask)).toBe(null)
  // The debt is now 20 + 60 - 50 = 30, less than the 60 his sales leave open, so the receipt
  // counts as waiting. With 50 at first both sides were 60 and nothing waited. The seller learns
  // that there is a receipt but not its number, as his role does not read receipts.
  ask('Custom/Update', { customId, initAmt: 20 })
  expect([waits(ask), waits(seller)]).toEqual([{ receiveCode: 'SK6' }, { receiveCode: null }])
})

test('a receipt settles the chosen sales, once, and opens them again when it is void', () => {
  const { ask, db, owed, receive, open, bySale, figures } = counter()
  bySale(true)
  const before = figures()
  const hxRecordList = [
    { saleId: owed[0], hxAmount: 10 },
    { saleId: owed[1], hxAmount: 15.5 },
    { saleId: owed[2], hxAmount: 0 },
  ]
  // The receipt is worth 30 + 1.5 = 31.5, of which 25.5 is written off here and 6 stays free. The
  // debt falls by the whole 31.5 but the account gains only 30, as a discount brings no money.
  const receiveId = receive({ receiveAmt: 30, discountAmt: 1.5, hxRecordList })
  expect(open()).toEqual([0, 4.5, 30])
  expect(figures()).toMatchObject({ debt: before.debt - 31.5, account: before.account + 30 })
  expect(ask('CustomReceive/Detail', { receiveId })).toMatchObject({ hxAmount: 25.5, hxStatus: 1 })

  const append = (saleId: string | undefined, hxAmount: number) =>
    ask('CustomReceive/AppendHxRecord', { receiveId, hxRecordList: [{ saleId, hxAmount }] })
  // Each limit is passed by a single cent: the second sale has 4.5 open and the receipt has 6
  // left. Exactly 6 is then accepted and turns the status from 1 to 2.
  expect(() => append(owed[1], 4.51)).toThrow('不能大于本单可核金额')
  expect(() => append(owed[2], 6.01)).toThrow('不能大于收款合计金额')
  expect(() => append(owed[2], -1)).toThrow('不能为负数')
  append(owed[2], 6)
  expect(ask('CustomReceive/Detail', { receiveId }).hxStatus).toBe(2)

  // A second phone had chosen the same sale: nothing of its receipt is kept.
  expect(() => receive({ receiveAmt: 10, hxRecordList: [{ saleId: owed[0], hxAmount: 10 }] })).toThrow(
    '可核金额',
  )
  expect(() => receive({ receiveAmt: -5 })).toThrow('不能为负数')
  expect(() => receive({ receiveAmt: 5, discountAmt: -5 })).toThrow('不能为负数')
  expect(ask('CustomReceive/PageQuery').total).toBe(1)

  // Voiding has to undo the write-offs of the first save and the appended one alike, and return
  // debt and account to where they began.
  ask('CustomReceive/WriteBack', { receiveIds: receiveId })
  expect(open()).toEqual([10, 20, 30])
  expect(figures()).toEqual(before)
  expect(() => append(owed[2], 6)).toThrow('作废单据不可核销')
  expect(checkBooks(db)).toEqual([])
})

test('without write-off by hand, money settles the oldest sales first, money paid ahead too', () => {
  const { ask, owed, receive, open, sell, line, db } = counter()
  // 25 pays the first sale and 15 of the second. The next 45 pays the remaining 5 and 30, which
  // leaves 10 ahead for the sale that follows.
  const first = receive({ receiveAmt: 25 })
  expect(open()).toEqual([0, 5, 30])
  receive({ receiveAmt: 45 })
  expect(open()).toEqual([0, 0, 0])
  const later = sell([line(1, 12)])
  expect(ask('Sale/Detail', { saleId: later })).toMatchObject({ hxAmount: 10 })
  // With the 25 gone, the remaining 45 is spread anew from the oldest: 10, 20 and 15 of the third,
  // and the later sale loses its 10.
  ask('CustomReceive/WriteBack', { receiveIds: first })
  expect(open()).toEqual([0, 0, 15])
  ask('Sale/WriteBack', { saleIds: owed[2] })
  // The third sale is void by now, so only the first two are compared.
  expect(open().slice(0, 2)).toEqual([0, 0])
  expect(checkBooks(db)).toEqual([])
})

test.each([true, false])(
  'what a customer pays on his first debts stays there, though he has paid a deposit for an order (by hand: %s)',
  isByHand => {
    const { ask, bill, productId, piece, customId, receive, open, bySale } = counter()
    bySale(isByHand)
    ask('Custom/Update', { customId, initAmt: 50 })
    const ordered = { productId, skuId: 'water', productUnitId: piece, offerCount: 10, offerPrice: 10 }
    // The deposit belongs to its order. If it counted here, the debt would seem to be 20 while 60
    // is open, and the receipt would wrongly show as waiting. The 50 received covers just the debt
    // from before.
    ask('SaleOffer/Save', { ...bill, depositAmt: 40, sysSaleOfferDetailList: [ordered] })
    receive({ receiveAmt: 50 })
    const { waitingReceipt } = ask('CustomReceivable/Reconciliation', { correspondingUnitId: customId })
    expect([open(), waitingReceipt]).toEqual([[10, 20, 30], null])
  },
)

test('a sale that is put right and dated as before is paid as before, with what had settled newer ones meanwhile', () => {
  const { ask, owed, receive, open, sell, line, db } = counter()
  receive({ receiveAmt: 10 })
  // The 10 that had paid the January sale moves on to February, which then has 10 open instead of
  // 20.
  ask('Sale/WriteBack', { saleIds: owed[0] })
  expect(open().slice(1)).toEqual([10, 30])
  // The old date makes the new sale the oldest again, so the 10 comes back to it: 12 - 10 = 2
  // open, and February is at 20 once more. Taking the void sale's place in `owed` lets `open` read
  // the new one.
  owed[0] = sell([line(1, 12)], { saleDate: '2026-01-01 10:00:00' })
  expect(open()).toEqual([2, 20, 30])
  expect(checkBooks(db)).toEqual([])
})

test('a statement tells by month what its sales and returns leave open, as their lists do', () => {
  const { ask, sell, line, bill, bySale } = counter()
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '老王面馆', classId, initAmt: 50 })
  const given = { ...bill, customId }
  const buys = (month: number, count: number, receiveAmt = 0) =>
    sell([line(count, 10)], { customId, receiveAmt, saleDate: `2026-0${month}-10 10:00:00` })
  buys(1, 10)
  buys(2, 8, 10)
  const { productId, skuId, productUnitId } = line(0, 0)
  ask('SaleReturn/Save', {
    ...given,
    inStatus: 1,
    returnDate: '2026-02-20 10:00:00',
    sysSaleReturnDetailList: [{ productId, skuId, productUnitId, returnCount: 3, returnPrice: 10 }],
  })
  // Reads the same month from the documents' own list. The range ends on the 28th, which is enough
  // because the bills here are dated the 10th and the 20th.
  const openBy = (field: string, type: string, month: string) =>
    ask(`${type}/PageQueryTotal`, {
      customId,
      isWriteBack: 0,
      busiDateStart: `${month}-01`,
      busiDateEnd: `${month}-28`,
    })[field]
  /** Month by month: sold, open of it, open of what came back. */
  const months = () =>
    ask('CustomReceivable/Reconciliation', {
      correspondingUnitId: customId,
      startMonth: '2026-01',
      endMonth: '2026-03',
    }).arrearsMonthList.map((month: Record<string, number>) => {
      // The comparison with the lists sits inside the mapping, so each call of `months` also
      // checks that statement and lists agree at that moment.
      const open = month.receviveArrearsAmt! - month.saleHxAmount!
      const toReturn = month.payArrearsAmt! - month.saleReturnHxAmount!
      expect(openBy('openAmt', 'Sale', String(month.month))).toBe(open)
      expect(openBy('openAmt', 'SaleReturn', String(month.month))).toBe(toReturn)
      return [month.month, month.saleAmt, open, toReturn]
    })
  // First the 50 from before, then what is left of January, then a part of February.
  ask('CustomReceive/Save', { ...given, receiveAmt: 140 })
  expect(months()).toEqual([
    ['2026-02', 80, 50, 0],
    ['2026-01', 100, 0, 0],
  ])
  // What is paid beyond a sale settles another one, and counts once.
  buys(3, 1, 30)
  expect(months().slice(0, 2)).toEqual([
    ['2026-03', 10, 0, 0],
    ['2026-02', 80, 30, 0],
  ])
  // By hand, money settles what it is written off against.
  bySale(true)
  // This receipt names no sale, so it stays unassigned while write-off is by hand. Switching back
  // has to spread money that is already booked, which closes the 30 left in February.
  ask('CustomReceive/Save', { ...given, receiveAmt: 30 })
  expect(months()[1]).toEqual(['2026-02', 80, 30, 0])
  bySale(false)
  expect(months()[1]).toEqual(['2026-02', 80, 0, 0])

  // A month in which he only paid is one, too.
  const opening = ask<string>('Custom/Save', { customName: '老李烟酒', classId, initAmt: 50 })
  const paid = { ...bill, customId: opening, receiveAmt: 20, receiveDate: '2026-03-05 10:00:00' }
  ask('CustomReceive/Save', paid)
  // Saved and voided at once: a void payment must not make February a month of the statement.
  ask('CustomReceive/WriteBack', {
    receiveIds: ask('CustomReceive/Save', { ...paid, receiveDate: '2026-02-05 10:00:00' }),
  })
  expect(
    ask('CustomReceivable/Reconciliation', {
      correspondingUnitId: opening,
      startMonth: '2026-01',
      endMonth: '2026-03',
    }).arrearsMonthList,
  ).toMatchObject([{ month: '2026-03', saleAmt: 0, receviveArrearsAmt: 0 }])
})

test.each([true, false])(
  'what a customer paid ahead before his first bill settles his oldest sales',
  isOn => {
    const { ask, sell, line, bySale, db } = counter()
    bySale(isOn)
    const { classId } = ask('CustomClass/RootQuery')
    const customId = ask<string>('Custom/Save', {
      customName: '老王面馆',
      classId,
      initAmt: 5,
      prepaidAmt: 50,
    })
    // Of the 50 paid ahead, 5 goes to the opening debt. The other 45 covers the first sale's 30
    // and 15 of the second, whichever way the setting stands.
    const sales = [3, 4].map(count =>
      sell([line(count, 10)], { customId, saleDate: `2026-0${count}-01 10:00:00` }),
    )
    const settled = () => sales.map(saleId => ask('Sale/Detail', { saleId }).hxAmount)
    expect(settled()).toEqual([30, 15])
    expect(ask('CustomReceive/PageQuerForHx', { saleId: sales[0], customId, queryType: 1 }).list).toEqual([])
    // Lowering the amount later has to spread it again: 25 - 5 leaves 20, all for the first sale.
    ask('Custom/Update', { customId, prepaidAmt: 25 })
    expect(settled()).toEqual([20, 0])
    // `shift` takes the void sale out of `sales`, so `settled` reads only the second one, which
    // now receives the 20.
    ask('Sale/WriteBack', { saleIds: sales.shift() })
    expect(settled()).toEqual([20])
    expect(checkBooks(db)).toEqual([])
  },
)

test('payments and goods sent back settle a supplier’s oldest purchases, whoever writes off sales by hand', () => {
  const { ask, db, bySale, line, bill, warehouseId } = counter()
  // The setting concerns sales only; purchases are expected to settle by age all the same.
  bySale(true)
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Supplier'`)!
  const supplierId = ask<string>('Supplier/Save', { supplierName: '粮油批发', classId, initAmt: 5 })
  const { productId, skuId, productUnitId } = line(0, 0)
  const goods = { productId, skuId, productUnitId }
  const given = { supplierId, warehouseId, accountId: bill.accountId }
  const bought = [1, 2, 3].map(buyCount =>
    ask<string>('Buy/Save', {
      ...given,
      inStatus: 1,
      buyDate: `2026-0${buyCount}-01 10:00:00`,
      sysBuyDetailList: [{ ...goods, buyCount, buyPrice: 10 }],
    }),
  )
  const settled = () => bought.map(buyId => ask('Buy/Detail', { buyId }).hxAmount)

  // The 4 for returned goods goes to the oldest purchase although 5 is owed from before.
  ask('BuyReturn/Save', {
    ...given,
    outStatus: 1,
    sysBuyReturnDetailList: [{ ...goods, returnCount: 1, returnPrice: 4 }],
  })
  expect(settled()).toEqual([4, 0, 0])
  // The first 5 go to what he was owed before.
  const payIds = ask<string>('SupplierPay/Save', { ...given, payAmt: 20, discountAmt: 1 })
  expect(settled()).toEqual([10, 10, 0])
  expect(ask('Buy/PageQuery', { isNeedHx: 1 }).total).toBe(2)
  ask('SupplierPay/WriteBack', { payIds })
  expect(settled()).toEqual([4, 0, 0])
  expect(checkBooks(db)).toEqual([])
})

test('a balance is the sum of its flow: a customer’s, a supplier’s and an account’s', () => {
  const { ask, customId, sell, line, receive, bill, db } = counter()
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Supplier'`)!
  const supplierId = ask('Supplier/Save', {
    supplierName: '粮油批发',
    classId,
    initAmt: 80.35,
    prepaidAmt: 0.3,
  })
  ask('Custom/Update', { customId, initAmt: 12.1, prepaidAmt: 3.33 })
  ask('SupplierPay/Save', { supplierId, accountId: bill.accountId, payAmt: 20.15, discountAmt: 0.01 })
  sell([line(2, 10)], { receiveAmt: 7.07, discountAmt: 1 })
  const ordered = { ...line(2, 10), offerCount: 2, offerPrice: 10 }
  const order = { customId, supplierId, accountId: bill.accountId, depositAmt: 8 }
  ask('SaleOffer/Save', { ...order, sysSaleOfferDetailList: [ordered] })
  ask('BuyOffer/Save', { ...order, sysBuyOfferDetailList: [ordered] })
  receive({ receiveAmt: 9.9, discountAmt: 0.1 })
  // Received and voided at once, so that a void receipt is shown to count neither in the flow nor
  // in the balance.
  ask('CustomReceive/WriteBack', { receiveIds: receive({ receiveAmt: 500 }) })

  // Adds in whole cents, since sums of amounts such as 7.07 and 0.01 could miss by a fraction as
  // floating-point numbers.
  const cents = (amounts: number[]) => amounts.reduce((sum, amount) => sum + Math.round(amount * 100), 0)
  // The page has to hold the whole flow: a row left on a second page would be missing from the
  // sum.
  const flowOf = (path: string, body = {}) => ask(path, { pageSize: 100, ...body }).list
  // A discount is taken off only in rows of these two types. In other rows it is already inside
  // `arrearsAmt` and would count twice.
  const owed = (row: Record<string, number>) =>
    row.arrearsAmt! -
    (row.receiveAmt ?? row.payAmt)! -
    ([103, 104].includes(row.busiType!) ? row.discountAmt! : 0)
  expect(cents(flowOf('CustomReceivable/Flow', { correspondingUnitId: customId }).map(owed))).toBe(
    cents([ask('Custom/Detail', { customId }).totalAmt]),
  )
  // 80.35 - 0.3 - 20.15 - 0.01 - 8 = 51.89: the opening debt less the prepaid amount, the payment
  // with its discount, and the order's deposit.
  expect(cents(flowOf('SupplierHandle/Flow', { correspondingUnitId: supplierId }).map(owed))).toBe(5189)
  expect(ask('Supplier/Detail', { supplierId }).totalAmt).toBe(51.89)
  const { accountId, currentAmt } = ask('Account/PageQuery').list[0]
  const moved = flowOf('CapitalFlow/PageQuery', { accountId })
  expect(cents(moved.map((row: Record<string, number>) => row.inComeAmt! - row.outComeAmt!))).toBe(
    cents([currentAmt]),
  )
})
