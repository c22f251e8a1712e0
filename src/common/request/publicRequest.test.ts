/*
 * Feeds getCustomPeriodInitAmt one mocked answer per row and checks both its verdict on the debt
 * and the span of months it asked for.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { getCustomPeriodInitAmt } from './publicRequest'
import { post } from './request'

vi.mock('./request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
afterEach(() => void vi.useRealTimers())

const month = (sold: string, paid: number, returned: number, settled: number) => ({
  receviveArrearsAmt: sold,
  saleHxAmount: paid,
  payArrearsAmt: returned,
  saleReturnHxAmount: settled,
})

// In the fourth row 100 less 60 leaves 40 open, but the returns count only 40 less 10, so 40 > 30
// locks.
test.each([
  ['nothing sold', null, false],
  ['all paid', [month('100.30', 100.3, 0, 0)], false],
  ['the rest came back as returns', [month('100', 60, -40, 0)], false],
  ['returns that were paid out settle nothing', [month('100', 60, -40, 10)], true],
  ['one open month among others', [month('5', 5, 0, 0), month('0.3', 0.2, 0, 0)], true],
])('debt lock: %s', async (_, arrearsMonthList, locked) => {
  // From this February, five and two months back are 2026-09 and 2026-12; January is left out.
  vi.useFakeTimers({ now: new Date('2027-02-28T12:00:00') })
  vi.mocked(post).mockResolvedValueOnce({ invStaus: true, returnData: { arrearsMonthList } })
  expect(await getCustomPeriodInitAmt('c')).toBe(locked)
  const asked = { correspondingUnitId: 'c', startMonth: '2026-09', endMonth: '2026-12' }
  expect(post).toHaveBeenLastCalledWith(expect.any(String), asked)
})
