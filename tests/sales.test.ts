import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { ask, openApp, signIn } from './app'

const shown = (page: Page) => ({
  button: (name: string) => page.getByRole('button', { name, exact: true }).filter({ visible: true }),
  rows: page.locator('a.row').filter({ visible: true }),
  /** Chooses in the drop-down bar: the entry that reads `title`, and in it `choice`. */
  async choose(title: string, choice: string) {
    const bar = page.locator('.van-dropdown-menu').filter({ visible: true })
    await bar.getByText(title, { exact: true }).first().click()
    await bar.locator('.van-cell', { hasText: choice }).filter({ visible: true }).click()
  },
})

test('a sale is written, found where goods wait, stocked out, and made void; the list follows each step', async () => {
  const { page, service } = await openApp()
  const main = await ask(service)
  await main('AppParam/Save', { paramCode: 'ShowResults', paramStatus: 0 })
  const { button, rows, choose } = shown(page)
  await signIn(page, service.account)

  await page.getByText('3.销售').click()
  await button('选择商品').click()
  await page.getByPlaceholder('名称/编号').fill('铅笔 HB')
  await page.locator('.goods .van-stepper__plus').filter({ visible: true }).first().click()
  await page.getByRole('button', { name: /^已选/ }).click()
  await button('结算').click()
  await page.getByText('代入应收').click()
  await button('保存').click()
  await page.getByText('下次不在跳转此页面').click()
  await page.getByText('修改成功').waitFor()
  await button('再来一单').click()
  await button('选择商品').waitFor()
  await page.goBack()

  await choose('默认', '待出库')
  const waiting = rows.filter({ hasText: '散客' }).first()
  const code = (await waiting.locator('.note').first().innerText()).trim()
  const sale = rows.filter({ hasText: code })
  await sale.click()
  await button('出库').click()
  await page.getByText('出库成功！').waitFor()
  expect(await button('出库').count()).toBe(0)
  await page.goBack()
  await sale.waitFor({ state: 'detached' })

  await choose('待出库', '默认')
  await sale.click()
  await button('作废').click()
  await page.locator('.van-dialog__confirm').filter({ visible: true }).click()
  await page.locator('.stamp', { hasText: '已作废' }).waitFor()
  await page.goBack()
  await sale.waitFor({ state: 'detached' })
  await choose('默认', '已作废')
  await sale.getByText('已作废').waitFor()
  expect(await sale.getByText('待出库').count()).toBe(0)
  await page.goBack()
  await page.getByRole('tab', { name: '首页' }).waitFor()
})

test('a keyword looks through what menus and panel hid, not through other days; a closed calendar changes nothing', async () => {
  const { page, service } = await openApp()
  const { button, rows, choose } = shown(page)
  await signIn(page, service.account)
  await page.getByText('销售[待出]').click()
  await page.getByText('待出库').first().waitFor()

  let asked: Record<string, unknown> = {}
  page.on('request', request => {
    if (request.url().endsWith('Sale/PageQuery')) asked = request.postDataJSON()
  })
  await choose('所有', '本月')
  await page.getByText('合计销售额').waitFor()
  const { busiDateStart } = asked
  expect(busiDateStart).toMatch(/-01$/)
  await choose('本月', '自定义')
  await page.locator('.van-popup__close-icon').filter({ visible: true }).click()
  expect(asked).toMatchObject({ busiDateStart, outStatus: 0, searchType: 2 })

  await page.getByText('筛选').click()
  await page.getByText('仓库', { exact: true }).click()
  await page.locator('.choice').filter({ visible: true }).nth(1).click()
  await button('查询').click()
  await expect
    .poll(() => asked)
    .toMatchObject({ busiDateStart, warehouseId: expect.stringMatching(/./), outStatus: '' })

  await page.getByPlaceholder('单号/客户/商品/整单备注').fill('没有这样的单据')
  await page.getByText('没有符合条件的单据').waitFor()
  expect(asked).toMatchObject({ searchType: 1, searchKey: '没有这样的单据', busiDateStart })
  expect(asked.warehouseId).toBeFalsy()
  expect(await rows.count()).toBe(0)
})

test('a seller who may not see others’ sales finds her own alone, and cannot make them void', async () => {
  const { page, service } = await openApp()
  const { button, rows } = shown(page)
  await signIn(page, { ...service.account, loginName: '13800000002' })
  await page.getByText('销售[待出]').waitFor()
  const reply = page.waitForResponse(/Sale\/PageQuery$/)
  await page.locator('a:visible', { hasText: /^销售$/ }).click()
  const { list } = (await (await reply).json()).returnData as { list: { busiUserName: string }[] }
  expect(new Set(list.map(sale => sale.busiUserName))).toEqual(new Set(['李晓燕']))
  await rows.first().click()
  await button('作废').click()
  await page.getByText('无此操作权限').waitFor()
})
