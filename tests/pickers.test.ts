import { expect, test } from 'vitest'
import { openApp, signIn } from './app'

test('a sale begins with the default warehouse; one that is being counted is unlocked only on purpose', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  await page.getByText('3.销售').click()
  const warehouse = page.getByRole('button', { name: /^出库仓库/ })
  const shown = () => warehouse.innerText()
  const chooseCounted = async () => {
    await warehouse.click()
    await page.getByRole('button', { name: '退换货仓 已锁定盘点中 点击解锁' }).click()
    await page.getByText('解锁后才能选择该仓库').waitFor()
  }
  await expect.poll(shown).toContain('江湾一号仓')

  await chooseCounted()
  await page.getByRole('button', { name: '取消' }).click()
  await page.getByText('解锁后才能选择该仓库').waitFor({ state: 'hidden' })
  expect(await shown()).toContain('江湾一号仓')

  await chooseCounted()
  await page.getByRole('button', { name: '解锁并选中' }).click()
  await expect.poll(shown).toContain('退换货仓')
  await warehouse.click()
  await page.getByRole('button', { name: '退换货仓', exact: true }).waitFor()
})
