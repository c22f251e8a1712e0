/*
 * Checks that useCounting and readBooks set each count against the books of its own moment. A
 * mocked post answers with the current value of bottles, so a sale between two counts is played by
 * lowering it. The helper counting builds a document, starts the watchers and returns ways to
 * count and to read the difference; the tests then await readBooks before they look at the result.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { post } from '@/common/request/request'
import { newDocument } from '@/documents/document'
import { testLine } from '@/documents/testLine'
import { stocktaking } from '.'
import { difference } from './difference'
import { readBooks, useCounting } from './useCounting'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/common/session/settings', () => ({ isOn: () => false, settingValue: () => null }))

/** What the books say at the moment. */
let bottles = 1327
/**
 * Reads bottles when it is called, so a change shows only in requests made afterwards.
 */
const answer = async () => ({
  invStaus: true,
  returnData: [{ skuId: 's', realCount: bottles, countedAt: '2026-05-01T09:30:00.000001' }],
})
beforeEach(() => {
  bottles = 1327
  vi.mocked(post).mockImplementation(answer as never)
})

async function counting(draft: object[] = []) {
  const doc = newDocument(stocktaking)
  doc.lines = draft.map(line => testLine(line))
  useCounting(doc)
  // The first count adds a line with a stale 1400 in the books: unless the answer replaced it,
  // 1327 would give -73 instead of 0.
  const count = async (pieces: number) => {
    if (doc.lines[0]) doc.lines[0].count = pieces
    else doc.lines.push(testLine({ count: pieces, avalidCount: 1400 }))
    // The watchers run before this resolves. They clear sends on the changed line, without which
    // readBooks would take it as read already.
    await nextTick()
  }
  const found = () => difference(doc.lines[0]!)
  return { doc, count, found }
}

test('each count is set against the books of its moment, in a draft as well', async () => {
  const { doc, count, found } = await counting()
  await count(1327)
  expect([await readBooks(doc), found()]).toEqual([true, 0])
  bottles -= 7
  await count(1320)
  expect([await readBooks(doc), found()]).toEqual([true, 0])

  const draft = await counting([
    { count: 1325, avalidCount: 1327, sends: { countedAt: '2026-05-01T09:00:00.000001' } },
  ])
  // The saved line still has its sends, so nothing is asked and 1325 stays against 1327.
  expect([await readBooks(draft.doc), draft.found()]).toEqual([true, -2])
  await draft.count(1319)
  expect([await readBooks(draft.doc), draft.found()]).toEqual([true, -1])
})

test('an answer that another count has overtaken is asked for again, and one that never came before the save', async () => {
  const { doc, count, found } = await counting()
  // The first answer says 1327, but the count has become 1320 meanwhile. readUnread skips the line
  // and asks again, now getting 1320.
  vi.mocked(post).mockImplementationOnce(async () => {
    const late = await answer()
    bottles -= 7
    doc.lines[0]!.count = 1320
    return late as never
  })
  await count(1327)
  expect([await readBooks(doc), found()]).toEqual([true, 0])

  vi.mocked(post).mockResolvedValue({ invStaus: false } as never)
  await count(1300)
  expect(await readBooks(doc)).toBe(false)
  vi.mocked(post).mockImplementation(answer as never)
  // The failed answer left the line unread, so this call asks again: 1300 against 1320.
  expect([await readBooks(doc), found()]).toEqual([true, -20])
})

test('who says that he counted last evening is told the books of then, but for a draft that was begun then', async () => {
  const { doc, count } = await counting()
  await count(1327)
  await readBooks(doc)
  const asked = () => vi.mocked(post).mock.lastCall?.[1] as { invtakDate: string | null }
  expect(asked().invtakDate).toBe(null)
  doc.pickedDate = '2026-05-01 20:00:00'
  await nextTick()
  await readBooks(doc)
  expect(asked().invtakDate).toBe('2026-05-01 20:00:00')

  // A picked day equal to the draft's own date does not count as picked, so null is sent.
  doc.sends.draftDate = doc.pickedDate
  await count(1326)
  await readBooks(doc)
  expect(asked().invtakDate).toBe(null)
})
