/*
 * Plays one month of a shop through the same actions that clients call, and checks that every way
 * of adding it up agrees. Most tests start from a fresh run of the month, ask for reports by day,
 * partner, goods or person, and compare them with shared totals, with the documents behind each
 * figure and with the ledgers. The order of events matters, as the purchase sets the costs of all
 * that follows. The last two tests use the bare shop to look at exchanges between warehouses and
 * at stores without stock.
 */
import { expect, test } from 'vitest'
import type { Row } from '../database.ts'
import { shop } from '../documents/testShop.ts'
import { checkBooks } from '../books.ts'
import { raw, sql } from '../sql.ts'

/**
 * The large page keeps every row on the first page. Sums over a list would otherwise miss what
 * lies beyond the default page size.
 */
const may = { busiDateStart: '2026-05-01', busiDateEnd: '2026-05-31', pageSize: 100 }

/**
 * A month of business with everything that happens to a shop, sold by the owner and by 小李. Water costs 3 a bottle, tea
 * 10 a box; the figures in the tests were worked out by hand.
 */
function month() {
  const at = shop()
  const { db, ask, userId, piece, box, productId, warehouseId, customId: passer } = at
  // Read while the shop has a single account. Once the bank account is added below, this query
  // without a condition could return either of them.
  const accountId = db.value<string>(sql`SELECT accountId FROM Account`)
  ask('Product/Save', {
    productCode: 'SP2',
    productName: '绿茶',
    classId: ask('ProductClass/RootQuery').classId,
    unitList: [{ unitId: piece, isMain: 1, ratio: 1, salePrice: 20 }],
    skuList: [{ skuId: 'tea', upStatus: 1 }],
  })
  const tea = db.value<string>(sql`SELECT productId FROM ProductSku WHERE skuId = 'tea'`)
  // Counts are in pieces unless the fields, which are spread last, name another unit, as the lines
  // in boxes do.
  const goods = (skuId: 'water' | 'tea', fields: object) => ({
    skuId,
    productId: skuId === 'tea' ? tea : productId,
    productUnitId: piece,
    ...fields,
  })
  const { classId } = ask('CustomClass/RootQuery')
  const customId = ask<string>('Custom/Save', { customName: '面馆', classId })
  const supplierId = ask<string>('Supplier/Save', {
    supplierName: '厂家',
    classId: ask('SupplierClass/RootQuery').classId,
  })

  ask('Role/Save', { roleName: '销售员' })
  const [{ roleId }] = ask('Role/PageQuery').list
  const menuList = ['10002', '50001', '50002', '50003', '50005'].map(menuId => ({
    menuId,
    menuValue: '1111111111',
  }))
  ask('RoleMenu/Save', { roleId, menuList })
  // He sees others' documents, but neither purchase prices nor costs.
  const account = { type: 2, userName: '小李', loginName: 'li', loginPassword: 'secret' }
  ask('User/Save', { ...account, roleIds: roleId, pricePerm: '001011010' })
  const li = db.value<string>(sql`SELECT userId FROM User WHERE loginName = 'li'`)

  const place = { warehouseId, accountId }
  const day = (date: number) => `2026-05-${String(date).padStart(2, '0')} 09:00:00`
  // Two boxes at 48, six bottles at 4 and twenty boxes of tea at 10 make 96 + 24 + 200 = 320
  // without tax, for 24 + 6 + 20 = 50 pieces. Tax is 12.48 + 3.12 = 15.6.
  const buy = {
    ...place,
    supplierId,
    inStatus: 1,
    buyDate: day(1),
    otherFee: 10,
    discountAmt: 5,
    payAmt: 100,
    sysBuyDetailList: [
      goods('water', { buyCount: 2, buyPrice: 48, taxRate: 13, taxAmt: 12.48, productUnitId: box }),
      goods('water', { buyCount: 6, buyPrice: 4, taxRate: 13, taxAmt: 3.12 }),
      goods('tea', { buyCount: 20, buyPrice: 10 }),
    ],
  }
  // This has to come before the sales, since it sets their costs. The shop starts with 30 bottles
  // at 2; 30 more for 120 make 180 for 60 bottles, or 3 each. The fee of 10 and the discount of 5
  // stay out of the cost and show up in the profit as items of their own.
  ask('Buy/Save', buy)
  // The fields come last so that a call can replace any default: another customer and seller, or
  // the exact time of the sale in June, for which the day given first has no effect.
  const sale = (date: number, lines: object[], fields = {}) =>
    ask<string>('Sale/Save', {
      ...place,
      customId,
      busiUserId: userId,
      outStatus: 1,
      saleType: 0,
      saleDate: day(date),
      sysSaleDetailList: lines,
      ...fields,
    })
  // Comes to 50 + 40 + 0 = 90. The gift brings no money but still counts as a bottle sold and
  // costs 3, so the cost is 11 × 3 + 2 × 10 = 53 and the profit 37.
  sale(
    3,
    [
      goods('water', { saleCount: 10, salePrice: 5 }),
      goods('tea', { saleCount: 2, salePrice: 20, taxRate: 13, taxAmt: 5.2 }),
      goods('water', { saleCount: 1, salePrice: 0, giftFlag: 1 }),
    ],
    { otherFee: 6, discountAmt: 9, receiveAmt: 40 },
  )
  const byLi = { customId: passer, busiUserId: li }
  // One box is 12 bottles, so this costs 36 and earns 18, while the count of goods sold rises by
  // 12, not by 1.
  sale(5, [goods('water', { saleCount: 1, salePrice: 54, productUnitId: box })], { ...byLi, receiveAmt: 54 })
  ask('SaleReturn/Save', {
    ...place,
    customId,
    busiUserId: userId,
    inStatus: 1,
    returnDate: day(6),
    otherFee: 1,
    sysSaleReturnDetailList: [goods('water', { returnCount: 2, returnPrice: 5 })],
  })
  // Type 1 goes out and type 0 comes back: water for 25 counts as sold at a cost of 15, tea for 20
  // as returned at a cost of 10. The customer pays the difference of 5. Both warehouses are the
  // same here; the test of exchanges further down tells them apart.
  ask('Excha/Save', {
    ...byLi,
    accountId,
    outWarehouseId: warehouseId,
    inWarehouseId: warehouseId,
    exchaDate: day(10),
    status: 1,
    receiveAmt: 5,
    realReceiveAmt: 5,
    sysExchaDetailList: [
      goods('tea', { exchaType: 0, exchaCount: 1, price: 20 }),
      goods('water', { exchaType: 1, exchaCount: 5, price: 5 }),
    ],
  })
  // A sale that is taken back at once must leave no trace in any figure. Its price of 7 occurs
  // nowhere else, so its 35 would show in the sums if it were counted.
  const saleIds = sale(12, [goods('water', { saleCount: 5, salePrice: 7 })])
  ask('Sale/WriteBack', { saleIds })
  ask('CustomReceive/Save', { customId, accountId, receiveDate: day(15), receiveAmt: 20, discountAmt: 2 })
  ask('SupplierPay/Save', { supplierId, accountId, payDate: day(16), payAmt: 50, discountAmt: 3 })
  // Tea that cost 20 goes back for 18, and the loss of 2 appears in the profit as a difference of
  // its own.
  ask('BuyReturn/Save', {
    ...place,
    supplierId,
    outStatus: 1,
    returnDate: day(20),
    sysBuyReturnDetailList: [goods('tea', { returnCount: 2, returnPrice: 9 })],
  })
  for (const [financeType, financeAmt] of [
    [1, 30],
    [2, 12],
  ]) {
    const { classId: financeClassId } = ask('FinanceClass/RootQuery', { financeType })
    const flow = { financeType, financeAmt, financeClassId, accountId, financeDate: day(21) }
    ask('FinanceFlow/Save', flow)
  }
  ask('Account/Save', { accountCode: '002', accountName: '银行' })
  const destAccount = db.value<string>(sql`SELECT accountId FROM Account WHERE accountCode = '002'`)
  const moved = { sourceAccount: accountId, destAccount, transAmt: 50, feeAmt: 1, transDate: day(22) }
  // Only the fee of 1 is lost. The 50 leave one account and reach the other, so they must not
  // change the profit.
  ask('AccountTrans/Save', moved)
  // The next month begins.
  sale(31, [goods('water', { saleCount: 1, salePrice: 5 })], { saleDate: '2026-06-01 00:00:00' })
  // The customer saved here replaces the one that came with the shop, which stays available as
  // passer. The order of the spread decides that.
  return { ...at, li, customId, passer }
}

