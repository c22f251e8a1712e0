import { Share } from '@capacitor/share'
import { copyText } from './clipboard'
import { toast } from './feedback'

interface Card {
  title: string
  text?: string
  /** An address, or a path of the service that the app came from. */
  url: string
}

/** The code that somebody's link to the app brought along. */
export const broughtCode = () => new URL(location.href).searchParams.get('code') ?? ''

/** Offers a link to the messengers on the phone; a browser that knows none copies it. */
export async function share({ title, text, url: path }: Card): Promise<void> {
  const url = new URL(path, location.href).href
  if ((await Share.canShare()).value)
    return void (await Share.share({ title, text, url, dialogTitle: '分享' }).catch(() => {})) // closed without a choice
  if (await copyText([title, text, url].filter(Boolean).join('\n'))) toast('链接已复制，可粘贴发送')
}
