import { AppLauncher } from '@capacitor/app-launcher'
import { Capacitor } from '@capacitor/core'

/** Opens a web address, or another app by its URL scheme; false when the phone has none for it. */
export async function openApp(url: string): Promise<boolean> {
  if (Capacitor.isNativePlatform()) return (await AppLauncher.openUrl({ url })).completed
  // A browser hands other schemes to the system by itself; a new tab for them would stay empty.
  if (/^https?:/.test(url)) window.open(url, '_blank', 'noopener')
  else window.location.href = url
  return true
}

/** Opens the phone's dial pad with the number in it; the user starts the call himself. An extension waits for an answer. */
export const dial = (number: string) => openApp(`tel:${number.replaceAll('转', ',')}`)
