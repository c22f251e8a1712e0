import { toast } from './feedback'
import { timeLimit } from './network'

/** All pages but the sign-in page come in one file, while somebody signs in: whoever has one of them has them all. */
export const fetchPages = async () => (await import('./routes')).files

const serviceAnswers = () =>
  fetch('/', { signal: timeLimit(5000) }).then(
    ({ ok }) => ok,
    () => false,
  )

/**
 * Where that file doesn't come, nothing is open that could be lost: the app is loaded anew as soon as the service answers.
 * An update may have taken the file away, and Chromium up to 149 never asks again for one that failed once.
 */
export async function awaitPages(isAwaited: () => boolean): ReturnType<typeof fetchPages> {
  try {
    return await fetchPages()
  } catch (cause) {
    // Whoever develops the app mends the file first.
    if (import.meta.env.DEV) throw cause
  }
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  for (let wait = start?.type === 'reload' ? 5000 : 1000; ; wait = 5000) {
    toast('页面打不开，正在重试，请检查网络', wait)
    await new Promise(resolve => setTimeout(resolve, wait))
    const answers = await serviceAnswers()
    if (!isAwaited()) return {}
    if (answers) location.reload()
  }
}
