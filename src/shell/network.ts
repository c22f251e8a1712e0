import { ref } from 'vue'
import { Network, type ConnectionType } from '@capacitor/network'

/** The kind of network as last reported: empty until it first changes, "none" when it is lost. */
export const networkType = ref<ConnectionType | ''>('')

void Network.addListener('networkStatusChange', ({ connectionType }) => {
  networkType.value = connectionType
})
