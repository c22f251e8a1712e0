import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'

/** The system that the phone runs, also behind a browser. */
export const platform =
  ['android', 'ios'].find(system => system === Capacitor.getPlatform()) ??
  (/android/i.test(navigator.userAgent)
    ? 'android'
    : /iphone|ipad/i.test(navigator.userAgent)
      ? 'ios'
      : 'web')

/** The makers' names for their Android, by the maker that a phone reports. */
const roms: [RegExp, string][] = [
  [/harmony/i, 'HarmonyOS'],
  [/huawei/i, 'EMUI'],
  [/honor/i, 'Magic OS'],
  [/oneplus/i, 'OnePlus'],
  [/realme/i, 'Realme'],
  [/oppo/i, 'ColorOS'],
  [/iqoo/i, 'IQOO'],
  [/vivo/i, 'Funtouch OS'],
  [/xiaomi|redmi/i, 'MIUI'],
  [/meizu/i, 'FLymeOS'],
  [/smartisan/i, 'SmartisanOS'],
]

export async function systemInfo() {
  const info = await Device.getInfo()
  const traits = `${navigator.userAgent} ${info.manufacturer}`
  return { ...info, romName: roms.find(([maker]) => maker.test(traits))?.[1] ?? '' }
}

/** What a phone tells apart from others by. Phones keep OAID and IMEI to themselves: no app gets them today. */
export async function deviceIds() {
  return { OAID: '', IMEI: '', ClientId: (await Device.getId()).identifier }
}
