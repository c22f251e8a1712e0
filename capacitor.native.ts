import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import release from './package.json' with { type: 'json' }

// Tells the native projects the app's version, and what it asks the phone's user for: without that a phone refuses
// unasked. Capacitor runs this after it has made or synced a project.

/** Phones take only packages with a higher number than the installed one. */
const versionCode = 100060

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

function edit(file: string, change: (text: string) => string): void {
  if (existsSync(file)) writeFileSync(file, change(readFileSync(file, 'utf8')))
}

const addBefore = (end: string, lines: string) => (text: string) => {
  const at = text.lastIndexOf(end)
  return text.includes(lines) ? text : text.slice(0, at) + lines + text.slice(at)
}

edit('android/app/src/main/AndroidManifest.xml', addBefore('</manifest>', androidAsks))
edit('ios/App/App/Info.plist', addBefore('</dict>\n</plist>', iosAsks))
edit('android/app/build.gradle', text =>
  text
    .replace(/versionCode .+/, `versionCode ${versionCode}`)
    .replace(/versionName .+/, `versionName "${release.version}"`),
)
edit('ios/App/App.xcodeproj/project.pbxproj', text =>
  text
    .replace(/(CURRENT_PROJECT_VERSION) = .+/g, `$1 = ${versionCode};`)
    .replace(/(MARKETING_VERSION) = .+/g, `$1 = ${release.version};`),
)
