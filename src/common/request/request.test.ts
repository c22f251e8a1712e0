// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { reLaunch } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { post } from './request'

// The shown route must differ from the sign-in page, or a lost session would not call reLaunch at
// all.
vi.mock('@/shell/pages', () => ({ reLaunch: vi.fn(), shownPage: { value: { route: 'pages/sale/List' } } }))
afterEach(() => vi.unstubAllGlobals())

/**
 * Takes a function rather than a Response, because a body can be read only once and some tests
 * call the service repeatedly.
 */
const serviceAnswers = (answer: () => Response | Promise<Response>) => {
  const fetch = vi.fn(answer)
  vi.stubGlobal('fetch', fetch)
  return fetch
}

test('each call carries the token of its moment', async () => {
  const fetch = serviceAnswers(() => Response.json({ invStaus: true, returnData: 7 }))
  storage.remove('token')
  expect(await post('/api/a')).toMatchObject({ invStaus: true, returnData: 7 })
  storage.set('token', 'new')
  await post('/api/a', { page: 1 })
  const tokens = fetch.mock.calls.map(
    ([, call]: unknown[]) => (call as { headers: { token: string } }).headers.token,
  )
  expect(tokens).toEqual(['', 'new'])
})

const lost = '网络连接失败，请检查网络后再试'
// In the last row the status is 502 and the body says yes: post returns a reply only if the status
// is ok or the body is a no, so this one counts as unanswered.
test.each([
  [
    'a refusal with another status',
    () => Response.json({ invStaus: false, invMessage: '不行' }, { status: 500 }),
    '不行',
  ],
  ['no network', () => Promise.reject(new TypeError('offline')), lost],
  ['a page of the network in between', () => new Response('<html>'), lost],
  ['an empty answer', () => new Response(''), lost],
  ['an error that looks like success', () => Response.json({ invStaus: true }, { status: 502 }), lost],
])('%s is a refusal with a text', async (_, answer, invMessage) => {
  serviceAnswers(answer)
  expect(await post('/api/a')).toMatchObject({ invStaus: false, invMessage })
})

test('a lost session opens the sign-in page once, and the interrupted work never goes on', async () => {
  const answers: (() => void)[] = []
  serviceAnswers(
    () =>
      new Promise(resolve => {
        answers.push(() =>
          resolve(
            Response.json({ invStaus: false, invState: '003', invMessage: '账号已停用' }, { status: 401 }),
          ),
        )
      }),
  )
  const goesOn = vi.fn()
  // Each post reads its token as it is called. When the answers come, "lost" is stored: "former"
  // does not match and changes nothing, the second call removes the token and opens the page, and
  // the third then finds no token to match.
  for (const token of ['former', 'lost', 'lost']) {
    storage.set('token', token)
    void post('/api/a').then(goesOn, goesOn)
  }
  for (const answer of answers) answer()
  await vi.waitFor(() =>
    expect(reLaunch).toHaveBeenCalledWith('/pages/login/index', { reason: '账号已停用' }),
  )
  // One more turn of the event loop lets the remaining answers run through, so that a second
  // reLaunch or a continued call would show.
  await new Promise(resolve => setTimeout(resolve))
  expect(reLaunch).toHaveBeenCalledTimes(1)
  expect(goesOn).not.toHaveBeenCalled()
})

// An unanswered try is remembered by token, path and data, and forgotten once a reply is read. The
// extra `says` words are not part of that key, so the second save repeats the first one's tryId
// though it says nothing.
test('what is sent again for want of an answer is the same try, until it is answered', async () => {
  const fetch = serviceAnswers(() => Promise.reject(new TypeError('offline')))
  const save = (says?: Record<string, string>) => post('/api/a', { userName: '王大力' }, says)
  await save({ afterCount: 'stands' })
  await save()
  fetch.mockImplementation(() => Response.json({ invStaus: true }))
  await post('/api/a', { userName: '李大力' })
  await save()
  // The save before this was answered, so its entry is gone and the same data now counts as a new
  // try.
  await save()
  const calls = fetch.mock.calls as unknown as [url: string, call: { body: string }][]
  const [first, again, other, last, next] = calls.map(([, { body }]) => JSON.parse(body).tryId)
  expect(calls.map(([url]) => url)).toEqual(['/api/a?afterCount=stands', ...Array(4).fill('/api/a')])
  expect([again, last]).toEqual([first, first])
  // Three ids remain for five calls: the one shared by three saves, that of the other user name,
  // and that of the last save.
  expect(new Set([first, other, next]).size).toBe(3)
})
