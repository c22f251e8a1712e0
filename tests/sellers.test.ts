import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { ask, openApp, signIn } from './app'

interface List<Row> {
  list: Row[]
}

const wok = '不粘炒锅 28cm'

const at = (page: Page) => ({
  button: (name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true }),
  field: (name: string) => page.locator('.van-field:visible', { hasText: name }).locator('input'),
  dialog: page.getByRole('dialog').filter({ visible: true }),
})

/** Writes a sale of so many woks up to the button that saves it. */
async function writeSale(page: Page, count: number) {
  const { button, field } = at(page)
  await page.locator('a:visible', { hasText: /^销售$/ }).click()
  await button('新增').click()
  await button('选择商品').click()
  await page.getByPlaceholder('名称/编号').fill(wok)
  await page.locator('.goods', { hasText: wok }).locator('.van-stepper__plus').click()
  await page.locator('.goods', { hasText: wok }).getByRole('spinbutton').fill(String(count))
  await button(/^已选/).click()
  // On the next page the button that saves lies at the same place.
  await button('结算').dblclick()
  await field('实收').fill('0')
}

async function shop() {
  const { page, service } = await openApp()
  const main = await ask(service)
  const [warehouse] = (await main<List<object>>('Warehouse/PageQuery', { isDefault: 1 })).list
  const stock = async () =>
    (await main<List<{ avalidCount: number }>>('Stock/PageQuery', { ...warehouse, searchKey: wok })).list[0]!
      .avalidCount
  const sales = async () => (await main<{ total: number }>('Sale/PageQuery', { pageSize: 1 })).total
  return { page, service, main, stock, sales }
}

test('two phones sell the last pieces at the same moment: one sale stands, the other seller is told', async () => {
  const { page, service, stock, sales } = await shop()
  const phones = [page, (await openApp(service)).page]
  const [left, before] = [await stock(), await sales()]
  for (const phone of phones) {
    await signIn(phone, service.account)
    await writeSale(phone, left)
  }
  await Promise.all(phones.map(phone => at(phone).button('保存并出库').click()))
  const refused = phones.map(phone => phone.getByText('库存不足，无法开单！').waitFor())
  await Promise.any(refused)
  await expect.poll(sales).toBe(before + 1)
  expect(await stock()).toBe(0)

  // Who looks again finds the shelf empty, and is stopped before anything is sent.
  const { button, dialog } = at(page)
  await page.goto(service.address)
  await page.getByText('3.销售').click()
  await button('选择商品').click()
  await page.getByPlaceholder('名称/编号').fill(wok)
  await page.locator('.goods', { hasText: wok }).locator('.van-stepper__plus').click()
  await button(/^已选/).click()
  await button('结算').click()
  await dialog.getByText('若继续，请开启负库存配置。').waitFor()
  expect(await sales()).toBe(before + 1)
})

test('a save whose reply is lost keeps the form; pressed again, it is one sale', async () => {
  const { page, service, main, stock, sales } = await shop()
  await main('AppParam/Save', { paramCode: 'SalePaid', paramStatus: 0 })
  const [left, before] = [await stock(), await sales()]
  await signIn(page, service.account)
  await writeSale(page, 2)
  await page.route(
    /Sale\/Save$/,
    async route => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  const { button } = at(page)
  await button('保存并出库').click()
  await expect.poll(sales).toBe(before + 1)
  await button('保存并出库').dblclick()
  await button('保存并出库').waitFor({ state: 'detached' })
  expect(await sales()).toBe(before + 1)
  expect(await stock()).toBe(left - 2)
})

test('a customer who owes as much as he may gets nothing more until he pays', async () => {
  const { page, service, main, sales } = await shop()
  await main('AppParam/Save', {
    paramCode: 'setSaleBillSeting',
    paramValue: '0,0,0,0,0,0,0,1',
    paramStatus: 0,
  })
  const custom = (await main<List<object>>('Custom/PageQuery', { searchKey: '江湾妈妈群' })).list[0]!
  await main('Custom/Update', { ...custom, accPeriodType: 0, maxArrears: 0 })
  const before = await sales()
  await signIn(page, service.account)
  await writeSale(page, 1)
  const { button, dialog } = at(page)
  await button('客户').click()
  await page.getByPlaceholder('编号/客户/电话').fill('江湾妈妈群')
  await page.locator('.row:visible', { hasText: '江湾妈妈群' }).click()
  await dialog.getByText('[江湾妈妈群]当前欠款超出最大欠款额度，无法开单！').waitFor()
  await button('知道了').click()
  await button('保存并出库').click()
  await dialog.getByText('超出【账期】最大欠款额度').waitFor()
  await button('知道了').click()
  expect(await sales()).toBe(before)
})

test('a seller who may change neither prices nor dates is told so wherever she tries', async () => {
  const { page, service, main } = await shop()
  const { list } = await main<List<{ userId: string; loginName: string }>>('User/PageQuery', { pageSize: 50 })
  const seller = list.find(({ loginName }) => loginName === '13800000002')!
  await main('User/Update', { ...seller, pricePerm: '000000101' })
  await signIn(page, { ...service.account, loginName: seller.loginName })
  await writeSale(page, 1)
  const { button, field } = at(page)
  await page.getByText('业务日期').click()
  await page.getByText('无此操作权限！').waitFor()
  await button('编辑已选商品').click()
  await button('切换价格').click()
  await page.getByText('无修改价格权限！').waitFor()
  await page.locator('article.line:visible').click()
  await expect.poll(() => page.getByPlaceholder('填单价').isDisabled()).toBe(true)
  expect(await page.getByPlaceholder('填出售单价').isDisabled()).toBe(true)
  await field('出售量').fill('2')
  await button('确定').click()
  await button('结算').click()
  await button('保存并出库').click()
  await button('保存并出库').waitFor({ state: 'detached' })
})
