/*
 * Drives the shop app in a browser against a running service and covers repricing, editing, units
 * and cost history of goods. Where a test needs facts such as barcodes or product names
 * beforehand, it reads them through `ask` and hands the same service to `openApp`. Each test signs
 * in and enters by a tile on the 商品 tab, then acts on Playwright locators or through the wrapper
 * from `userOf`. Results are checked by what the page shows, not by the service's records.
 */
import { expect, test } from 'vitest'
import type { Page } from 'playwright-core'
import { ask, openApp, searchFor, signIn, startService, tab } from './app'
import { holdBeforeCamera } from './camera'
import { userOf } from './user'

interface Goods {
  productId: string
  productName: string
  sysProductUnitList: { unitName: string; barCode: string }[]
}

/**
 * Pages that are covered stay in the document, so an unscoped text lookup could also match one of
 * those.
 */
const shown = (page: Page) => page.locator('.page-host:visible')

/**
 * The tab must be visible when this is called, so a test that is deeper in the app goes back
 * first. Waiting for the tab to hide matters: until the new page covers it, `shown` would still
 * find the old one.
 */
async function openFromGoodsTab(page: Page, tile: string): Promise<void> {
  await tab(page, '商品').click()
  await shown(page).getByRole('main').getByText(tile, { exact: true }).click()
  await tab(page, '商品').waitFor({ state: 'hidden' })
}

test('goods found by scanning get new prices for each of their units', async () => {
  const service = await startService()
  const run = await ask(service)
  const { list } = await run<{ list: Goods[] }>('Product/PageQuery', { searchKey: '清岚饮用天然水' })
  // The next line names two units, so goods with any other number of them will not do.
  const water = list.find(goods => goods.sysProductUnitList.length === 2)!
  const [bottle, box] = water.sysProductUnitList
  const { page } = await openApp(service)
  await signIn(page, service.account)

  await openFromGoodsTab(page, '快速改价')
  // The code of the second unit is held up, so the scan has to find the goods by a unit other than
  // the first. It must be in place before 扫码 starts the camera.
  holdBeforeCamera(box!.barCode)
  await shown(page).getByLabel('扫码').click()
  await expect
    .poll(() => shown(page).getByRole('heading', { level: 3 }).allInnerTexts(), { timeout: 10_000 })
    .toEqual([water.productName])
  await shown(page).getByText(water.productName).click()
  // Both units carry the same price labels, so the field is looked up inside the section that
  // names its unit.
  const price = (unit: string, label: string) =>
    shown(page)
      .locator('section', { hasText: `单位: ${unit}` })
      .getByLabel(label)
  await price(bottle!.unitName, '零售价').fill('3.5')
  // Text that is not a plain number, and an empty field, are both saved: the check at the end
  // finds ￥80.00 for 80元 and ￥0.00 for the blank.
  await price(box!.unitName, '零售价').fill('80元')
  await price(box!.unitName, '批发价').fill('')
  await page.getByText('保存').click()
  await shown(page).getByText('商品改价').waitFor()

  await page.goBack()
  await openFromGoodsTab(page, '商品')
  await searchFor(shown(page).getByPlaceholder('名称/编号'), water.productName)
  await shown(page).getByText('￥3.50').click()
  await shown(page).getByRole('button', { name: box!.unitName }).click()
  const prices = await shown(page).locator('.card').first().innerText()
  expect(prices).toMatch(/零售价\s*￥80.00\s*在售\s*批发价\s*￥0.00/)
  holdBeforeCamera()
})

test('a price is saved as it was typed last, however soon that is tapped', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  const user = userOf(page, service)
  await openFromGoodsTab(page, '快速改价')
  await user.searches('居家拖鞋')
  await user.taps(/居家拖鞋/)
  // Measured before the field gets focus, so that the later tap needs no lookup. A locator's own
  // tap would first wait for the button to be ready, and the moment right after the last key would
  // be gone.
  const save = (await page.getByRole('button', { name: '保存' }).boundingBox())!
  await shown(page).getByLabel('零售价').first().tap()
  await page.keyboard.type('33.5', { delay: 60 })
  await page.touchscreen.tap(save.x + 10, save.y + 10)
  await user.sees('商品改价', /33\.50/)
})

