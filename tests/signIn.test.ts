import { expect, test } from 'vitest'
import { openApp, signIn } from './app'

test('a wrong password is told, the right one leads to the tabs, and the next start signs in by itself', async () => {
  const { page, service } = await openApp()
  await page.getByPlaceholder('手机号或子账号').fill(service.account.loginName)
  await page.getByPlaceholder('区分大小写').fill('wrong')
  await page.getByRole('button', { name: '登录' }).click()
  await page.getByText('账号或密码错误').waitFor()

  await signIn(page, service.account)
  await page.reload()
  await page.getByRole('tab', { name: '首页' }).waitFor()
  expect(await page.getByRole('tab').count()).toBe(5)
})
