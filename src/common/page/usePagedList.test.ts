/*
 * Drives the paged list against a `post` that leaves every question open until the test answers
 * it. Each call is kept in `asked` in the order it was made, so a test can answer late, out of
 * order or with a failure, and look at the list in between. Pages hold three rows, and the index
 * into `asked` counts reads of all kinds, the extra ones that the list makes by itself included.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import { usePagedList } from './usePagedList'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))

/** The questions asked so far; each is answered when the test says so. */
let asked: { page: number; key: string; answer: (reply: object) => Promise<void> }[]
const rows = (from: number, count: number) => Array.from({ length: count }, (_, i) => ({ id: from + i }))
/**
 * The same total on every page keeps the list from reading all anew; tests that want that pass
 * another one.
 */
const found = (list: object[], total = 99) => ({ invStaus: true, returnData: { list, total } })

beforeEach(() => {
  asked = []
  vi.mocked(post).mockImplementation((_, body) => {
    const { promise, resolve } = Promise.withResolvers<never>()
    // Resolves the reply, then gives way for two turns, so that the list has worked it in before
    // the test looks.
    const answer = async (reply: object) => {
      resolve(reply as never)
      await promise
      await Promise.resolve()
    }
    // The spread also keeps `pageSize`, which some tests compare.
    asked.push({ ...(body as { page: number; key: string }), answer })
    return promise
  })
})

const openList = () => {
  // One object that tests change in place: the list copies it at a refresh, not when it changes.
  const filter = { key: 'a' }
  const list = usePagedList<{ id: number }>({ url: '', query: () => filter, pageSize: 3, id: row => row.id })
  void list.refresh()
  return { filter, list }
}

test('pages follow each other up to the last one, and none is asked for twice', async () => {
  const { list } = openList()
  // Nothing is on the screen yet, so `pages()` is 0 and this asks for nothing.
  void list.more()
  await asked[0]!.answer(found(rows(1, 3), 5))
  expect(list.status).toBe('loadmore')
  void list.more()
  // The call before has already set the status to loading, so this one is ignored.
  void list.more()
  // Two rows do not fill a page of three, which ends the list.
  await asked[1]!.answer(found(rows(4, 2), 5))
  void list.more()
  expect(asked.map(({ page }) => page)).toEqual([1, 2])
  expect(list.listData.map(({ id }) => id)).toEqual([1, 2, 3, 4, 5])
  expect(list.status).toBe('nomore')
})

test('a record is listed once, also when another one is written while the list is being scrolled', async () => {
  const { list } = openList()
  await asked[0]!.answer(found(rows(1, 3), 5))
  void list.more()
  // The new one stands before the others: the third of them comes once more.
  await asked[1]!.answer(found(rows(3, 3), 6))
  // The total went from 5 to 6 and row 3 is known already, so both pages are read as one: 2 * 3 =
  // 6 rows.
  expect(asked[2]).toMatchObject({ page: 1, pageSize: 6 })
  await asked[2]!.answer(found(rows(0, 6), 6))
  expect(list.listData.map(({ id }) => id)).toEqual([0, 1, 2, 3, 4, 5])
})

test('what was ticked stays so while further rows load, also when all are read anew, and until the next search', async () => {
  const list = usePagedList<{ id: number; check?: boolean }>({
    url: '',
    query: () => ({}),
    pageSize: 3,
    id: row => row.id,
    prepare: (row, former) => ({ ...row, check: !!former?.check }),
  })
  const ticked = () => list.listData.filter(({ check }) => check).map(({ id }) => id)
  void list.refresh()
  await asked[0]!.answer(found(rows(1, 3), 5))
  void list.more()
  await asked[1]!.answer(found(rows(3, 3), 6))
  // Ticked while the second read is still out: `former` is this very row object, so the tick is
  // carried over.
  list.listData[1]!.check = true
  await asked[2]!.answer(found(rows(0, 6), 6))
  expect(ticked()).toEqual([2])
  // A refresh hands no former rows to `prepare`, so the ticks go.
  void list.refresh()
  await asked[3]!.answer(found(rows(0, 3), 6))
  expect(ticked()).toEqual([])
})

