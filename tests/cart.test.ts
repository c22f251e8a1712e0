import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { ask, openApp, signIn } from './app'
import { swipe } from './touch'

test('a customer gets tracked goods, one piece as a gift; next time his price is at hand', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  const button = (name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true })
  const lines = page.locator('article.line').filter({ visible: true })

  async function pick(...codes: string[]) {
    await page.getByText('3.销售').click()
    await button('客户').click()
    await page.getByPlaceholder('编号/客户/电话').fill('江湾妈妈群')
    await page.locator('.row', { hasText: '江湾妈妈群' }).click()
    await button('选择商品').click()
    for (const code of codes) {
      await page.getByPlaceholder('名称/编号').fill(code)
      await page
        .locator('.goods', { hasText: code })
        .locator('.van-stepper__plus')
        .filter({ visible: true })
        .last()
        .click()
    }
    await button(/^已选/).click()
  }

  async function chooseSerial(line: Locator, position: number) {
    await line.getByRole('button', { name: 'SN' }).click()
    await page.locator('.choice').filter({ visible: true }).nth(position).click()
    await button('选好了').click()
  }

  await pick('晴川电饭煲 3L', '清岚饮用天然水 350ml')
  await lines.first().getByText('晴川').click()
  await page.getByPlaceholder('填单价').fill('199.5')
  await button('确定').click()
  await swipe(page, lines.first())
  await button('复制赠品').first().click()
  await button('结算').click()
  await page.getByText('请录入部分商品序列号').waitFor()
  await chooseSerial(lines.nth(0), 0)
  await chooseSerial(lines.nth(1), 1)
  await button('结算').click()
  await page.getByText('代入应收').click()
  await button('保存并出库').click()
  await page.getByText('部分商品未选批次，是否继续保存？').waitFor()
  await button('去选批次').click()
  await lines.nth(2).getByRole('button', { name: '批次' }).click()
  await button(/可用库存/)
    .first()
    .click()
  await button('结算').click()
  await button('保存并出库').click()
  await page.getByText('保存成功').waitFor()

  const main = await ask(service)
  const { saleId } = (await main<{ list: { saleId: string }[] }>('Sale/PageQuery')).list[0]!
  const sold = await main<{ sysSaleDetailList: object[] }>('Sale/Detail', { saleId })
  const serialNoString = expect.stringMatching(/^SN/) as string
  const expiryNo = expect.any(String) as string
  expect(sold.sysSaleDetailList).toMatchObject([
    { salePrice: 199.5, giftFlag: 0, serialNoString },
    { salePrice: 0, giftFlag: 1, serialNoString },
    { saleCount: 1, expiryNo },
  ])

  await page.evaluate(() => history.back())
  await pick('晴川电饭煲 3L')
  await lines.getByText('上次售价').waitFor()
  expect(await lines.innerText()).toContain('199.50')
})
