/*
 * Runs the app against a service of its own and checks how its tabs keep up with data, scrolling
 * and lost connections. The first test records sales directly through the service and compares the
 * home figures before and after. The others leave a tab and return to it, with the position, the
 * network or the service itself changed in between.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { ask, openApp, openTab, signIn, startService } from './app'

/** The number under a caption of the home tab. */
const figure = async (page: Page, caption: string) => {
  const text = await page
    .getByText(caption, { exact: true })
    .locator('xpath=following-sibling::*[1]')
    .innerText()
  // '￥1,234.50' becomes 1234.5. Text that is no number gives NaN, which the first test uses to
  // wait until the figures have loaded.
  return Number(text.replace(/[￥,%]/g, ''))
}

test('the home tab follows the day, counts what waits and shows the shortcuts that the company chose', async () => {
  const { page, service } = await openApp()
  const main = await ask(service)
  await signIn(page, service.account)
  const captions = ['笔数', '毛利', '销售[待出]']
  const figures = () => Promise.all(captions.map(caption => figure(page, caption)))
  await expect.poll(async () => (await figures()).every(Number.isFinite)).toBe(true)
  // The service may already hold sales, so later checks look at differences from these values.
  const before = await figures()

  interface Stocked {
    list: Record<'productId' | 'productName' | 'skuId' | 'unitId', string>[]
  }
  const one = <T>(path: string, body = {}) =>
    main<{ list: T[] }>(path, { ...body, isDefault: 1 }).then(({ list }) => list[0]!)
  const { warehouseId } = await one<{ warehouseId: string }>('Warehouse/PageQuery')
  const { customId } = await one<{ customId: string }>('Custom/PageQuery')
  const { accountId } = await one<{ accountId: string }>('Account/PageQuery')
  // Asks for stock without expiry dates or serial numbers, since the sale line below carries
  // neither.
  const { list } = await main<Stocked>('Stock/PageQuery', { warehouseId, isExpiry: 0, isSerial: 0 })
  const { productId, productName, skuId, unitId } = list[0]!
  const line = {
    productId,
    productName,
    skuId,
    productUnitId: unitId,
    saleCount: 1,
    salePrice: 1000,
    saleAmt: 1000,
  }
  // Two sales that differ only in `outStatus`: the number of sales must rise by 2, that of the
  // waiting ones by 1.
  for (const outStatus of [0, 1])
    await main('Sale/Save', {
      warehouseId,
      customId,
      accountId,
      outStatus,
      saleAmt: 1000,
      handleAmt: 1000,
      sysSaleDetailList: [{ ...line, realAmt: 1000 }],
    })
  await main('AppParam/Save', { paramCode: 'Menu', paramValue: '3010;1030;0000' })

  // Leaving the home tab and coming back makes it fetch its figures again.
  await openTab(page, '我的')
  await openTab(page, '首页')
  await expect.poll(() => figure(page, '笔数')).toBe(before[0]! + 2)
  await expect.poll(() => figure(page, '销售[待出]')).toBe(before[2]! + 1)
  const [, profit] = await figures()
  // One sale of 1000 can yield no more than 1000, so a larger gain proves that both count; less
  // than 2000 proves that costs were taken off.
  expect(profit! - before[1]!).toBeGreaterThan(1000)
  expect(profit! - before[1]!).toBeLessThan(2000)
  await expect.poll(() => page.locator('.menu a:visible').allInnerTexts()).toEqual(['查库存', '销售'])
})

test('a tab is found as it was left', async () => {
  const { page, service } = await openApp()
  // Small enough that the page has something to scroll.
  await page.setViewportSize({ width: 360, height: 560 })
  await signIn(page, service.account)
  const body = page.locator('.page-main').first()
  await page.getByText('城市合伙人').scrollIntoViewIfNeeded()
  const left = await body.evaluate(element => element.scrollTop)
  // Without this, a page that never scrolled would pass the last check with 0 on both sides.
  expect(left).toBeGreaterThan(0)
  await openTab(page, '我的')
  await page.getByText('切换账号').waitFor()
  await openTab(page, '首页')
  expect(await body.evaluate(element => element.scrollTop)).toBe(left)
})

test('while the service is gone every tab says so and stays usable, and goes on when it is back', async () => {
  const service = await startService()
  const { page } = await openApp(service)
  await signIn(page, service.account)
  await openTab(page, '报表')
  await expect.poll(() => figure(page, '总收入')).toBeGreaterThan(0)
  await page.context().setOffline(true)
  await page.getByText('当前无网络，请检查您的网络连接').waitFor()
  // What a tab may have missed comes by itself.
  const figures = page.waitForResponse(/ReportForProfit/)
  // The wait is already in place, because the tab may ask the moment the network returns.
  await page.context().setOffline(false)
  await figures
  await openTab(page, '首页')
  const sales = await page.locator('.money').first().innerText()

  // The browser stays online this time; only the service stops answering. The sales figure read
  // before has to remain next to the error.
  await service.stop()
  await openTab(page, '我的')
  await openTab(page, '首页')
  await page.getByText(/失败！/).waitFor()
  expect(await page.locator('.money').first().innerText()).toBe(sales)
  await openTab(page, '我的')
  await page.getByText('系统重置').click()
  await page.getByPlaceholder('填写登录密码').fill('secret')
  await page.getByRole('button', { name: '重置', exact: true }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await page.getByText('重置失败，网络连接失败').waitFor()
  await page.getByRole('button', { name: '取消' }).first().click()

  // Same folder and same port, so the open page finds the service and its data at the address it
  // already uses.
  await startService(service.folder, new URL(service.address).port)
  const asked = page.waitForResponse(/TodoCount/)
  await openTab(page, '首页')
  expect((await (await asked).json()).invStaus).toBe(true)
})
