/*
 * Signs in with two accounts and checks that the 应用 tab shows each its function groups in order,
 * then opens a function and returns.
 */
import { expect, test } from 'vitest'
import { openApp, signIn, tab } from './app'

test.each([
  [
    'the main account',
    '13800000001',
    ['订货', '销售', '访销', '营销', '进货', '库存', '应收应付', '收付款', '日常收支', '其他'],
  ],
  ['a seller', '13800000002', ['销售', '访销', '库存', '应收应付', '收付款']],
])('%s finds the functions that he may use, in their groups', async (_, loginName, groups) => {
  const { page, service } = await openApp()
  await signIn(page, { ...service.account, loginName })
  await tab(page, '应用').click()
  // `allInnerTexts` does not wait, so a heading that both accounts have is awaited first.
  await page.getByRole('heading', { name: '销售' }).waitFor()
  expect(await page.locator('main:visible').getByRole('heading').allInnerTexts()).toEqual(groups)

  await page.locator('main:visible').getByText('查库存', { exact: true }).click()
  await tab(page, '应用').waitFor({ state: 'hidden' })
  await page.goBack()
  await tab(page, '应用').waitFor()
})
