import { afterAll } from 'vitest'

/** A message that still shows when a page's tests are over would fade out after their window is gone, and break the run. */
const begun: NodeJS.Timeout[] = []
const { setTimeout } = globalThis

if (typeof window !== 'undefined') {
  globalThis.setTimeout = Object.assign((...timer: Parameters<typeof setTimeout>) => {
    const timeout = setTimeout(...timer)
    begun.push(timeout)
    return timeout
  }, setTimeout)
  afterAll(() => begun.forEach(clearTimeout))
}
