import { expect, test } from 'vitest'
import { ask, openApp } from './app'
import { aUser } from './user'

test('a customer opens the sale that was shared with him, and nothing else', async () => {
  const user = await aUser()
  const main = await ask(user.service)
  const { list } = await main<{ list: Record<string, string>[] }>('Sale/PageQuery', { pageSize: 1 })
  const { saleCode, customName } = list[0]!
  await user.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await user.opens('应用', '销售')
  await user.taps(saleCode!)
  await user.taps('分享')
  await user.taps('小票页面')
  await user.sees('链接已复制，可粘贴发送')
  const link = await user.page.evaluate(() => navigator.clipboard.readText())
  expect(link).toContain(`江湾百货商行-${saleCode}`)
  const address = link.split('\n').at(-1)!

  const { page } = await openApp(user.service)
  const reads = async (url: string) => {
    await page.goto(url)
    return page.locator('body').innerText()
  }
  const read = await reads(address)
  expect(read).toContain(customName)
  expect(read).toContain(saleCode)
  expect(await reads(address.replace(/.$/, last => (last === 'A' ? 'B' : 'A')))).toContain('链接已失效')

  await user.taps('分享')
  await user.taps('PDF单据')
  await user.sees('销售单据')
  await user.page.getByAltText('第1页').waitFor()
})
