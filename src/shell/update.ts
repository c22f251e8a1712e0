import { toast } from './feedback'

/**
 * A page that does not come may have gone with an update, since files are named after their content. Then the app is
 * loaded anew, but not from under somebody who is writing.
 */
export async function explainMissing(isWriting: () => boolean): Promise<void> {
  const start = await fetch('/').then(
    reply => (reply.ok ? reply.text() : ''),
    () => '',
  )
  const scripts = [...document.querySelectorAll('head script[src]')]
  const isUpdated = start && scripts.some(script => !start.includes(script.getAttribute('src')!))
  if (!isUpdated) toast('页面打不开，请检查网络后再试')
  else if (isWriting()) toast('应用已更新，请保存或退出后再继续', 3000)
  else location.reload()
}
