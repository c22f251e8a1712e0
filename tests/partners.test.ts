/*
 * Walks through a new sale on the page and leaves it twice: to tidy the customer classes while
 * choosing a customer, and to add a delivery address. What was entered before must still hold
 * after each detour, so the steps form one chain. Names and addresses are found by the text a user
 * reads.
 */
import { expect, test } from 'vitest'
import { openApp, searchFor, signIn } from './app'

test('a customer is found by class on the way through a sale, and gets a new delivery address', async () => {
  const { page, service } = await openApp()
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await signIn(page, service.account)
  await page.getByText('3.销售').click()
  await page.getByRole('button', { name: /^客户/ }).click()

  // The classes are put in order first: one in use stays, a new one is there at once.
  await page.getByText('筛选').click()
  await page.getByText('请选择客户分类').click()
  await button('确定').click()
  await page.getByText('请选择一个分类').waitFor()
  await page.getByText('餐饮').click()
  await page.getByLabel('更多：饭店').click()
  await button('删除').click()
  await page.getByText('确定要删除分类：饭店 ？').waitFor()
  // The question lies over the menu with a button of the same name, so the last one is meant.
  await button('删除').last().click()
  await page.getByText('分类已被使用，不可删除').waitFor()
  await page.getByText('饭店', { exact: true }).click()
  await button('添加分类').click()
  await button('保存').click()
  await page.locator('.is-refused', { hasText: '分类名称' }).waitFor()
  await page.keyboard.type('夜宵大排档') // the cursor is where something is missing
  await button('保存').click()
  await page.getByRole('heading', { name: '夜宵大排档' }).waitFor()
  await page.getByText('餐饮', { exact: true }).click()
  // The upper class is chosen, not the new one below it.
  await button('确定').click()

  // The open filter has the class; its subclasses count too.
  await button('查询').click()
  const names = page.locator('.row h3:visible')
  // Waiting until a customer of another class is gone shows that the filter has worked. Only then
  // is a single reading of the names enough.
  await expect.poll(() => names.allInnerTexts()).not.toContain('阿强带货')
  expect(await names.allInnerTexts()).toContain('老王牛肉面')
  await page.getByPlaceholder('编号/客户/电话').fill('包子')
  // The words narrow the list within the chosen class. Just one name is left, which the click
  // below needs, as it takes no more than one match.
  await expect.poll(() => names.allInnerTexts()).toEqual(['陈记包子铺'])
  await names.click()

  await page.getByText('选择商品').click()
  await page.locator('.van-stepper__plus:visible').first().click()
  await page.goBack()
  await page
    .locator('.van-cell', { hasText: /^送货$/ })
    .getByRole('switch')
    .click()
  await page.getByRole('button', { name: /^联系人/ }).click()
  await page.getByLabel('新增送货信息').click()
  await page.getByPlaceholder('填写联系人').fill('陈师傅')
  await page.getByPlaceholder('填写联系电话').fill('13800000008')
  await button('保存').click()
  // The address is left out on purpose: saving is refused with a message and the field is marked.
  await page.getByText('请填写送货地址').waitFor()
  await page.locator('.is-refused', { hasText: '收货地址' }).waitFor()
  await page.getByPlaceholder('填写收货地址').fill('菜场弄8号后门')
  await button('保存').click()
  await page.getByRole('heading', { name: '陈师傅' }).click()
  await page.getByText('菜场弄8号后门').waitFor()

  // A wrong customer on the way does not send the goods elsewhere.
  for (const [name, address] of [
    ['老王牛肉面', false],
    ['陈记包子铺', true],
  ] as const) {
    // The address belongs to one customer: it has to vanish with 老王牛肉面 and be there again, without
    // being chosen anew, once 陈记包子铺 is back.
    await page.getByRole('button', { name: /^客户/ }).click()
    await searchFor(page.getByPlaceholder('编号/客户/电话'), name)
    await page.getByRole('heading', { name }).click()
    await page.getByText('菜场弄8号后门').waitFor({ state: address ? 'visible' : 'hidden' })
  }
})
