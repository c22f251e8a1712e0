// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { toast } from './feedback'
import { explainMissing } from './update'

vi.mock('./feedback', () => ({ toast: vi.fn() }))

const told = (text: string) => ({ told: text, isLoadedAnew: false })
const missing = told('页面打不开，请检查网络后再试')
const loadedAnew = { told: undefined, isLoadedAnew: true }

// A row's third value is what the service answers, undefined for a failed request. With nothing
// shown, `isLasting` is true: start-1.js is still in the answer, so a reload would not help, while
// start-2.js proves an update.
test.each([
  ['without a network', 'a list', undefined, missing],
  ['while the service starts', 'a list', new Response('', { status: 502 }), missing],
  ['once the network is back', 'a list', new Response('start-1.js'), loadedAnew],
  [
    'once the network is back',
    'a bill',
    new Response('start-1.js'),
    told('页面打不开，请再试一次，或保存、退出后再打开'),
  ],
  ['in the same app', 'nothing', new Response('start-1.js'), missing],
  ['after an update', 'nothing', new Response('start-2.js'), loadedAnew],
])('a page that does not come %s, over %s', async (_, shown, start, becomes) => {
  // The rows share one `toast` mock, and `lastCall` would otherwise still hold the text of the row
  // before.
  vi.clearAllMocks()
  document.head.innerHTML = '<script type="text/plain" src="start-1.js"></script>'
  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('fetch', async () => start ?? Promise.reject(new Error('no network')))
  const waits = await explainMissing(() => shown === 'a bill', shown === 'nothing')
  expect(waits).toBe(shown === 'a bill')
  // Without a toast there is no last call, and `text` stays undefined, as `loadedAnew` expects.
  const [text] = vi.mocked(toast).mock.lastCall ?? []
  expect({ told: text, isLoadedAnew: reload.mock.calls.length > 0 }).toEqual(becomes)
})
