/*
 * Checks `Billno/Generator` against a clock that the test sets itself, and gives the real clock
 * back after each test.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { testCompany } from '../testing.ts'

afterEach(() => void vi.useRealTimers())

test('partners are numbered on, documents begin anew every day, and no number comes twice', () => {
  vi.useFakeTimers({ now: new Date('2026-05-01T12:00+08:00') })
  const { ask } = testCompany()
  const next = (busiType: number) => ask('Billno/Generator', { busiType, ctype: 1 })
  expect([next(101), next(101), next(201), next(201)]).toEqual([
    'KH0001',
    'KH0002',
    'XS202605010001',
    'XS202605010002',
  ])
  // The new day's first number, 202605020001, is greater than the last one plus 1, 202605010003,
  // so the count jumps to it.
  vi.setSystemTime(new Date('2026-05-02T12:00+08:00'))
  expect([next(101), next(201)]).toEqual(['KH0003', 'XS202605020001'])
  // A wrong clock that is put right again must not bring used numbers back.
  vi.setSystemTime(new Date('2026-05-01T12:00+08:00'))
  expect(next(201)).toBe('XS202605020002')
})
