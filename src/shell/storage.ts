import { Capacitor } from '@capacitor/core'
import { Preferences } from '@capacitor/preferences'

/**
 * Key-value storage of the device: any JSON value by key, read and written at once.
 * A phone may empty the web view's own storage, so there each value is kept by the phone as well.
 */
const onPhone = Capacitor.isNativePlatform()

export const storage = {
  get<T>(key: string): T | undefined {
    const text = localStorage.getItem(key)
    try {
      return text === null ? undefined : (JSON.parse(text) as T)
    } catch {
      return undefined
    }
  },

  set(key: string, value: unknown): void {
    const text = JSON.stringify(value ?? null)
    localStorage.setItem(key, text)
    if (onPhone) void Preferences.set({ key, value: text })
  },

  remove(...keys: string[]): void {
    for (const key of keys) {
      localStorage.removeItem(key)
      if (onPhone) void Preferences.remove({ key })
    }
  },

  clear(): void {
    localStorage.clear()
    if (onPhone) void Preferences.clear()
  },
}

/** Brings back what the phone kept when it has emptied the web view's storage; run once, before the first page. */
export async function restoreStorage(): Promise<void> {
  if (!onPhone || localStorage.length) return
  const { keys } = await Preferences.keys()
  for (const key of keys) {
    const { value } = await Preferences.get({ key })
    if (value !== null) localStorage.setItem(key, value)
  }
}