/** What all of them have to come to, whatever they are told by. */
const total = {
  saleAmt: 169,
  saleTaxAmt: 5.2,
  saleCount: 30,
  saleOtherAmt: 6,
  discountAmt: 9,
  costAmt: 104,

  grossProfitAmt: 65,
  returnAmt: 30,
  returnTaxAmt: 0,
  returnCount: 3,
  returnOtherAmt: 1,
  returnCostAmt: 16,
}

/**
 * Takes off the noise of adding floating-point numbers, down to the 1/10000 in which the database
 * keeps amounts.
 */
const round = (amount: number) => Math.round(amount * 1e4) / 1e4
/**
 * A figure missing from a row makes its sum NaN, so the comparison fails rather than passing
 * unnoticed. A figure that is null adds 0.
 */
const added = (rows: Row[], names = Object.keys(total)) =>
  Object.fromEntries(names.map(name => [name, round(rows.reduce((sum, row) => sum + row[name], 0))]))

test('a month comes to the same by day, customer, goods and seller, and each figure to its documents', () => {
  const { db, ask, customId, passer } = month()
  const list = (path: string, body = {}) => ask<{ list: Row[] }>(path, { ...may, ...body }).list

  // The exchange of the 10th stands on both sides, with 25 sold and 20 returned. The 6th has only
  // a return and still gets a row, with no bills of sale. The 12th has none, because its sale was
  // written back, and neither has the 1st, which saw only the purchase.
  const days = list('ReportForSale/PageQueryForBusiDate')
  expect(
    days.map(({ busiDate, saleBillCount, saleAmt, returnAmt }) => [
      busiDate,
      saleBillCount,
      saleAmt,
      returnAmt,
    ]),
  ).toEqual([
    ['2026-05-10', 1, 25, 20],
    ['2026-05-06', 0, 0, 10],
    ['2026-05-05', 1, 54, 0],
    ['2026-05-03', 1, 90, 0],
  ])
  expect(added(days)).toEqual(total)

  const customers = list('ReportForSale/PageQueryForCustom')
  expect(customers).toMatchObject([
    { customId, customName: '面馆', saleAmt: 90, returnAmt: 10, costAmt: 53, grossProfitAmt: 37 },
    { customId: passer, saleAmt: 79, returnAmt: 20, costAmt: 51, returnCostAmt: 10 },
  ])
  expect(added(customers)).toEqual(total)

  // Fee and discount of a bill are shared among its lines by amount. Of the 90 sold on the 3rd,
  // water has 50 and tea 40, so the discount of 9 splits into 5 and 4, and the fee of 6 into 3.33
  // and 2.67. The gift, at a price of 0, bears nothing.
  const goods = list('ReportForSale/PageQueryForProduct')
  expect(goods).toMatchObject([
    {
      productName: '矿泉水',
      unitName: '个',
      saleAmt: 129,
      saleCount: 28,
      costAmt: 84,
      saleOtherAmt: 3.33,
      discountAmt: 5,
    },
    {
      productName: '绿茶',
      saleAmt: 40,
      saleCount: 2,
      returnCount: 1,
      saleTaxAmt: 5.2,
      saleOtherAmt: 2.67,
      discountAmt: 4,
    },
  ])
  expect(added(goods)).toEqual(total)
  const { saleAmt, saleCount, returnAmt, returnCount } = total
  expect(ask('ReportForSale/PageQueryForProductTotal', may)).toEqual({
    saleAmt,
    saleCount,
    returnAmt,
    returnCount,
  })
  expect(ask('ReportForSale/PageQueryForProductTotal', { ...may, productName: '绿' })).toMatchObject({
    saleAmt: 40,
  })

  // In this report saleCount and returnCount are numbers of bills, not of pieces: the seller has
  // the sale of the 5th and the exchange. That is why only the amounts are compared with the
  // totals below.
  const people = list('ReportForPerformance/PageQueryForEmployee')
  expect(people).toMatchObject([
    { saleAmt: 90, saleCount: 1, returnCount: 1 },
    { busiUserName: '小李', saleAmt: 79, grossProfitAmt: 28, saleCount: 2, returnCount: 1 },
  ])
  const amounts = Object.keys(total).filter(name => name.endsWith('Amt'))
  expect(added(people, amounts)).toEqual(
    Object.fromEntries(amounts.map(name => [name, total[name as 'saleAmt']])),
  )

  // Each figure is reached in three ways: as the sum of its listed documents, as the total that
  // the server gives, and as the totals of water and tea together. The last goes over lines
  // instead of whole documents, so it fails if the two sets of SQL terms drift apart. worthAmt is
  // what was sold less what came back, 169 - 30.
  for (const [figure, amount] of Object.entries({ ...total, worthAmt: 139 })) {
    const asked = { figure, ...may }
    expect(added(list('ReportForSale/PageQueryForBill', asked), ['amt']), figure).toEqual({ amt: amount })
    expect(ask('ReportForSale/PageQueryForBillTotal', asked), figure).toBeCloseTo(amount, 6)
    const ofGoods = goods.map(({ skuId }) => ask('ReportForSale/PageQueryForBillTotal', { ...asked, skuId }))
    expect(ofGoods[0] + ofGoods[1], figure).toBeCloseTo(amount, 6)
  }
  // Here returns count against the sales: 129 of water sold less the 10 returned.
  expect(added(list('Sale/DetailPageQuery', { skuId: 'water' }), ['saleAmt'])).toEqual({ saleAmt: 119 })
  expect(checkBooks(db)).toEqual([])
})

