/*
 * Follows what leaves the app: a sale shared as a link or PDF, and labels sent to a Bluetooth
 * printer. The link is taken from the clipboard and opened in a separate page that has not signed
 * in, where the sale must be readable. For the labels a simulated phone and printer stand behind
 * the app, and the bytes that reach the printer are decoded and compared.
 */
import { expect, test } from 'vitest'
import { ask, openApp, signIn } from './app'
import { onAndroid } from './phone'
import { aPrinter } from './printer'
import { aUser, userOf } from './user'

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
  // The copied text has a title with company and sale code; the address is its last line.
  const address = link.split('\n').at(-1)!

  // As on an address without https.
  await user.page.evaluate(() => Object.defineProperty(navigator, 'clipboard', { value: undefined }))
  await user.taps('分享')
  await user.taps('小票页面')
  await user.sees('长按文字复制', /\/s\.html\?/)
  await user.confirms('知道了')

  const { page } = await openApp(user.service)
  const reads = async (url: string) => {
    await page.goto(url)
    return page.locator('body').innerText()
  }
  const read = await reads(address)
  expect(read).toContain(customName)
  expect(read).toContain(saleCode)
  // As good-looking as the app: browsers take a page's style only if it is the very one that was announced.
  expect(
    await page
      .locator('.card')
      .first()
      .evaluate(card => getComputedStyle(card).borderRadius),
  ).toBe('8px')
  // The last character is swapped for A, or for B if it was an A, so the address surely differs
  // from the real one and must be refused.
  expect(await reads(address.replace(/.$/, last => (last === 'A' ? 'B' : 'A')))).toContain('链接已失效')

  await user.taps('分享')
  await user.taps('PDF单据')
  await user.sees('销售单据')
  await user.page.getByAltText('第1页').waitFor()
})

test('labels come out of the printer that is paired, each in as many copies as were asked for', async () => {
  const { page, service } = await openApp()
  const printer = aPrinter()
  const { happens, asked, pressBackKey } = await onAndroid(page, printer.answers)
  await signIn(page, service.account)
  const user = userOf(page, service)
  await user.opens('商品', '打标签')
  await user.searches('铅笔 HB')
  await page.getByRole('checkbox', { name: '打印铅笔 HB' }).click()
  // One tap more on the ticked goods makes two labels, which the question before printing and the
  // 2 in PRINT 1,2 both show.
  await user.at('铅笔 HB').adds()
  await user.taps('打印')
  await user.answers('未配对或打印机休眠', '配对蓝牙')
  await user.taps('开始搜索')
  // The app has to be searching before the printer is reported, or the event could come while
  // nobody listens.
  await expect.poll(() => asked).toContain('BluetoothLe.requestLEScan')
  await happens('onScanResult', { device: printer.device })
  await user.taps(printer.device.name)
  await user.sees(/^连接成功$/)
  await user.noLongerSees('正在连接')
  await pressBackKey()

  // What was ticked is ticked still.
  await user.taps('打印')
  await user.answers('打印份数1份,打印标签数量2个。', '立即打印')
  await user.sees('打印成功！')
  // The bytes are text in GBK, not UTF-8. Each command ends with a line break, so splitting leaves
  // an empty last entry; PRINT is therefore second from the end and BARCODE third.
  const commands = new TextDecoder('gbk').decode(Uint8Array.from(printer.bytes)).split('\r\n')
  expect(commands.slice(0, 4)).toEqual([
    'SIZE 60 mm,40 mm',
    'GAP 3 mm,0 mm',
    'CLS',
    'TEXT 20,50,"TSS20.BF2",0,1,1,"名称:铅笔 HB"',
  ])
  expect(commands.at(-3)).toMatch(/^BARCODE 30,150,"EAN128",100,1,0,3,3,"\d{4}"$/)
  expect(commands.slice(-2)).toEqual(['PRINT 1,2', ''])
})
