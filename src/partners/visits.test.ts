/*
 * Checks `duration` within one day and one second short of two days.
 */
import { expect, test } from 'vitest'
import { duration } from './visits'

test('a visit lasts whole days, hours, minutes and seconds', () => {
  expect(duration('2026-05-20T09:30:00', '2026-05-20T10:35:09')).toBe('0天1小时5分9秒')
  expect(duration('2026-05-20T09:30:00', '2026-05-22T09:29:59')).toBe('1天23小时59分59秒')
})