test('purchases come to the same by day, supplier and goods', () => {
  const { ask } = month()
  const bought = {
    buyAmt: 320,
    buyCount: 50,
    buyTaxAmt: 15.6,
    buyOtherAmt: 10,
    returnAmt: 18,
    returnCount: 2,
    returnTaxAmt: 0,
    returnOtherAmt: 0,
  }
  for (const by of ['BusiDate', 'Supplier', 'Product']) {
    const { list } = ask(`ReportForBuy/PageQueryFor${by}`, may)
    expect(added(list, Object.keys(bought)), by).toEqual(bought)
  }
  // The list of purchases tells the same beneath its bills.
  expect(ask('Buy/DetailPageTotal', may)).toEqual({ buyAmt: 320, buyCount: 50, taxAmt: 15.6, realAmt: 335.6 })
  // 60 bottles were there, 28 sold, 2 came back, and one was sold in June.
  expect(ask('ReportForBuyAndSale/PageQueryForProduct', may).list).toMatchObject([
    { productName: '矿泉水', buyCount: 30, saleCount: 28, saleReturnCount: 2, saleAmt: 129, realCount: 33 },
    { productName: '绿茶', buyCount: 20, buyReturnCount: 2, saleCount: 2, saleReturnCount: 1, realCount: 17 },
  ])
  // A day before all business. Goods in stock are listed nevertheless, and their figures have to
  // be 0 instead of null.
  const before = { busiDateStart: '2026-04-01', busiDateEnd: '2026-04-01' }
  const [still] = ask('ReportForBuyAndSale/PageQueryForProduct', before).list
  expect(still).toMatchObject({ buyCount: 0, saleCount: 0, saleAmt: 0 })
})

