import { reactive } from 'vue'

/**
 * The Bluetooth printer that receipts and labels go to, as the pairing page found it. A pairing lasts until the app
 * ends; until there is one all is empty.
 */
export const BLEInformation = reactive({ deviceId: '', writeServiceId: '', writeCharaterId: '' })
