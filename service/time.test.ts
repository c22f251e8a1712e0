/*
 * Holds UTC instants against wall-clock strings eight hours ahead, where midnight and the new year
 * come earlier.
 */
import { expect, test } from 'vitest'
import { now, today } from './time.ts'

test('times are the shop’s, wherever the service runs', () => {
  expect(now(new Date('2026-04-30T16:00:05Z'))).toBe('2026-05-01T00:00:05')
  expect([today(new Date('2026-12-31T15:59:59Z')), today(new Date('2026-12-31T16:00:00Z'))]).toEqual([
    '2026-12-31',
    '2027-01-01',
  ])
})
