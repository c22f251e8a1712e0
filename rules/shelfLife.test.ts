/*
 * Pins down daysRemain around the expiry date, with a time part, a date long past and no date.
 */
import { expect, test } from 'vitest'
import { daysRemain } from './shelfLife'

test.each([
  ['2026-03-04', 11],
  ['2026-02-22T00:00:00', 1],
  ['2026-02-21', 0],
  ['2026-02-20', -1],
  ['2020-01-01', -1],
  [null, -1],
])('on the 20th of February, a batch until %s has %i days left', (overdueDate, days) => {
  expect(daysRemain(overdueDate, '2026-02-20')).toBe(days)
})
