/*
 * Checks on the same lines what serialProblem says on leaving the cart and what trackingGap says
 * before saving.
 */
import { expect, test } from 'vitest'
import { testLine } from './testLine'
import { serialProblem, trackingGap } from './tracking'

const tracked = (count: number, serials: string[] | null) => testLine({ isSerial: 1, count, serials })

// Where serials are null, serialProblem says missing, while trackingGap takes them as 0 numbers
// against 1 piece. With a count of 0 neither numbers nor a batch are needed.
test.each([
  ['as many numbers as pieces', [tracked(2, ['1', '2']), testLine()], null, null],
  ['nobody was asked for numbers', [tracked(1, null)], 'missing', 'serial'],
  ['a wrong count is told first', [tracked(1, null), tracked(3, ['1'])], 'mismatch', 'serial'],
  ['nothing taken, no numbers', [tracked(0, [])], null, null],
  ['no batch yet', [testLine({ isExpiry: 1 })], null, 'batch'],
  ['nothing taken, no batch', [testLine({ isExpiry: 1, count: 0 })], null, null],
])('serial numbers and batches: %s', (_, lines, inCart, onSaving) => {
  expect([serialProblem(lines), trackingGap(lines)]).toEqual([inCart, onSaving])
})
