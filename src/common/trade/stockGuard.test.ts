// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { modal } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { addDays } from '@/common/values/dates'
import { getLoseInvertor } from './stockGuard'

// The question is answered with false, so offerWayOn ends after asking and no test navigates to
// another page.
vi.mock('@/shell/feedback', () => ({ modal: vi.fn(async () => false), toast: vi.fn() }))
vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
/**
 * The total decides what hasStock says: 1 leads to the question about negative stock, 0 to the one
 * about goods coming in.
 */
const stock = (total: number) =>
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: { total } } as never)
beforeEach(() => {
  storage.clear()
  vi.clearAllMocks()
  stock(1)
})

// Compared as texts, '10' would be less than '9'; toNumber prevents that. A stock of exactly 0
// blocks even a line that takes 0.
test.each([
  ['enough of everything', [{ saleCount: '10', avalidCount: '95' }], false],
  ['exactly what is there', [{ saleCount: '2.5', avalidCount: 2.5 }], false],
  ['more than there is, as texts', [{ saleCount: '10', avalidCount: '9' }], true],
  ['nothing there, nothing taken', [{ saleCount: 0, avalidCount: 0 }], true],
  [
    'two short lines',
    [
      { saleCount: 3, avalidCount: 1 },
      { saleCount: 2, avalidCount: -4 },
    ],
    true,
  ],
  ['no lines', [], false],
])('%s', async (_, lines, blocked) => {
  expect(getLoseInvertor(lines, 'saleCount')).toBe(blocked)
  // The guard returns before its question is asked, since offerWayOn first awaits the stock query.
  // Without this pause the modal would not have been called yet, and the cases that expect no call
  // would prove nothing.
  await new Promise(setImmediate)
  // Two short lines still make one question, because findShort stops at the first.
  expect(modal).toHaveBeenCalledTimes(blocked ? 1 : 0)
})

test('a company that allows negative stock is never stopped', () => {
  storage.set('setParasList', [{ paramCode: 'LoseInvertory', paramStatus: 0, paramValue: '' }])
  expect(getLoseInvertor([{ saleCount: 3, avalidCount: 1 }], 'saleCount')).toBe(false)
})

test('where nothing ever came in, the way leads to goods coming in, not to negative stock', async () => {
  stock(0)
  getLoseInvertor([{ saleCount: 1, avalidCount: 0 }], 'saleCount')
  await vi.waitFor(() =>
    expect(modal).toHaveBeenCalledWith(expect.objectContaining({ confirmText: '去入库' })),
  )
})

// The hint needs both a count within the last seven days and the right to set the date; the second
// case fails the first condition, the third fails the other, through the 1 in its flags.
test.each([
  ['counted today: the bill may be of the day before', 0, '000000000', true],
  ['counted a month ago', 30, '000000000', false],
  ['counted today, but this user dates nothing back', 0, '000000100', false],
])('%s', async (_, daysAgo, pricePerm, tells) => {
  storage.set('pricePerm', pricePerm)
  const countedAt = addDays(null, -daysAgo) + 'T09:30:00.000001'
  getLoseInvertor([{ saleCount: 1, avalidCount: 0, countedAt }], 'saleCount')
  await vi.waitFor(() => expect(modal).toHaveBeenCalled())
  expect(vi.mocked(modal).mock.lastCall![0].content?.includes('补录盘点前的单请先改业务日期')).toBe(tells)
})