test('profit is what money, debts and goods gained, but for taxes', () => {
  const { db, ask } = month()
  const items = ask<{ financeType: number; financeName: string; financeAmt: number }[]>(
    'ReportForProfit/List',
    may,
  )
  const side = (type: number) =>
    Object.fromEntries(
      items.filter(item => item.financeType === type).map(item => [item.financeName, item.financeAmt]),
    )
  // The fee on sales, the discount on the purchase and the one on the payment are gains beside the
  // gross profit. The purchase return is listed here with a minus, not among the losses.
  expect(side(1)).toEqual({
    销售毛利: 65,
    销售其他费用: 6,
    进货优惠: 5,
    进货退货差额: -2,
    付款优惠: 3,
    日常收入: 30,
  })
  // A return costs only the profit that was lost with it: 30 given back less goods worth 16 makes
  // 14.
  expect(side(2)).toEqual({
    退货额: 14,
    退货其他费用: 1,
    整单优惠: 9,
    进货其他费用: 10,
    收款优惠: 2,
    转账手续费: 1,
    日常支出: 12,
  })
  const profit = items.reduce(
    (sum, { financeType, financeAmt }) => sum + (financeType === 1 ? 1 : -1) * financeAmt,
    0,
  )
  // Gains of 107 less losses of 49.
  expect(profit).toBe(58)

  // Dates are compared as text. '2026-06-01 00:00:00' is longer than '2026-06' and so comes after
  // it, which leaves the sale of June out, while every moment of May lies between the bounds.
  const gained = (ledger: string, amt: string, type = 'type > 100') =>
    db.value(
      sql`SELECT total(${raw(amt)}) / 1e4 FROM ${raw(ledger)}
        WHERE isWriteBack = 0 AND busiDate BETWEEN '2026-05' AND '2026-06' AND ${raw(type)}`,
    )
  // What is still owed on a move. For the customer types it is money to come and is added; for the
  // supplier types it is money to be paid and is taken off.
  const debts = 'arrearsAmt - paidAmt - discountAmt'
  // Debts and payments contain the tax, the profit does not. Sales took in 5.2 and purchases cost
  // 15.6, so the ledgers show 10.4 less than the profit: 47.6 instead of 58.
  const taxes = 5.2 - 15.6
  expect(
    round(
      gained('MoneyMove', 'amt') +
        gained('PartnerMove', debts, 'type IN (103, 201, 202, 250)') -
        gained('PartnerMove', debts, 'type IN (104, 301, 302)') +
        gained('StockMove', 'costAmt') -
        taxes,
    ),
  ).toBe(profit)
  // Only daily outcome belongs here. The fee of the transfer, though a loss in the profit, is not
  // part of it.
  expect(ask('ReportForProfit/IncomeAndOutcome', { ...may, financeType: 2 })).toEqual([
    { className: expect.any(String), financeAmt: 12 },
  ])
  expect(ask('ReportForProfit/PageQueryForBill', { ...may, figure: '整单优惠' }).list).toMatchObject([
    { amt: 9 },
  ])
})

