/*
 * Sets up a customer and six goods through the service's actions, then makes a sale on screen as
 * the owner would and voids it again. `figures` reads stock, the customer's debt, the account's
 * money and the list's totals in one go; it is taken before the sale, after it and after the
 * voiding. The first and last must be equal, and the middle one is checked against sums worked out
 * by hand.
 */
import { expect, test } from 'vitest'
import { ask } from './app'
import { aUser } from './user'

interface List<Row> {
  list: Row[]
}

/** What five goods and two sizes of an apron cost. */
const prices = {
  圆凳: 104.8,
  方凳: 110.5,
  长凳: 115.7,
  矮柜: 74.4,
  挂钩: 49.4,
  '围裙 S': 7.32,
  '围裙 M': 7.32,
}
/**
 * The keys serve as `skuId` when goods are saved, so stock read back can be matched to them
 * without a lookup.
 */
type Sku = keyof typeof prices

test('a wholesale sale moves stock, debt, money and the list’s totals to the cent, and made void moves them back', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  // Asks for the default record unless `body` says otherwise, since what is spread last wins.
  const first = async (action: string, body = {}) =>
    (await main<List<Record<string, string>>>(action, { pageSize: 1, isDefault: 1, ...body })).list[0]!
  const { warehouseId } = await first('Warehouse/PageQuery')
  const { unitId } = await first('Unit/PageQuery')
  const classOf = async (tree: string) => (await main<{ classId: string }>(`${tree}Class/RootQuery`)).classId
  await main('Custom/Save', { customName: '城南批发部', customCode: 'CN1', classId: await classOf('Custom') })

  const classId = await classOf('Product')
  const sizes = ['S', 'M'].map(size => ({
    specId: 'size',
    specValId: size,
    specValName: size,
    skuId: `围裙 ${size}`,
  }))
  for (const productName of ['圆凳', '方凳', '长凳', '矮柜', '挂钩', '围裙']) {
    // 围裙 finds both its sizes, while 圆凳 finds only itself; more than one match is what makes the
    // goods open their specifications.
    const skuIds = (Object.keys(prices) as Sku[]).filter(skuId => skuId.startsWith(productName))
    const hasSizes = skuIds.length > 1
    await main('Product/Save', {
      productName,
      productCode: `P-${productName}`,
      classId,
      unitList: [{ unitId, isMain: 1, ratio: 1, pfPrice: prices[skuIds[0]!] }],
      skuList: skuIds.map(skuId => ({ skuId, upStatus: 1, pfPrice: prices[skuId] })),
      initStockList: skuIds.map(skuId => ({ skuId, warehouseId, initStock: 20, initPrice: 5 })),
      ...(hasSizes && {
        skuOpen: 1,
        specList: [{ specId: 'size', specName: '尺码' }],
        specValList: sizes,
        skuSepcValList: sizes,
      }),
    })
  }

  const today = { isWriteBack: 0, isDel: 0, busiDateStart: '2026-01-01' }
  async function figures() {
    const stock: Record<string, number> = {}
    // 凳 alone finds the three stools, so four searches cover all seven kinds of stock.
    for (const searchKey of ['凳', '矮柜', '挂钩', '围裙'])
      for (const row of (
        await main<List<{ skuId: string; avalidCount: number; realCount: number }>>('Stock/PageQuery', {
          searchKey,
        })
      ).list) {
        expect(row.avalidCount).toBe(row.realCount)
        // The sample company may have other goods that match a search; they are left out of the
        // comparison.
        if (row.skuId in prices) stock[row.skuId] = row.realCount
      }
    // The customer is a new one, so the `isDefault` that `first` would send is overridden with
    // undefined.
    const { totalAmt } = await first('Custom/PageQuery', { isDefault: undefined, searchKey: '城南批发部' })
    const { currentAmt } = await first('Account/PageQuery')
    return {
      stock,
      totalAmt,
      currentAmt,
      totals: await main<Record<string, number>>('Sale/PageQueryTotal', today),
    }
  }
  const before = await figures()
  expect(Object.values(before.stock)).toEqual(Array(7).fill(20))

  await user.taps('3.销售')
  await user.looksUp('客户', '城南批发部')
  await user.taps('选择商品')
  for (const [goods, count] of Object.entries({ 圆凳: 2, 方凳: 1, 长凳: 1, 矮柜: 3, 挂钩: 1 }))
    await user.picks(goods, count)
  await user.picks('围裙', { S: 12, M: 1 })
  await user.opensCart()
  await user.taps('方凳')
  await user.types('填单价', 108)
  await user.confirms()
  // The copy is a gift of one more: stock of 挂钩 falls by 2, from 20 to 18, while its 49.40 is
  // charged once.
  await user.swipes('挂钩', '复制赠品')
  await user.taps('结算')

  // 209.60 + 108 + 115.70 + 223.20 + 49.40 + 13 × 7.32 = 801.06; 10 % off are 80.11
  await user.types('整单折扣(%)', '90.0')
  // Added after the discount, not reduced by it: 801.06 − 80.11 + 20 = 740.95. With 500 paid,
  // 240.95 stays as debt.
  await user.types('其他费用', 20)
  await user.types('实收', 500)
  expect(await user.counts('应收')).toBe(740.95)
  await user.saves('保存并出库')

  const after = await figures()
  // The totals cover other sales of the company too, so only the growth is compared.
  const more = (name: string) => after.totals[name]! - before.totals[name]!
  expect(after).toMatchObject({
    stock: { 圆凳: 18, 方凳: 19, 长凳: 19, 矮柜: 17, 挂钩: 18, '围裙 S': 8, '围裙 M': 19 },
    totalAmt: 240.95,
  })
  // Differences of decimal fractions are seldom exact in floating point, hence a tolerance far
  // below a cent.
  expect(Number(after.currentAmt) - Number(before.currentAmt)).toBeCloseTo(500, 4)
  expect(more('saleAmt')).toBeCloseTo(801.06, 4)
  expect(more('discountAmt')).toBeCloseTo(80.11, 4)
  expect(more('otherFee')).toBeCloseTo(20, 4)
  expect(more('handleAmt')).toBeCloseTo(740.95, 4)
  expect(more('receiveAmt')).toBeCloseTo(500, 4)

  await user.taps('城南批发部')
  await user.taps('作废')
  await user.confirms('作废')
  await user.sees('已作废')
  // Compares everything `figures` returns, so the voided sale must also be gone from the totals.
  expect(await figures()).toEqual(before)
})
