/*
 * Checks which reply `useAnswer` lets through when questions overlap or are refused. The mocked
 * `post` keeps each question open in `answers`, in the order asked, so a test settles them in
 * whatever order it needs. From that follow what `answer` holds, what `status` says and whether a
 * toast is shown.
 */
import { computed } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import { useAnswer } from './useAnswer'

vi.mock('@/common/request/request', () => ({ post: vi.fn(), lastRefusal: { value: '' } }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))

/** The questions asked so far; each is answered when the test says so. */
let answers: ((reply: object) => void)[]
const grade = (gradeName: string) => ({ invStaus: true, returnData: [{ gradeName, status: 0 }] })

beforeEach(() => {
  answers = []
  vi.mocked(post).mockImplementation(() => new Promise(resolve => answers.push(resolve as never)))
})

test('nobody reads what answers a former question, however late it comes', async () => {
  const filter = { status: 0 }
  // The filter is copied for each question, so changing it later does not alter what was asked
  // before.
  const grades = useAnswer<{ gradeName: string }[]>('', () => ({ ...filter }))
  const first = grades.load()
  answers[0]!(grade('金卡'))
  await first
  // The same question again: the former answer stays to be read while the new one is on its way.
  const again = grades.load()
  expect(grades.answer).toMatchObject([{ gradeName: '金卡' }])
  filter.status = 1
  const other = grades.load()
  expect(grades).toMatchObject({ answer: undefined, status: 'loading' })
  // Question 2 asked for status 1 and is answered first; the reply to question 1, for status 0,
  // comes last and must not replace it.
  answers[2]!(grade('旧卡'))
  answers[1]!(grade('金卡'))
  await Promise.all([again, other])
  expect(grades).toMatchObject({ answer: [{ gradeName: '旧卡' }], status: 'none' })
})

test('a refusal stands where the answer would; it is told where there is one from before, which stays', async () => {
  const take = vi.fn()
  const grades = useAnswer<{ status: number }[]>('', undefined, { refusal: '获取失败！', take })
  const stopped = computed(() => grades.answer?.filter(({ status }) => status).length)
  for (const reply of [{ invStaus: false }, grade('金卡'), { invStaus: false }]) {
    const loaded = grades.load()
    answers.pop()!(reply)
    await loaded
    // `take` has not been called after the first refusal, so that one is "failed"; after the
    // answer, and after the refusal that follows it, the count is 1 and the status "none".
    expect(grades.status).toBe(take.mock.calls.length ? 'none' : 'failed')
  }
  expect(vi.mocked(toast).mock.calls).toEqual([['获取失败！']])
  // Reading the computed here stores its 0, so the 1 below can only come from a change that Vue
  // has noticed.
  expect(stopped.value).toBe(0)
  // Pages change what they were answered, and see it.
  grades.answer![0]!.status = 1
  expect(stopped.value).toBe(1)
})
