/*
 * Checks the warehouse picker of a sale against locked warehouses: first an ordinary one, then the
 * default, which is locked through the service halfway.
 */
import { expect, test } from 'vitest'
import { ask, openApp, signIn } from './app'

test('a sale begins with the default warehouse; one that is being counted is unlocked only on purpose', async () => {
  const { page, service } = await openApp()
  await signIn(page, service.account)
  await page.getByText('3.销售').click()
  const warehouse = page.getByRole('button', { name: /^出库仓库/ })
  const shown = () => warehouse.innerText()
  // Stops with the question still open, so that the caller can refuse or agree.
  const chooseCounted = async (name = '退换货仓') => {
    await warehouse.click()
    await page.getByRole('button', { name: `${name} 已锁定盘点中 点击解锁` }).click()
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
  // The exact name proves that the note about the lock is gone from the picker, too.
  await page.getByRole('button', { name: '退换货仓', exact: true }).waitFor()

  const main = await ask(service)
  const { list } = await main<{ list: { warehouseId: string; isDefault: number }[] }>('Warehouse/PageQuery')
  const { warehouseId } = list.find(({ isDefault }) => isDefault)!
  await main('Warehouse/Update', { warehouseId, isLock: 1 })
  // Loading the app anew makes the form meet the lock that was set behind its back.
  await page.goto(service.address)
  await page.getByText('3.销售').click()
  await expect.poll(shown).toContain('默认仓库已锁定盘点中：江湾一号仓')
  await chooseCounted('江湾一号仓')
  await page.getByRole('button', { name: '解锁并选中' }).click()
  await expect.poll(shown).not.toContain('锁定')
})
