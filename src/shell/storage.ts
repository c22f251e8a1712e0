import { Capacitor } from '@capacitor/core'
import { Preferences } from '@capacitor/preferences'

/**
 * Key-value storage of the device: any JSON value by key, read and written at once.
 * A phone may empty the web view's own storage, so there each value is kept by the phone as well.
 */
const onPhone = Capacitor.isNativePlatform()

/** What opens the shop to whoever has it is gone with the tab. */
const isForGood = (key: string) => key !== 'token'

/**
 * Each tab of a browser has a session of its own: whoever signs in or out in one leaves the others as they are, and a
 * reload keeps what the tab has. What is kept for good is there for the next tab to begin with.
 */
function keep(key: string, text: string): void {
  sessionStorage.setItem(key, text)
  if (isForGood(key)) localStorage.setItem(key, text)
}

export const storage = {
  get<T>(key: string): T | undefined {
    const text = sessionStorage.getItem(key)
    try {
      return text === null ? undefined : (JSON.parse(text) as T)
    } catch {
      return undefined
    }
  },

  set(key: string, value: unknown): void {
    const text = JSON.stringify(value ?? null)
    keep(key, text)
    if (onPhone && isForGood(key)) void Preferences.set({ key, value: text })
  },

  remove(...keys: string[]): void {
    for (const key of keys) {
      sessionStorage.removeItem(key)
      localStorage.removeItem(key)
      if (onPhone) void Preferences.remove({ key })
    }
  },

  clear(): void {
    sessionStorage.clear()
    localStorage.clear()
    if (onPhone) void Preferences.clear()
  },
}

/**
 * Brings back what the phone kept when it has emptied the web view's storage, and begins a new tab with all that the last
 * one knew but its session; run once, before the first page.
 */
export async function restoreStorage(): Promise<void> {
  if (onPhone && !localStorage.length) {
    const { keys } = await Preferences.keys()
    for (const key of keys) {
      const { value } = await Preferences.get({ key })
      if (value !== null) localStorage.setItem(key, value)
    }
  }
  if (sessionStorage.length) return
  for (const [key, text] of Object.entries(localStorage)) {
    if (isForGood(key)) sessionStorage.setItem(key, text)
  }
}