test('who owes most stands first: nobody is missed when somebody pays while the list is being scrolled', async () => {
  const { list } = openList()
  await asked[0]!.answer(found(rows(1, 3), 6))
  void list.more()
  // The first has paid and stands last now; the fourth has moved up among those that were read before.
  await asked[1]!.answer(found([{ id: 5 }, { id: 6 }, { id: 1 }], 6))
  await asked[2]!.answer(found([...rows(2, 5), { id: 1 }], 6))
  expect(list.listData.map(({ id }) => id)).toEqual([2, 3, 4, 5, 6, 1])
})

test('a reply that a newer search has overtaken is dropped', async () => {
  const { filter, list } = openList()
  filter.key = 'b'
  void list.refresh()
  await asked[1]!.answer(found(rows(7, 1)))
  // The older reply comes last, and its load is no longer the latest.
  await asked[0]!.answer(found(rows(1, 3)))
  expect(list.listData).toEqual([{ id: 7 }])
})

test('read anew after a change, a list is as long as before', async () => {
  const { list } = openList()
  await asked[0]!.answer(found(rows(1, 3), 8))
  void list.more()
  await asked[1]!.answer(found(rows(4, 3), 8))
  void list.refresh()
  expect(asked[2]).toMatchObject({ page: 1, pageSize: 6 })
  await asked[2]!.answer(found(rows(0, 6), 9))
  void list.more()
  // Six rows count as two pages of three, so the next is page 3 in the usual size.
  expect(asked[3]).toMatchObject({ page: 3, pageSize: 3 })
})

test('a list that is sorted anew begins with its first row, also when the first answer is lost', async () => {
  const { filter, list } = openList()
  await asked[0]!.answer(found(rows(1, 3)))
  void list.more()
  await asked[1]!.answer(found(rows(4, 3)))
  filter.key = 'by name'
  void list.refresh()
  // The failure clears the rows but leaves `answered` at the old question, so the next refresh
  // again asks for one page only.
  await asked[2]!.answer({ invStaus: false })
  // The page is at its end, as nothing is left on it.
  void list.more()
  void list.refresh()
  expect(asked.slice(2)).toMatchObject(Array(2).fill({ page: 1, pageSize: 3, key: 'by name' }))
})

test('a failed page is told and asked for again, with the conditions of its list', async () => {
  const { filter, list } = openList()
  await asked[0]!.answer(found(rows(1, 3)))
  void list.more()
  await asked[1]!.answer({ invStaus: false, invMessage: '不行' })
  expect(toast).toHaveBeenCalledWith('不行')
  expect(list.listData).toHaveLength(3)
  filter.key = 'typed, but not searched for yet'
  // A push takes the conditions copied at the last refresh, and the three rows left make it page 2
  // again.
  void list.more()
  expect(asked[2]).toMatchObject({ page: 2, key: 'a' })
})

test('rows of an older search go when the newer one fails or takes its time, and not before', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { filter, list } = openList()
  await asked[0]!.answer(found(rows(1, 3)))
  void list.refresh()
  // The question is unchanged, so its rows outlast the 150 ms of grace even without an answer.
  vi.advanceTimersByTime(1000)
  expect(list.listData).toHaveLength(3)

  filter.key = 'b'
  void list.refresh()
  expect(list.listData).toHaveLength(3)
  vi.advanceTimersByTime(200)
  expect(list.listData).toEqual([])

  await asked[2]!.answer(found(rows(7, 3)))
  filter.key = 'c'
  void list.refresh()
  // A failure clears rows of another question at once; the clock is not moved here.
  await asked[3]!.answer({ invStaus: false })
  expect(list.listData).toEqual([])
})
