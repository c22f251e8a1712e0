/*
 * Checks that reports agree with one another and with the documents behind them, and that a seller
 * sees no more than she may. shop() puts a sale and a return of today on top of the sample
 * company, through the service. The tests then read totals on the screen, sum up the rows with
 * added(), and compare both with what the service replies.
 */
import { expect, test } from 'vitest'
import { ask, startService } from './app'
import { aUser, type User } from './user'

interface List<Row> {
  list: Row[]
}

/** The sample company, in which a new customer bought three woks today, with a discount, and brought one back. */
async function shop() {
  const service = await startService()
  const main = await ask(service)
  // An empty list gives undefined despite the type, and the destructuring at the callers then
  // throws.
  const first = async <Row>(action: string, body = {}) => (await main<List<Row>>(action, body)).list[0]!
  const { productId, skuId, unitId } = await first<Record<string, string>>('Product/PageQuerySKU', {
    searchKey: '不粘炒锅 28cm',
  })
  const { classId } = await main<{ classId: string }>('CustomClass/RootQuery')
  // A customer of his own has no earlier documents, so his rows hold this sale and this return
  // alone.
  const customId = await main<string>('Custom/Save', { customName: '对账食堂', classId })
  const { warehouseId } = await first<{ warehouseId: string }>('Warehouse/PageQuery', { isDefault: 1 })
  const { accountId } = await first<{ accountId: string }>('Account/PageQuery', { isDefault: 1 })
  const bill = { customId, warehouseId, accountId }
  const wok = { productId, skuId, productUnitId: unitId }
  // Discount and fee make the bill differ from its goods, 3 × 100 = 300. The customer's total
  // below comes to 300 once the return is void, so neither of them enters it.
  await main('Sale/Save', {
    ...bill,
    outStatus: 1,
    saleType: 0,
    discountAmt: 20,
    otherFee: 10,
    sysSaleDetailList: [{ ...wok, saleCount: 3, salePrice: 100 }],
  })
  await main('SaleReturn/Save', {
    ...bill,
    inStatus: 1,
    sysSaleReturnDetailList: [{ ...wok, returnCount: 1, returnPrice: 100 }],
  })
  return { service, main }
}

/** What the rows on the screen come to. */
const added = async (user: User) => {
  // allInnerTexts does not wait for rows, so poll this or wait for a row first; no rows give 0.
  // The typographic minus becomes a plain one before all but digits, points and signs is dropped:
  // −￥1,100.50 turns into −110050 cents. Whole cents keep the sum exact.
  const amounts = await user.page.locator('.row:visible .money').allInnerTexts()
  const cents = amounts.map(text => Math.round(Number(text.replace('−', '-').replace(/[^\d.-]/g, '')) * 100))
  return cents.reduce((sum, amount) => sum + amount, 0) / 100
}

test('today comes to the same on the home tab and on every report, and each figure to its documents', async () => {
  const { service, main } = await shop()
  const [today] = (await main<List<{ saleAmt: number }>>('ReportForSale/PageQueryForBusiDate')).list
  const sold = today!.saleAmt
  const user = await aUser({ service })
  await expect.poll(() => user.counts('销售额(今日)')).toBe(sold)

  await user.opens('报表', '按日期')
  await expect.poll(() => user.counts('销售总额')).toBe(sold)
  // Rounded to cents, since toBe further down allows no trace of binary fractions. The next line
  // shows that the return of 100 is the only one today.
  const net = Math.round((sold - (await user.counts('退货总额'))) * 100) / 100
  expect(net).toBeCloseTo(sold - 100)
  await user.taps('退货总额')
  await expect.poll(() => user.counts('合计')).toBe(100)
  await user.goesBack()
  await user.goesBack()

  await user.taps('按商品')
  await expect.poll(() => user.counts('销售额净值')).toBe(net)
  await user.goesBack()
  await user.taps('业绩')
  // Performance counts sales without deducting returns, hence sold here and net in the reports by
  // product and by customer.
  await expect.poll(() => added(user)).toBe(sold)
  await user.goesBack()

  await user.taps('按客户')
  await user.sees('对账食堂')
  expect(await added(user)).toBe(net)
  await user.taps('对账食堂')
  await user.taps('￥200.00')
  // The sale of 300 less the return of 100; heading and rows must agree on it.
  await expect.poll(() => user.counts('合计')).toBe(200)
  expect(await added(user)).toBe(200)
  await user.taps(/^XT/)
  await user.sees('销售退货详情')

  // Made void there, it counts no more on the way back.
  await user.taps('作废')
  await user.confirms('作废')
  await user.sees('已作废')
  await user.goesBack()
  // With the return void, only the sale of 300 is left. Polled, because the page shows the old sum
  // until it has loaded again.
  await expect.poll(() => user.counts('合计')).toBe(300)
  await user.goesBack()
  await expect.poll(() => user.counts('退货总额')).toBe(0)
})

test('a seller who may see reports finds her own sales in them, and neither cost nor profit', async () => {
  const { service, main } = await shop()
  // The first role in the list has to be the one that the seller below holds. Its rights are saved
  // before she opens the app.
  const { roleId } = (await main<List<{ roleId: string }>>('Role/PageQuery')).list[0]!
  const menuList = ['10002', '50001', '50005'].map(menuId => ({ menuId, menuValue: '1111111111' }))
  await main('RoleMenu/Save', { roleId, menuList })
  // Wide enough to take in all days of the sample, to match the range chosen in the calendar.
  const days = { busiDateStart: '2020-01-01', busiDateEnd: '2099-01-01' }
  const sellers = await main<List<{ busiUserName: string; saleAmt: number }>>(
    'ReportForPerformance/PageQueryForEmployee',
    days,
  )
  const own = sellers.list.find(({ busiUserName }) => busiUserName === '李晓燕')!.saleAmt

  const seller = await aUser({ as: '13800000002', service })
  await seller.opens('报表', '业绩')
  await seller.taps('其他')
  // All days that the shop has been selling.
  await seller.page.locator('.van-calendar__header-action').first().click()
  await seller.page.locator('.van-calendar__day:visible').first().click()
  await seller.page.locator('.van-calendar__header-action').last().click()
  // Days beyond the end of the calendar are drawn but disabled, so the last one that can be tapped
  // is looked for.
  await seller.page.locator('.van-calendar__day:not(.van-calendar__day--disabled):visible').last().click()
  await seller.confirms()
  // The rows add up to her own sales, so no amount of another seller is among them.
  await expect.poll(() => added(seller)).toBe(own)
  await seller.taps('李晓燕')
  // count() does not wait, and on a page that is still empty the 0 below would prove nothing. This
  // text shows that the details are there.
  await seller.sees('退货笔数')
  expect(
    await seller.page
      .getByText(/成本|毛利/)
      .filter({ visible: true })
      .count(),
  ).toBe(0)
})
