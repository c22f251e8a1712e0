/*
 * Stands in for the native side of Capacitor in an ordinary browser page. Calls travel from the
 * page through one exposed function to the test, which notes them and looks up the answer. Events
 * travel the other way: the app's listeners are kept in the page, and the test sets them off by
 * name.
 */
import type { Page } from 'playwright-core'

type Answers = Record<string, (options?: Record<string, unknown>) => unknown>

/**
 * Starts the app anew as if it ran in the shell of an Android phone. `answers` are the phone's, by plug-in and method;
 * whatever is not among them answers with nothing. The result tells what the app asked, presses the back key and lets
 * something happen on the phone.
 */
export async function onAndroid(page: Page, answers: Answers = {}) {
  // An empty answer would leave `keys` undefined where a list is due. The caller's answers come
  // last and win.
  answers = { 'Preferences.keys': () => ({ keys: [] }), ...answers }
  const asked: string[] = []
  await page.exposeFunction('askPhone', (call: string, options?: Record<string, unknown>) => {
    asked.push(call)
    // An answer that throws reaches the app as a rejected promise, which is how a failing device
    // is played.
    return answers[call]?.(options) ?? {}
  })
  // This function is sent to the page as text, so it cannot use variables from outside; the table
  // of methods has to stand inside.
  await page.addInitScript(() => {
    const listeners: Record<string, (event: object) => void> = {}
    const methods = {
      App: ['minimizeApp'],
      Camera: ['checkPermissions', 'requestPermissions'],
      Geolocation: ['checkPermissions', 'requestPermissions'],
      BluetoothLe: [
        'initialize',
        'isEnabled',
        'requestEnable',
        'requestLEScan',
        'stopLEScan',
        'connect',
        'getServices',
        'write',
        'removeListener',
      ],
      SecureStorage: ['internalGetItem', 'internalSetItem', 'internalRemoveItem'],
      CarrierNumber: ['preLogin', 'authorize', 'closeView'],
      Device: ['getInfo', 'getId'],
      Preferences: ['get', 'set', 'remove', 'clear', 'keys'],
    }
    // Capacitor takes a window with `androidBridge` for Android, and finds native methods by these
    // headers.
    Object.assign(window, {
      androidBridge: {},
      pressBackKey: () => listeners.backButton?.({}),
      happens: (event: string, data: object) => listeners[event]?.(data),
      Capacitor: {
        PluginHeaders: Object.entries(methods).map(([name, names]) => ({
          name,
          methods: [
            { name: 'addListener', rtype: 'callback' },
            ...names.map(name => ({ name, rtype: 'promise' })),
          ],
        })),
        nativePromise: (plugin: string, method: string, options: object) =>
          (window as unknown as { askPhone(call: string, options: object): Promise<unknown> }).askPhone(
            `${plugin}.${method}`,
            options,
          ),
        nativeCallback(
          _plugin: string,
          _method: string,
          { eventName }: { eventName: string },
          listener: () => void,
        ) {
          // One listener is kept per event name; a later one replaces it.
          listeners[eventName] = listener
          return eventName
        },
      },
    })
  })
  // The script acts only from the next load on. What the page held in memory is lost, so call this
  // before the journey begins.
  await page.reload()
  return {
    asked,
    pressBackKey: () => page.evaluate(() => (window as unknown as { pressBackKey(): void }).pressBackKey()),
    happens: (event: string, data: object = {}) =>
      page.evaluate(
        ([event, data]) =>
          (window as unknown as { happens(event: string, data: object): void }).happens(event, data),
        [event, data] as const,
      ),
  }
}
