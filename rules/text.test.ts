/*
 * Checks that seen drops invisible signs but leaves joined emojis whole.
 */
import { expect, test } from 'vitest'
import { seen } from './text'

test.each([
  ['\u202d138 0000 0002\u202c', '138 0000 0002'],
  ['FH\u200b-102', 'FH-102'],
  ['\ufeff一家人👨‍👩‍👧', '一家人👨‍👩‍👧'],
])('of %j one sees %j', (text, left) => {
  expect(seen(text)).toBe(left)
})
