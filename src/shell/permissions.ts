import { Camera } from '@capacitor/camera'
import { Capacitor } from '@capacitor/core'
import { Filesystem } from '@capacitor/filesystem'
import { Geolocation } from '@capacitor/geolocation'

/** What a phone asks its user for before an app may use it. */
export type Permission = 'camera' | 'phone' | 'storage' | 'location'

/** 1: granted; 0: refused this time; -1: refused for good, only the phone's settings can change it. */
export type PermissionAnswer = 1 | 0 | -1

export async function isGranted(permission: Permission): Promise<boolean> {
  return (await ask(permission, 'checkPermissions')) === 1
}

/** Shows the phone's own question, where there still is one to ask. */
export const requestPermission = (permission: Permission) => ask(permission, 'requestPermissions')

async function ask(
  permission: Permission,
  question: 'checkPermissions' | 'requestPermissions',
): Promise<PermissionAnswer> {
  // A browser asks by itself at the moment of use, and a dial pad needs no permission: the user starts the call.
  if (!Capacitor.isNativePlatform() || permission === 'phone') return 1
  const state = await stateOf(permission, question).catch(() => 'prompt') // location is switched off altogether
  if (state === 'granted' || state === 'limited') return 1
  return state === 'denied' ? -1 : 0
}

async function stateOf(permission: Permission, question: 'checkPermissions' | 'requestPermissions') {
  if (permission === 'camera') return (await Camera[question]({ permissions: ['camera'] })).camera
  if (permission === 'location')
    return (await Geolocation[question]({ permissions: ['coarseLocation'] })).coarseLocation
  return (await Filesystem[question]()).publicStorage
}
