import { reactive } from 'vue'
import { notice } from '@/common/page/notice'
import {
  BluetoothFault,
  bluetoothLacks,
  connectedDevices,
  enableAdapter,
  openAdapter,
  canWrite,
  connect,
  send,
  servicesOf,
  type BluetoothDevice,
} from '@/shell/bluetooth'
import { hideLoading, modal, showLoading, toast } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'

/**
 * The Bluetooth printer that receipts and labels go to, as the pairing page found it. A pairing lasts until the app
 * ends; until there is one all is empty.
 */
export const BLEInformation = reactive({ deviceId: '', writeServiceId: '', writeCharaterId: '' })

const faults: Record<number, string> = {
  10000: '未初始化蓝牙适配器',
  10001: '当前蓝牙适配器不可用',
  10003: '连接失败',
  10004: '没有找到指定服务',
  10006: '当前连接已断开',
  10007: '当前特征值不支持此操作',
}

/** Says what went wrong with Bluetooth; any other error goes on. */
export function tellFault(error: unknown): void {
  if (!(error instanceof BluetoothFault)) throw error
  toast(faults[error.code]!)
}

const lacks = {
  browser: '当前浏览器不支持蓝牙。安卓手机和电脑可用 Chrome 或 Edge。',
  https: '浏览器只在 https 开头的网址上开放蓝牙。',
}

/** Bluetooth is missing, off or not allowed: the user reads what it is for, and Android lets the app switch it on. */
export async function askForBluetooth(asks = 'Karvo云申请获取'): Promise<boolean> {
  const lack = bluetoothLacks()
  if (lack) {
    await notice({
      title: '这里不能用蓝牙打印',
      content: `${lacks[lack]}\n\n销售单和预售单也可以点“分享”发出去。`,
    })
    return false
  }
  const agreed = await modal({
    title: '蓝牙权限使用说明！',
    content: `${asks}“蓝牙权限”，以保证蓝牙连接蓝牙打印设备后,进行打印单据的正常操作！`,
    confirmText: '同意',
    cancelText: '不同意',
  })
  if (!agreed) return false
  const isOn = await enableAdapter()
  if (!isOn) await notice({ title: '提示', content: '本机蓝牙不可用' })
  return isOn
}

/** Printers tell their services some time after they are connected. */
const settling = 1500

/** Connects a device and finds where it takes what is to be printed. What stood there of a former printer is gone. */
export async function pairPrinter(deviceId: string): Promise<void> {
  Object.assign(BLEInformation, { deviceId: '', writeServiceId: '', writeCharaterId: '' })
  showLoading('正在连接')
  try {
    await connect(deviceId)
    await new Promise(resolve => setTimeout(resolve, settling))
    const outlets = (await servicesOf(deviceId)).flatMap(service =>
      service.characteristics
        .filter(canWrite)
        .map(({ uuid }) => ({ deviceId, writeServiceId: service.uuid, writeCharaterId: uuid })),
    )
    if (outlets[0]) Object.assign(BLEInformation, outlets[0])
    hideLoading()
    if (outlets[0]) return toast('连接成功')
    await notice({ title: '提示', content: '找不到该读写的特征值' })
  } catch (fault) {
    hideLoading()
    tellFault(fault)
  }
}

const openPairing = () => navigateTo('/pages/setModule/print/Bluetooth')
const isPaired = ({ deviceId }: BluetoothDevice) => deviceId === BLEInformation.deviceId

/** Asked before anything is printed: whether the paired printer can be reached. If not, the way to pair one is offered. */
export async function isPrinterReady(): Promise<boolean> {
  try {
    await openAdapter()
  } catch {
    if (await askForBluetooth()) await openPairing()
    return false
  }
  if (BLEInformation.writeCharaterId && connectedDevices().some(isPaired)) return true
  const pairs = await modal({
    title: '未配对或打印机休眠',
    content: '请前往配对设备，或查看打印机是否开启',
    confirmText: '配对蓝牙',
  })
  if (pairs) await openPairing()
  return false
}

/** True once the paired printer has taken every byte; whatever stops it has been told. Labels need no `wait` between steps. */
export async function sendToPrinter(bytes: Uint8Array, wait?: number): Promise<boolean> {
  const { deviceId, writeServiceId: serviceId, writeCharaterId: characteristicId } = BLEInformation
  try {
    await send({ deviceId, serviceId, characteristicId }, bytes, wait)
    return true
  } catch (fault) {
    tellFault(fault)
    return false
  }
}
