// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { useRecordForm } from './recordForm'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({
  toast: vi.fn(),
  whileSaving: (work: () => Promise<unknown>) => work(),
}))

const sent: Record<string, unknown>[] = []
const lost = { invStaus: false, isUnanswered: true } as const
beforeEach(() => {
  sent.length = 0
  vi.mocked(post).mockImplementation(async (_, body) => {
    sent.push(body as Record<string, unknown>)
    return lost
  })
})

const unit = () =>
  useRecordForm({ unitName: '', isDecimal: 0 }, { id: 'unitId', save: 'Save', update: 'Update' })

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
