// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { toast } from './feedback'
import { explainMissing } from './update'

vi.mock('./feedback', () => ({ toast: vi.fn() }))

const told = (text: string) => ({ told: text, isLoadedAnew: false })

test.each([
  ['without a network', undefined, false, told('页面打不开，请检查网络后再试')],
  [
    'while the service starts',
    new Response('', { status: 502 }),
    false,
    told('页面打不开，请检查网络后再试'),
  ],
  ['in the same app', new Response('start-1.js'), false, told('页面打不开，请检查网络后再试')],
  ['after an update', new Response('start-2.js'), false, { told: undefined, isLoadedAnew: true }],
  ['after an update, on a bill', new Response('start-2.js'), true, told('应用已更新，请保存或退出后再继续')],
])('a page that does not come %s', async (_, start, isWriting, becomes) => {
  vi.clearAllMocks()
  document.head.innerHTML = '<script type="text/plain" src="start-1.js"></script>'
  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('fetch', async () => start ?? Promise.reject(new Error('no network')))
  await explainMissing(() => isWriting)
  const [text] = vi.mocked(toast).mock.lastCall ?? []
  expect({ told: text, isLoadedAnew: reload.mock.calls.length > 0 }).toEqual(becomes)
})
