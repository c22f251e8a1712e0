import { Capacitor, type PermissionState } from '@capacitor/core'

/** What the phone asks its user for before an app may use it. */
export type Permission = 'camera' | 'location' | 'storage'

/** 1: granted; 0: refused this time; -1: refused for good, only the phone's settings can change it. */
export type PermissionAnswer = 1 | 0 | -1

/** Each permission through the plug-in that needs it; both questions answer the same record of states. */
async function askThrough(permission: Permission, question: 'checkPermissions' | 'requestPermissions') {
  if (permission === 'camera') {
    const { Camera } = await import('@capacitor/camera')
    return (await Camera[question]({ permissions: ['camera'] })).camera
  }
  if (permission === 'location') {
    const { Geolocation } = await import('@capacitor/geolocation')
    return (await Geolocation[question]({ permissions: ['coarseLocation'] })).coarseLocation
  }
  const { Filesystem } = await import('@capacitor/filesystem')
  return (await Filesystem[question]()).publicStorage
}

const answers: Partial<Record<PermissionState | 'limited', PermissionAnswer>> = {
  granted: 1,
  limited: 1,
  denied: -1,
}

/** Browsers ask by themselves at the moment of use, so there every permission counts as granted. */
export async function isGranted(permission: Permission): Promise<boolean> {
  if (!Capacitor.isNativePlatform()) return true
  return answers[await askThrough(permission, 'checkPermissions')] === 1
}

export async function requestPermission(permission: Permission): Promise<PermissionAnswer> {
  if (!Capacitor.isNativePlatform()) return 1
  return answers[await askThrough(permission, 'requestPermissions')] ?? 0
}
