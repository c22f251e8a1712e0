import { Clipboard } from '@capacitor/clipboard'
import { modal } from './feedback'

/**
 * Puts a text on the clipboard and tells whether the device let it. Browsers lend theirs to secure addresses only: anywhere
 * else the text is shown, to be copied by hand.
 */
export async function copyText(text: string): Promise<boolean> {
  try {
    await Clipboard.write({ string: text })
    return true
  } catch {
    await modal({ title: '长按文字复制', content: text, confirmText: '知道了', cancelText: '' })
    return false
  }
}
