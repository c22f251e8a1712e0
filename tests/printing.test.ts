/*
 * Prints receipts from the app on a fake printer behind a fake phone, and reads what came out. The
 * phone is put in place before signing in, because that loads the page anew. Pairing runs through
 * events that the test sends, and a receipt is taken from the printer once the app reports
 * success.
 */
import { expect, test } from 'vitest'
import { ask, openApp, signIn, startService } from './app'
import { onAndroid } from './phone'
import { aPrinter, textOf, type Printer } from './printer'
import { userOf, type User } from './user'

/** On the pairing page; then it is left. */
async function pairs(user: User, phone: Awaited<ReturnType<typeof onAndroid>>, { device }: Printer) {
  await user.taps('开始搜索')
  // Results sent before the app has asked for a scan could find no listener and be lost.
  await expect.poll(() => phone.asked).toContain('BluetoothLe.requestLEScan')
  await phone.happens('onScanResult', { device: { deviceId: 'AA', name: '未知设备' } })
  await phone.happens('onScanResult', { device })
  await user.taps(device.name)
  // Just this: the page's own hints speak of it, too.
  await user.sees(/^连接成功$/)
  await user.noLongerSees('未知设备')
  // The back key would close what still lies over the page.
  await expect.poll(() => user.page.locator('.van-overlay:visible').count()).toBe(0)
  await phone.pressBackKey()
  await user.noLongerSees('未配对(点击配对)')
}

test('a sale is printed on the printer that was paired; one that is off or lost half-way is told', async () => {
  const service = await startService()
  const main = await ask(service)
  await main('AppParam/Save', { paramCode: 'ShowResults', paramStatus: 0 })
  const { page } = await openApp(service)
  const printer = aPrinter()
  const phone = await onAndroid(page, printer.answers)
  await signIn(page, service.account)
  const user = userOf(page, service)

  await user.taps('3.销售')
  await user.looksUp('客户', '江湾妈妈群')
  await user.taps('选择商品')
  await user.picks('铅笔 HB', 12)
  await user.taps('已选')
  await user.taps('结算')
  await user.taps('代入应收')
  await user.saves('保存并出库')
  await user.taps('打印')
  await user.answers('未配对或打印机休眠', '配对蓝牙')

  await pairs(user, phone, printer)

  // From the page after saving, which stays; once, however often he taps.
  await user.tapsTwice('打印')
  await user.sees('打印成功！')
  // 576 dots are 48 blanks of 12; the narrow paper in the next test has 384, which are 32.
  const slip = textOf(printer.takes(), 576)
  expect(slip).toMatch(/^客户:江湾妈妈群$/m)
  // The goods take two lines: number and name, then price, count, unit and amount.
  expect(slip).toMatch(/^1 {2}铅笔 HB\n +[\d.]+ +12 +支 +[\d.]+$/m)
  await user.taps('查看')
  await user.sees('销售单详情')

  // The first receipt was taken out, so the limit counts from zero and this one breaks off at 100
  // bytes.
  printer.holds = 100
  await user.taps('打印')
  await user.sees('当前连接已断开')
  expect(printer.bytes).toHaveLength(100)
  // The phone reports the loss, after which the app asks for pairing again instead of writing to
  // the lost printer.
  await phone.happens(`disconnected|${printer.device.deviceId}`)
  await user.taps('打印')
  await user.answers('未配对或打印机休眠', '取消')
  await user.sees('销售单详情')
})

test('the company chooses paper, fields and way to print; the next receipt follows', async () => {
  const { page, service } = await openApp()
  const printer = aPrinter()
  const phone = await onAndroid(page, printer.answers)
  await signIn(page, service.account)
  const user = userOf(page, service)

  await user.opens('我的', '打印设置')
  await user.chooses('采用', '蓝牙及云打印')
  await user.sees('保存成功！')
  await user.taps('蓝牙打印')
  await user.chooses('小票尺寸', '58mm')
  await user.taps('配对蓝牙(打印机)')
  await pairs(user, phone, printer)

  await user.taps('收款单')
  await user.types('页眉', '江湾商行\n福满楼旁')
  await user.turns('结算账户')
  await user.noLongerSees(/^结算账户:/)
  await user.taps('保存')
  await user.sees('保存成功！')
  // The same values again: the page notices that nothing differs from what was saved.
  await user.taps('保存')
  await user.sees('没有修改任何内容')
  for (const title of ['蓝牙打印', '打印设置']) {
    await phone.pressBackKey()
    // Wait for the title before the next press, or the key could meet a page that is still on its
    // way out.
    await page.locator('.van-nav-bar:visible').getByText(title).waitFor()
  }
  await phone.pressBackKey()

  await user.opens('应用', '收款')
  // The receipts at hand need not be of this month.
  await user.chooses('本月', '所有时间')
  await user.taps(/^SK/)
  await user.taps('打印')
  await user.confirms('蓝牙打印')
  await user.sees('打印成功！')
  const slip = textOf(printer.takes(), 384)
  // The line break typed into the heading gives two lines, each centred by itself, and the rule
  // fills all 32 blanks of the narrow paper.
  expect(slip).toMatch(/^ +江湾商行\n +福满楼旁\n +收款单\n={32}\n客户:/)
  expect(slip).not.toContain('结算账户')
  // The document has done its work: its list is shown.
  await user.noLongerSees('收款单详情')
})
