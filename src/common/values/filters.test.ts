/*
 * Checks how amounts, dates and card numbers read on a page, including empty, unreadable and very
 * large input. Rounding is tested through the formatters and through `round` itself, as they share
 * one rule.
 */
import { expect, test } from 'vitest'
import { addMonths } from './dates'
import { day, formatBankcard, money, number, sun, time, year, yuan } from './filters'
import { round, sum } from './numbers'

// Halves go toward plus infinity: -1.005 becomes -100.5 hundredths, plus 0.5 is -100, hence -1.00.
test.each([
  [0, '0.00'],
  ['', '0.00'],
  [undefined, '0.00'],
  ['abc', '0.00'],
  [999.999, '1,000.00'],
  [1.005, '1.01'],
  ['12.345', '12.35'],
  [-1.005, '-1.00'],
  [-1234567.5, '-1,234,567.50'],
  [-0.001, '0.00'],
  [1e21, '1,000,000,000,000,000,000,000.00'],
])('money of %s is %s', (value, text) => expect(money(value)).toBe(text))

test('the minus of an amount stands before its ￥', () =>
  expect([1234.5, -1234.5, -0.001].map(yuan)).toEqual(['￥1,234.50', '−￥1,234.50', '￥0.00']))

test('whole numbers round half up, sums are exact', () => {
  expect([2.5, -2.5, -2.4, null].map(number)).toEqual(['3', '-2', '-2', '0'])
  // Added as 1000 and 2000 parts of 1/10000, so no binary remainder shows; null and an empty text
  // add 0.
  expect(sum([0.1, '0.2', null, ''])).toBe(0.3)
  expect(round('1.15', 1)).toBe(1.2)
})

test('dates of the service are shown in each form, and months end where they end', () => {
  const moment = '2026-05-01T09:03:07.123'
  expect([time, year, day, sun].map(show => show(moment))).toEqual([
    '2026-05-01 09:03:07',
    '2026-05-01',
    '2026年05月01日',
    '01日',
  ])
  expect([time(null), year(''), day('soon')]).toEqual(['', '', ''])
  // February 2026 has no 31st, so the day is cut to the 28th instead of running into March.
  expect([addMonths('2026-03-31', -1), addMonths('2026-03-31', -1, 'last')]).toEqual([
    '2026-02-28',
    '2026-02-28',
  ])
})

// Each run of digits is grouped from its own end, so text already spaced in fours stays unchanged.
test.each([
  ['6222020012345678', '6222 0200 1234 5678'],
  ['6222020012345678901', '622 2020 0123 4567 8901'],
  [13900000000, '139 0000 0000'],
  ['6222 0200 1234 5678 901', '6222 0200 1234 5678 901'],
  ['021-55550126、13900000000', '021-5555 0126、139 0000 0000'],
  [null, ''],
])('card number %s', (card, text) => expect(formatBankcard(card)).toBe(text))
