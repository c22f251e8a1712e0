import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import { Capacitor } from '@capacitor/core'

/**
 * Protected storage for the saved password: the phone's key chain. A browser has none, so there the text is encrypted
 * with a key that the browser keeps and no script can read; without that (an address without https) nothing is kept.
 */
interface ProtectedStorage {
  get(key: string): Promise<string>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}

const phone: ProtectedStorage = {
  get: async key => String((await SecureStorage.get(key)) ?? ''),
  set: (key, value) => SecureStorage.set(key, value),
  remove: async key => void (await SecureStorage.remove(key)),
}

const prefix = 'protected.'

const browser: ProtectedStorage = {
  async get(key) {
    const kept = localStorage.getItem(prefix + key)
    if (!kept || !globalThis.crypto?.subtle) return ''
    const bytes = Uint8Array.from(atob(kept), letter => letter.charCodeAt(0))
    const plain = await crypto.subtle.decrypt(
      { name: 'AES-GCM', iv: bytes.slice(0, 12) },
      await browserKey(),
      bytes.slice(12),
    )
    return new TextDecoder().decode(plain)
  },
  async set(key, value) {
    if (!globalThis.crypto?.subtle) return
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const secret = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv },
      await browserKey(),
      new TextEncoder().encode(value),
    )
    localStorage.setItem(prefix + key, btoa(String.fromCharCode(...iv, ...new Uint8Array(secret))))
  },
  async remove(key) {
    localStorage.removeItem(prefix + key)
  },
}

/** The browser's own key: made once, kept in its database, never readable. */
async function browserKey(): Promise<CryptoKey> {
  const opening = indexedDB.open('protected', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const db = await answered(opening)
  const keys = () => db.transaction('keys', 'readwrite').objectStore('keys')
  const known = await answered<CryptoKey | undefined>(keys().get('key'))
  if (known) return known
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  await answered(keys().put(key, 'key'))
  return key
}

function answered<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}

const kept = Capacitor.isNativePlatform() ? phone : browser

/** Where protection fails, nothing is kept and the user types his password again: it never stops a sign-in. */
export const protectedStorage: ProtectedStorage = {
  get: key => kept.get(key).catch(() => ''),
  set: (key, value) => kept.set(key, value).catch(() => {}),
  remove: key => kept.remove(key).catch(() => {}),
}
