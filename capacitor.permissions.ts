import { existsSync, readFileSync, writeFileSync } from 'node:fs'

// Names in the native projects what the app asks the phone's user for; without it a phone refuses unasked.
// Capacitor runs this after it has made or synced a project.

const androidAsks = `
    <uses-permission android:name="android.permission.CAMERA" />
    <uses-feature android:name="android.hardware.camera" android:required="false" />
    <uses-permission android:name="android.permission.READ_EXTERNAL_STORAGE" android:maxSdkVersion="29" />
    <uses-permission android:name="android.permission.WRITE_EXTERNAL_STORAGE" android:maxSdkVersion="29" />
`
const iosReasons = {
  NSCameraUsageDescription: '用于扫码开单和拍照上传',
  NSPhotoLibraryUsageDescription: '用于上传商品和单据图片',
  NSLocationWhenInUseUsageDescription: '用于客户拜访签到和连接蓝牙打印机',
  NSBluetoothAlwaysUsageDescription: '用于连接蓝牙打印机',
}

const iosAsks = Object.entries(iosReasons)
  .map(([key, reason]) => `\t<key>${key}</key>\n\t<string>${reason}</string>\n`)
  .join('')

function addOnce(file: string, lines: string, end: string): void {
  if (!existsSync(file)) return
  const text = readFileSync(file, 'utf8')
  if (text.includes(lines)) return
  const at = text.lastIndexOf(end)
  writeFileSync(file, text.slice(0, at) + lines + text.slice(at))
}

addOnce('android/app/src/main/AndroidManifest.xml', androidAsks, '</manifest>')
addOnce('ios/App/App/Info.plist', iosAsks, '</dict>\n</plist>')
