import { expect, test } from 'vitest'
import { ask, openApp, signIn, tab } from './app'
import { holdBeforeCamera } from './camera'

interface List<Row> {
  list: Row[]
}
interface Stock {
  barCode: string
  realCount: number
  costPrice: number
}

test('goods enter stock by list and by scanning, and leave it again unless a piece was sold', async () => {
  const { page, service } = await openApp()
  const main = await ask(service)
  const [water, cooker] = ['清岚饮用天然水 350ml', '晴川电饭煲 3L'] as const
  const stockOf = async (searchKey: string) =>
    (await main<List<Stock>>('Stock/PageQuery', { searchKey })).list[0]!
  const before = [await stockOf(water), await stockOf(cooker)] as const

  const button = (name: string) => page.getByRole('button', { name }).filter({ visible: true })
  const lines = page.locator('article.line').filter({ visible: true })
  const confirmIn = (title: string) =>
    page
      .locator('.sheet', { has: page.getByRole('heading', { name: title, exact: true }) })
      .getByRole('button', { name: '确定' })
      .click()

  await signIn(page, service.account)
  await tab(page, '应用').click()
  await page.locator('main:visible').getByText('其他入库', { exact: true }).click()
  await button('新增').click()

  await button('选择商品').click()
  await page.getByPlaceholder('名称/编号').fill(water)
  const bottle = page.locator('.goods label', { hasText: '瓶' }).first()
  await bottle.locator('.van-stepper__plus').click()
  await bottle.getByRole('spinbutton').fill('10')
  await button('选好了').click()

  holdBeforeCamera(before[1].barCode)
  await button('扫码录入').click()
  await lines.getByText(cooker).waitFor()
  holdBeforeCamera()
  await lines.getByText(cooker).click()
  await page.getByPlaceholder('请填写单价').fill('100')
  await button('确定').click()
  await button('结算').click()

  await button('编辑已选商品').click()
  await lines.nth(0).getByRole('button', { name: '批次' }).click()
  await page.getByPlaceholder('填写批次').fill('ZP01')
  await button('生产日期').click()
  await confirmIn('生产日期')
  await confirmIn('选择批次')
  await lines.nth(1).getByRole('button', { name: 'SN' }).click()
  await button('手动录入').click()
  await page.getByPlaceholder('多SN用逗号').fill('ZP1，ZP2，ZP3')
  await button('添加').click()
  await button('确定').click()
  await button('结算').click()
  await button('保存').click()

  await page.locator('.row', { hasText: `${water};${cooker}` }).click()
  await lines.nth(0).getByText('批次：ZP01').waitFor()
  await lines.nth(1).getByText('SN：ZP1,ZP2,ZP3').waitFor()
  const after = [await stockOf(water), await stockOf(cooker)] as const
  expect(after.map(({ realCount }, i) => realCount - before[i]!.realCount)).toEqual([10, 3])
  const { realCount, costPrice } = before[1]
  expect(after[1].costPrice).toBeCloseTo((realCount * costPrice + 3 * 100) / (realCount + 3), 3)

  // One of the pieces is sold.
  const [saved] = (await main<List<{ instorageId: string; warehouseId: string }>>('Instorage/PageQuery')).list
  const { sysInstorageDetailList } = await main<{ sysInstorageDetailList: { serialIdString: string }[] }>(
    'Instorage/Detail',
    saved,
  )
  const line = sysInstorageDetailList[1]!
  const [custom] = (await main<List<{ customId: string }>>('Custom/PageQuery')).list
  const saleIds = await main<string>('Sale/Save', {
    ...custom,
    warehouseId: saved!.warehouseId,
    outStatus: 1,
    sysSaleDetailList: [{ ...line, saleCount: 1, serialIdArray: [line.serialIdString.split(',')[1]] }],
  })
  const makeVoid = async () => {
    await page.locator('.page-foot:visible').getByText('作废').click()
    await page.getByRole('dialog').getByRole('button', { name: '作废' }).click()
  }
  await makeVoid()
  await page.getByText('作废失败！序列号ZP2已有后续单据，不可作废').waitFor()
  await main('Sale/WriteBack', { saleIds })
  await makeVoid()
  await page.getByText('已作废').waitFor()
  expect([await stockOf(water), await stockOf(cooker)]).toEqual(before)
})
