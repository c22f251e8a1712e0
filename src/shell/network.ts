import { ref } from 'vue'
import { Network, type ConnectionType } from '@capacitor/network'
import { toast } from './feedback'
import { fire, shownPage } from './pages'

/** The kind of network as last reported: empty until it first changes, "none" when it is lost. */
export const networkType = ref<ConnectionType | ''>('')

/**
 * Tells the user whenever the network is lost, from the start to the end of the app. When it is back, a tab asks again for
 * its figures; other pages offer that themselves, and keep what somebody is writing.
 */
export function startMonitoringNetWork(): void {
  void Network.addListener('networkStatusChange', ({ connectionType }) => {
    const wasLost = networkType.value === 'none'
    networkType.value = connectionType
    if (connectionType === 'none') toast('当前无网络，请检查您的网络连接')
    else if (wasLost && shownPage.value?.isTab) void fire(shownPage.value, 'show')
  })
}

/** Gives up what it is handed to after so many milliseconds, as `AbortSignal.timeout` does in newer browsers. */
export function timeLimit(milliseconds: number): AbortSignal {
  const limit = new AbortController()
  setTimeout(() => limit.abort(), milliseconds)
  return limit.signal
}