test('the day of the business tells bills with tax, fee and discount, and what is open of them', () => {
  const { ask } = month()
  // Amounts are those of whole bills: 169 + 5.2 + 6 - 9 = 171.2 sold and 320 + 15.6 + 10 - 5 =
  // 340.6 bought. The exchange counts among both the 3 sales and the 2 returns. Money handed over
  // with a bill, the 100 for the purchase or the 40 for the first sale, is not in payAmt and
  // receiveAmt, which hold later settlements.
  const data = ask<Row>('ReportBIForManage/BusiData', may)
  expect(data).toMatchObject({
    saleCount: 3,
    saleAmt: 171.2,
    saleReturnCount: 2,
    saleReturnAmt: 31,
    buyCount: 1,
    buyAmt: 340.6,
    buyReturnCount: 1,
    buyReturnAmt: 18,
    payAmt: 50,
    receiveAmt: 20,
  })
  // The keys of the answer serve as names of figures, so each number shown must also have
  // documents that add up to it.
  for (const [figure, amount] of Object.entries(data))
    expect(ask('ReportBIForManage/PageQueryForBillTotal', { ...may, figure }), figure).toBeCloseTo(amount, 6)
  // Nothing happened between the purchase of the 1st and the sale of the 3rd. The set shrinks to a
  // single 0 only if no figure is null or missing a value.
  const closed = { busiDateStart: '2026-05-02', busiDateEnd: '2026-05-02' }
  expect(new Set(Object.values(ask('ReportBIForManage/BusiData', closed)))).toEqual(new Set([0]))
})

test('a seller sees his own figures and no costs, whatever documents he may read', () => {
  const { db, as, li, userId } = month()
  const ask = as(li)
  const hidden = { costAmt: null, returnCostAmt: null, grossProfitAmt: null, grossProfitRate: null }
  for (const path of [
    'ForSale/PageQueryForCustom',
    'ForSale/PageQueryForProduct',
    'ForPerformance/PageQueryForEmployee',
  ]) {
    // Of the 169 sold, 79 are his. Costs come back as null rather than 0, which would read as
    // goods that cost nothing.
    const { list } = ask<{ list: Row[] }>(`Report${path}`, may)
    expect(added(list, ['saleAmt']), path).toEqual({ saleAmt: 79 })
    expect(list[0], path).toMatchObject(hidden)
  }
  // Asking for the owner's sales is not refused; his own limit and this filter together simply
  // leave nothing.
  expect(ask('ReportForSale/PageQueryForBusiDate', { ...may, busiUserId: userId }).list).toEqual([])
  expect(ask('ReportForBuy/PageQueryForBusiDate', may).list).toEqual([])
  // What the lists blank out must be refused here as well, or the documents would give the hidden
  // costs away one by one.
  for (const figure of ['costAmt', 'grossProfitAmt', 'returnCostAmt'])
    expect(() => ask('ReportForSale/PageQueryForBill', { ...may, figure })).toThrow('无此操作权限')
  // Bill by bill, the profit of the whole store would tell what goods cost, and what others sold.
  const profit = { ...may, figure: '销售毛利' }
  expect(() => ask('ReportForProfit/PageQueryForBill', profit)).toThrow('无此操作权限')
  expect(() => ask('ReportForProfit/PageQueryForBillTotal', profit)).toThrow('无此操作权限')
  // With this other permission the same request is answered, but only with his own two bills: the
  // sale of the 5th, which earned 18, and the exchange, which earned 10.
  db.run(sql`UPDATE User SET pricePerm = '001000010' WHERE userId = ${li}`)
  expect(ask('ReportForProfit/PageQueryForBill', profit).list).toMatchObject([
    { busiUserName: '小李' },
    { busiUserName: '小李' },
  ])
  // The home tab tells everyone what he sold, also without the right to any report.
  db.run(sql`DELETE FROM UserRole`)
  expect(added(ask('ReportForSale/PageQueryForBusiDate', may).list, ['saleAmt'])).toEqual({ saleAmt: 79 })
})

