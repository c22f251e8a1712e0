import { cloud } from '@/shell/cloud'
import { deviceIds, platform, systemInfo } from '@/shell/device'
import { now } from '@/common/values/dates'

const families: Record<string, number> = {
  EMUI: 1,
  ColorOS: 3,
  OnePlus: 3,
  Realme: 3,
  OPPO: 3,
  HydrogenOS: 3,
  Funtouch: 4,
  'Funtouch OS': 4,
  OriginOS: 4,
  IQOO: 4,
  MIUI: 5,
  HarmonyOS: 6,
  'Magic OS': 7,
  FLymeOS: 8,
  SmartisanOS: 9,
}

/** The phone's family as registrations name it; 0 for every other. Family 3 also leaves a record of its system. */
async function getRegisterPhoneType(): Promise<number> {
  const data = await systemInfo()
  const family = families[data.romName] ?? 0
  if (family === 3) void cloud.add('sys_tem_info', { data, time: now() })
  return family
}

/** What a registration tells about the phone, once its user has agreed. Only Android phones are asked for more. */
export async function registrationDevice() {
  const isIos = platform === 'ios'
  const device = {
    registerSource: isIos ? 2 : 1,
    registerPhoneType: isIos ? 2 : 0,
    oaid: '',
    imei: '',
    clientIp: '',
  }
  if (platform !== 'android') return device
  try {
    const ids = await deviceIds()
    if (!ids.OAID) void cloud.add('sys_device_info', { ...ids, time: now() })
    const registerPhoneType = await getRegisterPhoneType()
    return { ...device, registerPhoneType, oaid: ids.OAID, imei: ids.IMEI, clientIp: ids.ClientId }
  } catch {
    // What reads the phone did not load. One registers all the same.
    return device
  }
}
