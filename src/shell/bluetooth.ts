import { Capacitor } from '@capacitor/core'
import { BleClient, type BleService } from '@capacitor-community/bluetooth-le'

export interface BluetoothDevice {
  deviceId: string
  name: string
}

/** Where bytes go: one characteristic of a connected device. */
export interface Outlet {
  deviceId: string
  serviceId: string
  characteristicId: string
}

/** Everything here rejects with one of these; pages choose their text by the code. */
export class BluetoothFault extends Error {
  readonly code: number
  constructor(code: number, cause?: unknown) {
    super(`Bluetooth ${code}`, { cause })
    this.code = code
  }
}

const notOpened = 10000
const notAvailable = 10001
const notConnected = 10003
const noService = 10004
const disconnected = 10006
const notWritable = 10007

/** What keeps a browser from Bluetooth for good: the browser itself, or an address without https. */
export function bluetoothLacks(): 'browser' | 'https' | undefined {
  if (Capacitor.isNativePlatform() || 'bluetooth' in navigator) return
  return isSecureContext ? 'browser' : 'https'
}

let isOpen = false
let discovering = false
/** Every device seen since the app was started, and those that are connected now. */
const known = new Map<string, BluetoothDevice>()
const connected = new Set<string>()

export const isDiscovering = () => discovering
export const knownDevices = () => [...known.values()]
export const connectedDevices = () => knownDevices().filter(device => connected.has(device.deviceId))

/** Makes Bluetooth ready; rejects when it is switched off, not allowed or missing. */
export async function openAdapter(): Promise<void> {
  const isOn = await BleClient.initialize().then(
    () => BleClient.isEnabled(),
    () => false,
  )
  if (!isOn) throw new BluetoothFault(notAvailable)
  isOpen = true
}

/** Asks the user to switch Bluetooth on, which only Android lets an app do. */
export async function enableAdapter(): Promise<boolean> {
  if (Capacitor.getPlatform() !== 'android') return false
  return BleClient.requestEnable().then(
    () => true,
    () => false,
  )
}

/**
 * Reports each device near the phone once, until the search is stopped. A browser shows its own list instead and
 * reports the one chosen there; it lets the app use only the services named here, those of receipt and label printers.
 */
export async function startDiscovery(found: (device: BluetoothDevice) => void): Promise<void> {
  if (!isOpen) throw new BluetoothFault(notOpened)
  const report = ({ deviceId, name = '' }: { deviceId: string; name?: string }) => {
    known.set(deviceId, { deviceId, name })
    found({ deviceId, name })
  }
  discovering = true
  try {
    if (Capacitor.isNativePlatform()) {
      await BleClient.requestLEScan({}, ({ device, localName }) => report({ name: localName, ...device }))
    } else {
      report(await BleClient.requestDevice({ optionalServices: printerServices }))
      discovering = false
    }
  } catch (cause) {
    discovering = false
    throw new BluetoothFault(notAvailable, cause)
  }
}

const printerServices = [
  '000018f0-0000-1000-8000-00805f9b34fb',
  '0000ff00-0000-1000-8000-00805f9b34fb',
  '0000fff0-0000-1000-8000-00805f9b34fb',
  '0000ffe0-0000-1000-8000-00805f9b34fb',
  '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  'e7810a71-73ae-499d-8c15-faa9aef0c3f2',
]

export async function stopDiscovery(): Promise<void> {
  if (!isOpen) throw new BluetoothFault(notOpened)
  discovering = false
  if (Capacitor.isNativePlatform()) await BleClient.stopLEScan()
}

/** The connection lasts until the device or the app ends it. */
export async function connect(deviceId: string): Promise<void> {
  if (!isOpen) throw new BluetoothFault(notOpened)
  try {
    await BleClient.connect(deviceId, () => connected.delete(deviceId))
    connected.add(deviceId)
  } catch (cause) {
    throw new BluetoothFault(notConnected, cause)
  }
}

/** The services of a connected device, each with its characteristics and what they allow. */
export async function servicesOf(deviceId: string): Promise<BleService[]> {
  if (!connected.has(deviceId)) throw new BluetoothFault(disconnected)
  return BleClient.getServices(deviceId).catch(cause => {
    throw new BluetoothFault(noService, cause)
  })
}

export const canWrite = ({ properties }: BleService['characteristics'][number]) =>
  properties.write || properties.writeWithoutResponse

const chunkSize = 20
const pause = 20
let lastSending: Promise<unknown> = Promise.resolve()

/**
 * Sends bytes in the small steps that printers can follow; sendings wait for each other. The first failure ends one.
 * `wait` is the milliseconds between two steps.
 */
export function send(outlet: Outlet, bytes: Uint8Array, wait = pause): Promise<void> {
  const sending = lastSending.then(() => writeChunks(outlet, bytes, wait))
  lastSending = sending.catch(() => {})
  return sending
}

async function writeChunks(
  { deviceId, serviceId, characteristicId }: Outlet,
  bytes: Uint8Array,
  wait: number,
) {
  const characteristic = (await servicesOf(deviceId))
    .find(({ uuid }) => uuid === serviceId)
    ?.characteristics.find(({ uuid }) => uuid === characteristicId)
  if (!characteristic || !canWrite(characteristic)) throw new BluetoothFault(notWritable)
  const write = characteristic.properties.write ? BleClient.write : BleClient.writeWithoutResponse
  for (let start = 0; start < bytes.length; start += chunkSize) {
    if (start && wait) await new Promise(resolve => setTimeout(resolve, wait))
    const chunk = bytes.slice(start, start + chunkSize)
    await write
      .call(BleClient, deviceId, serviceId, characteristicId, new DataView(chunk.buffer))
      .catch(cause => {
        // A printer that is out of reach first keeps silent; the phone gives the connection up some time later.
        const isLost = !connected.has(deviceId) || /timeout/i.test(String(cause))
        throw new BluetoothFault(isLost ? disconnected : notWritable, cause)
      })
  }
  // Where nobody confirms the steps, the end of the connection is the only sign that the last ones were lost.
  if (!connected.has(deviceId)) throw new BluetoothFault(disconnected)
}
