import { expect, test } from 'vitest'
import { ask, openApp, signIn } from './app'
import { swipe } from './touch'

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
type Sku = keyof typeof prices

test('a wholesale sale moves stock, debt, money and the list’s totals to the cent, and made void moves them back', async () => {
  const { page, service } = await openApp()
  const main = await ask(service)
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
    const skuIds = (Object.keys(prices) as Sku[]).filter(skuId => skuId.startsWith(productName))
    const hasSizes = skuIds.length > 1
    await main('Product/Save', {
      ...{ productName, productCode: `P-${productName}`, classId },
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
    for (const searchKey of ['凳', '矮柜', '挂钩', '围裙'])
      for (const row of (
        await main<List<{ skuId: string; avalidCount: number; realCount: number }>>('Stock/PageQuery', {
          searchKey,
        })
      ).list) {
        expect(row.avalidCount).toBe(row.realCount)
        if (row.skuId in prices) stock[row.skuId] = row.realCount
      }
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

  const button = (name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true })
  const plus = page.locator('.van-stepper__plus').filter({ visible: true })
  const line = (name: string) => page.locator('article.line').filter({ visible: true, hasText: name })

  await signIn(page, service.account)
  await page.getByText('3.销售').click()
  await button('客户').click()
  await page.getByPlaceholder('编号/客户/电话').fill('城南')
  await page.locator('.row', { hasText: '城南批发部' }).click()
  await button('选择商品').click()
  for (const [name, count] of [
    ['圆凳', 2],
    ['方凳', 1],
    ['长凳', 1],
    ['矮柜', 3],
    ['挂钩', 1],
  ] as const) {
    await page.getByPlaceholder('名称/编号').fill(name)
    const goods = page.locator('.goods', { hasText: name })
    await goods.locator('.van-stepper__plus').click()
    await goods.getByRole('spinbutton').fill(String(count))
  }
  await page.getByPlaceholder('名称/编号').fill('围裙')
  await page.getByRole('button', { name: '选规格' }).click()
  await plus.first().click()
  await page.getByRole('spinbutton').filter({ visible: true }).first().fill('12')
  await plus.last().click()
  await button('选好了').click()

  await button(/^已选/).click()
  await line('方凳').click()
  await page.getByPlaceholder('填单价').fill('108')
  await button('确定').click()
  await swipe(page, line('挂钩'))
  await line('挂钩').locator('..').getByText('复制赠品').click()
  await button('结算').click()

  // 209.60 + 108 + 115.70 + 223.20 + 49.40 + 13 × 7.32 = 801.06; 10 % off are 80.11
  const field = (name: string) => page.locator('.van-field:visible', { hasText: name }).locator('input')
  await field('整单折扣').fill('')
  await field('整单折扣').pressSequentially('90.0')
  await field('其他费用').fill('20')
  await field('实收').fill('500')
  await page.locator('.van-cell', { hasText: '应收' }).getByText('740.95').waitFor()
  await button('保存并出库').click()
  await button('保存并出库').waitFor({ state: 'detached' })

  const after = await figures()
  const more = (name: string) => after.totals[name]! - before.totals[name]!
  expect(after).toMatchObject({
    stock: { 圆凳: 18, 方凳: 19, 长凳: 19, 矮柜: 17, 挂钩: 18 },
    totalAmt: 240.95,
  })
  expect([after.stock['围裙 S']! + after.stock['围裙 M']!]).toEqual([27])
  expect(Number(after.currentAmt) - Number(before.currentAmt)).toBeCloseTo(500, 4)
  expect(more('saleAmt')).toBeCloseTo(801.06, 4)
  expect(more('discountAmt')).toBeCloseTo(80.11, 4)
  expect(more('otherFee')).toBeCloseTo(20, 4)
  expect(more('handleAmt')).toBeCloseTo(740.95, 4)
  expect(more('receiveAmt')).toBeCloseTo(500, 4)

  await page.locator('a.row:visible', { hasText: '城南批发部' }).click()
  await button('作废').click()
  await page.getByRole('dialog').getByRole('button', { name: '作废' }).click()
  await page.locator('.stamp', { hasText: '已作废' }).waitFor()
  expect(await figures()).toEqual(before)
})
