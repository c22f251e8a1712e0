import { expect, test } from 'vitest'
import { ask, openApp, signIn, startService } from './app'
import { onAndroid } from './phone'
import { aPrinter, textOf } from './printer'
import { userOf } from './user'

test('a sale is printed on the printer that was paired; one that is off or lost half-way is told', async () => {
  const service = await startService()
  const main = await ask(service)
  await main('AppParam/Save', { paramCode: 'ShowResults', paramStatus: 0 })
  const { page } = await openApp(service)
  const printer = aPrinter()
  const { happens, asked, pressBackKey } = await onAndroid(page, printer.answers)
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

  await user.taps('开始搜索')
  await expect.poll(() => asked).toContain('BluetoothLe.requestLEScan')
  await happens('onScanResult', { device: { deviceId: 'AA', name: '未知设备' } })
  await happens('onScanResult', { device: printer.device })
  await user.taps(printer.device.name)
  await user.sees('连接成功')
  await user.noLongerSees('未知设备')
  await user.noLongerSees('正在连接')
  await pressBackKey()

  // From the page after saving, which stays.
  await user.taps('打印')
  await user.sees('打印成功！')
  const slip = textOf(printer.takes(), 576)
  expect(slip).toMatch(/^客户:江湾妈妈群$/m)
  expect(slip).toMatch(/^1 {2}铅笔 HB\n +[\d.]+ +12 +支 +[\d.]+$/m)
  await user.taps('查看')
  await user.sees('销售单详情')

  printer.holds = 100
  await user.taps('打印')
  await user.sees('当前连接已断开')
  expect(printer.bytes).toHaveLength(100)
  await happens(`disconnected|${printer.device.deviceId}`)
  await user.taps('打印')
  await user.answers('未配对或打印机休眠', '取消')
  await user.sees('销售单详情')
})
