/*
 * Pins the clock to check that days left depend on the date alone, not on the hour.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { daysRemain } from './shelfLife'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each(['00:00:01', '23:59:59'])('days left are counted by the calendar, at %s too', clock => {
  vi.setSystemTime(`2026-02-20T${clock}`)
  // 4 March lies 12 days after 20 February and gives 11: tomorrow is 0, while today, the past and
  // null give -1.
  const dates = ['2026-03-04', '2026-02-22T00:00:00', '2026-02-21', '2026-02-20', '2020-01-01', null]
  expect(dates.map(daysRemain)).toEqual([11, 1, 0, -1, -1, -1])
})
