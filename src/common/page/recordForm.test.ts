// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { storage } from '@/shell/storage'
import { useRecordForm } from './recordForm'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({
  toast: vi.fn(),
  // Runs the work at once and passes its promise on, so `save` still waits for `send`.
  whileSaving: (work: () => Promise<unknown>) => work(),
}))

const sent: Record<string, unknown>[] = []
const lost = { invStaus: false, isUnanswered: true } as const
// Unless a test says otherwise, each call is recorded and then lost, the case in which a form has
// to remember what it tried.
beforeEach(() => {
  sent.length = 0
  vi.mocked(post).mockImplementation(async (_, body) => {
    sent.push(body as Record<string, unknown>)
    return lost
  })
})

const unit = () =>
  useRecordForm({ unitName: '', isDecimal: 0 }, { id: 'unitId', save: 'Save', update: 'Update' })

// The id is made in `open`, not in `save`: two saves after one `open` share a `formId`, and
// opening again makes a new one. The record given to the second `open` has no `unitId`, so it
// still counts as new.
test('a new record is the same one however often it is sent, and the next one is another', async () => {
  const form = unit()
  form.open()
  form.fields.unitName = '桶'
  await form.save()
  form.fields.unitName = '大桶'
  await form.save()
  form.open({ unitName: '桶' })
  await form.save()
  const [first, again, next] = sent
  expect(again).toEqual({ ...first, unitName: '大桶' })
  expect(first!.formId).toBeTruthy()
  expect(next!.formId).not.toBe(first!.formId)
})

// The service may have stored the 1. Compared with the 0 it was opened with, the second save would
// find no change and send no `isDecimal`; so after a lost answer `before` is replaced by way of
// `unsure`.
test('what is put back to what it was, after a save without an answer, is sent', async () => {
  const form = unit()
  form.open({ unitId: 'u', unitName: '桶', isDecimal: 0 })
  form.fields.isDecimal = 1
  await form.save()
  form.fields.isDecimal = 0
  await form.save()
  expect(sent.map(({ before: _, ...said }) => said)).toEqual([
    { unitId: 'u', isDecimal: 1 },
    { unitId: 'u', isDecimal: 0 },
  ])
})

test.each([
  ['no answer', lost, true],
  ['a refusal', { invStaus: false, invMessage: '名称已存在' } as const, false],
])(
  'only after a lost answer a record may be there, and its list loads anew: %s',
  async (_, reply, mayBeThere) => {
    // Holds for one call only and goes before the lost answer set up for each test.
    vi.mocked(post).mockResolvedValueOnce(reply)
    // The first row leaves a mark of 1 in the storage, which the second would otherwise read as
    // its own.
    storage.remove('isDorefreshUser')
    const form = useRecordForm({ userName: '' }, { id: 'userId', save: 'Save', flag: 'isDorefreshUser' })
    form.open()
    await form.save()
    expect([form.mayBeThere, !!storage.get('isDorefreshUser')]).toEqual([mayBeThere, mayBeThere])
  },
)
