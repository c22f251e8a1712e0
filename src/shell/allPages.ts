import { toast } from './feedback'
import { timeLimit } from './network'

let coming: Promise<typeof import('./routes').files> | undefined

/**
 * All pages but the sign-in page come in one file, while somebody signs in: whoever has one of them has them all. It is
 * asked for once at a time, as iPhones answer a second `import()` before the file has run.
 */
export const fetchPages = () =>
  (coming ??= import('./routes').then(({ files }) => files).finally(() => (coming = undefined)))

const serviceAnswers = () =>
  fetch('/', { signal: timeLimit(5000) }).then(
    ({ ok }) => ok,
    () => false,
  )

/**
 * Where that file doesn't come, it is asked for again, and then the whole app is loaded anew: an update may have taken the
 * file away, and Chromium up to 149 never asks again for one that failed once. Nothing is open yet that could be lost.
 */
export async function awaitPages(isAwaited: () => boolean): ReturnType<typeof fetchPages> {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  for (let tries = 0; ; tries++) {
    try {
      return await fetchPages()
    } catch (cause) {
      // Whoever develops the app mends the file first.
      if (import.meta.env.DEV) throw cause
    }
    if (tries && (await serviceAnswers()) && isAwaited()) location.reload()
    if (!isAwaited()) return {}
    const wait = tries || start?.type === 'reload' ? 5000 : 1000
    toast('页面打不开，正在重试，请检查网络', wait)
    await new Promise(resolve => setTimeout(resolve, wait))
  }
}
