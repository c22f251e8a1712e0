/*
 * Checks isPhone with numbers it must accept, down to three characters such as 110, and texts it
 * must refuse.
 */
import { expect, test } from 'vitest'
import { isPhone } from './phone'

test.each([
  ['13800000002', true],
  ['+86 138-0000-0002', true],
  ['(0571)88886666', true],
  ['0571-88886666转802', true],
  ['13800000002、13900000003', true],
  ['110', true],
  ['12', false],
  ['转802', false],
  ['没有', false],
])('%s can be called: %s', (text, may) => {
  expect(isPhone(text)).toBe(may)
})