test('an exchange counts as sold where its goods left, and as returned where the others came back', () => {
  const { db, ask, warehouseId, customId, piece, box, productId } = shop()
  ask('Warehouse/Save', { warehouseName: '退货仓', warehouseCode: 'TH' })
  const inWarehouseId = db.value<string>(sql`SELECT warehouseId FROM Warehouse WHERE warehouseCode = 'TH'`)
  const water = { productId, skuId: 'water' }
  // Twelve bottles leave for 30 at a cost of 24, and two come back for 6 at a cost of 4. The
  // customer pays the difference of 24.
  ask('Excha/Save', {
    customId,
    outWarehouseId: warehouseId,
    inWarehouseId,
    exchaDate: '2026-05-10 09:00:00',
    status: 1,
    receiveAmt: 24,
    sysExchaDetailList: [
      { ...water, productUnitId: box, exchaType: 1, exchaCount: 1, price: 30 },
      { ...water, productUnitId: piece, exchaType: 0, exchaCount: 2, price: 3 },
    ],
  })
  // The zeros matter: each warehouse must show its own half of the exchange and nothing of the
  // other.
  const nothing = { saleAmt: 0, saleCount: 0, costAmt: 0, returnAmt: 0, returnCount: 0, returnCostAmt: 0 }
  const sold = { ...nothing, saleAmt: 30, saleCount: 12, costAmt: 24 }
  const back = { ...nothing, returnAmt: 6, returnCount: 2, returnCostAmt: 4 }
  for (const [place, figures] of [
    [warehouseId, sold],
    [inWarehouseId, back],
  ] as const) {
    const asked = { ...may, warehouseId: place }
    for (const by of ['BusiDate', 'Custom', 'Product'])
      expect(ask(`ReportForSale/PageQueryFor${by}`, asked).list, by).toMatchObject([figures])
    expect(ask('ReportForBuyAndSale/PageQueryForProduct', asked).list).toMatchObject([
      { saleAmt: figures.saleAmt, saleReturnAmt: figures.returnAmt },
    ])
    for (const [figure, amount] of Object.entries(figures))
      expect(ask('ReportForSale/PageQueryForBillTotal', { ...asked, figure }), figure).toBe(amount)
    // The list must have exactly one entry, so items that come to 0 are left out. Sold for 30 at a
    // cost of 24 earns 6; returned for 6 with goods worth 4 loses 2.
    expect(ask('ReportForProfit/List', asked)).toMatchObject([
      place === warehouseId
        ? { financeName: '销售毛利', financeAmt: 6 }
        : { financeName: '退货额', financeAmt: 2 },
    ])
  }
})

test('of one store, what is left of the goods is what lies in its own warehouses', () => {
  const { ask } = shop()
  ask('Branch/Save', { branchCode: '02', branchName: '二店' })
  // The second store has no warehouse, so the goods neither moved nor lie in stock there and its
  // list is empty, instead of showing the 30 bottles of the first.
  const left = ask<{ list: Row[] }>('Branch/PageQuery').list.map(({ branchId }) =>
    ask<{ list: Row[] }>('ReportForBuyAndSale/PageQueryForProduct', { queryBranchId: branchId }).list.map(
      ({ realCount }) => realCount,
    ),
  )
  expect(left).toEqual([[30], []])
})