test('the catalogue stays where it was while goods are corrected, shows new ones, and is one page', async () => {
  const service = await startService()
  const run = await ask(service)
  // With pages counted from 1, page 3 at 15 a page holds rows 31 to 45, the last batch that the
  // loop below waits for.
  const { list } = await run<{ list: Goods[] }>('Product/PageQuery', { page: 3, pageSize: 15, status: 0 })
  const { page } = await openApp(service)
  await signIn(page, service.account)
  const user = userOf(page, service)
  await openFromGoodsTab(page, '商品')
  const rows = shown(page).locator('.row')
  for (const loaded of [15, 30, 45]) {
    // Bringing the last row into view is what makes the list load on, so each round waits for its
    // batch first. More rows than asked for are fine, as loading may already have gone further.
    await expect.poll(() => rows.count()).toBeGreaterThanOrEqual(loaded)
    await rows.last().scrollIntoViewIfNeeded()
  }

  const place = () =>
    shown(page)
      .locator('.page-main')
      .evaluate(main => main.scrollTop)
  for (const { productName } of list.slice(7, 9)) {
    await rows.filter({ hasText: productName }).click({ trial: true }) // once nothing lies over it
    // Read after the trial click, because that scrolls the row into view where needed. An earlier
    // reading could differ from the place the list is really left at.
    const before = await place()
    await user.taps(productName)
    await user.taps('编辑')
    await user.types('输入备注', '已核对')
    await user.saves()
    await user.sees(productName)
    expect(await place()).toBe(before)
  }

  await user.taps('新增商品')
  await user.types('输入名称', '海盐汽水')
  await user.choosesClassAndUnit('瓶')
  await user.saves()
  await expect.poll(() => rows.first().innerText()).toContain('海盐汽水')
  expect(await place()).toBe(0)

  // One step back must reach the tab, so two corrections and a new product may leave no further
  // pages behind.
  await user.goesBack()
  await user.sees('添加商品')
})

test('a unit is added, renamed and stopped; one that goods are counted in stays', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  await openFromGoodsTab(page, '单位')
  const name = shown(page).getByLabel('单位名称')
  const press = (text: string) =>
    page.getByRole('button', { name: text, exact: true }).filter({ visible: true }).last().click()
  const search = shown(page).getByPlaceholder('名称', { exact: true })
  const user = userOf(page, service)
  const choose = async (unit: string, action: string) => {
    await page.getByLabel(`更多：${unit}`, { exact: true }).click()
    await user.confirms(action)
  }
  /** Whatever takes a unit out of use is asked about. */
  const change = async (unit: string, action: string) => {
    await choose(unit, action)
    await user.answers(`确定要${action}单位: ${unit} ?`, action)
  }

  await page.getByLabel('新增单位').click()
  await press('保存')
  await page.getByText('请输入单位名称').waitFor()
  await name.fill('箱')
  await press('保存')
  await page.getByText('单位名称已存在').waitFor()
  await name.fill('打')
  await press('保存')
  await name.waitFor({ state: 'hidden' })

  await searchFor(search, '打')
  // The search for 打 stays in force through the renaming, as 一打 still contains it. Once stopped,
  // the unit drops out of the default state and the same search comes up empty until 已停用 is
  // chosen.
  await choose('打', '编辑')
  await name.fill('一打')
  await press('保存')
  await change('一打', '停用')
  await shown(page).getByText('没有找到“打”').waitFor()
  await press('默认状态')
  await press('已停用')
  await change('一打', '删除')
  await page.getByText('删除成功').waitFor()

  await searchFor(search, '箱')
  await change('箱', '删除')
  await page.getByText('已被使用，不可删除').waitFor()
  // The refused deletion must leave the row in the list, not just show a message.
  await page.getByLabel('更多：箱').waitFor()
})

test('the cost of goods is followed back to the documents that moved it', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  await openFromGoodsTab(page, '成本价')
  await searchFor(shown(page).getByPlaceholder('编号/名称'), '居家拖鞋')
  await shown(page).getByText('居家拖鞋/灰色;36-37').click()
  await shown(page)
    .getByText(/^销售 XS/)
    .first()
    .click()
  // Waiting for the ledger to hide proves that the document opened; otherwise the last wait could
  // pass without any page change.
  await page.getByText('成本流水').waitFor({ state: 'hidden' })
  await page.goBack()
  await page.getByText('成本流水').waitFor()
})
