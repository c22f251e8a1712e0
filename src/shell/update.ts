import { toast } from './feedback'

/**
 * A page that does not come may have gone with an update, since files are named after their content; and Chromium up to
 * 149 never asks again for a file that failed once. So the app is loaded anew where the service answers, but not from
 * under somebody who is writing: true, where it waits for him. What is `isLasting` only an update can mend.
 */
export async function explainMissing(isWriting: () => boolean, isLasting: boolean): Promise<boolean> {
  const start = await fetch('/').then(
    reply => (reply.ok ? reply.text() : ''),
    () => '',
  )
  const scripts = [...document.querySelectorAll('head script[src]')]
  const isUpdated = scripts.some(script => !start.includes(script.getAttribute('src')!))
  const mayCome = !!start && (!isLasting || isUpdated)
  const waits = mayCome && isWriting()
  if (!mayCome) toast('页面打不开，请检查网络后再试')
  else if (waits) toast('页面打不开，请再试一次，或保存、退出后再打开', 3000)
  else location.reload()
  return waits
}
