// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { isScanned } from './handScanner'

// After the name and the expected answer come keys, milliseconds and field. 65 ms a key passes for
// 13 keys in a figure (limit 100), but not for 5 (limit 50).
test.each<[string, boolean, ...Parameters<typeof isScanned>]>([
  ['a barcode in 40 ms', true, 13, 40],
  ['over Bluetooth', true, 13, 13 * 65],
  ['over Bluetooth, with the cursor in a figure', true, 13, 13 * 65, 'figure'],
  ['a short label, at once', true, 4, 40, 'figure'],
  ['a price, typed on keys', false, 5, 5 * 65, 'figure'],
  ['a count, typed as quickly as one can', false, 2, 60, 'figure'],
  ['a word', false, 8, 8 * 140, 'text'],
])('%s: %s', (_, isCode, ...keys) => {
  expect(isScanned(...keys)).toBe(isCode)
})
