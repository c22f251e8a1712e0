/*
 * Checks how a count's finds and losses are shared out anew among batches once its books turn out
 * to have said more or less. Each case is written as plain records, which become maps, and a
 * lookup in `held` stands in for the stock query, so no database is needed.
 */
import { expect, test } from 'vitest'
import { foundAnew } from './countedBatches.ts'

type Counts = Record<string, number>

/** By number; what lies in no batch is `none`. */
const batches = (counts: Counts) =>
  new Map(Object.entries(counts).map(([number, count]) => [number === 'none' ? null : number, count]))

test.each<[string, { found: Counts; changed: Counts; named?: string; held?: Counts; anew: Counts }]>([
  [
    'what came in before the count, and was typed late, was lost from its batch',
    { found: {}, changed: { B1: 20 }, anew: { B1: -20 } },
  ],
  [
    'unless the count had found it without a batch',
    { found: { none: 12 }, changed: { B1: 10 }, anew: { none: 2, B1: 0 } },
  ],
  [
    'of its own batch that is made up for first',
    { found: { none: 5, B1: 5 }, changed: { B1: 7 }, held: { B1: 12 }, anew: { none: 3, B1: 0 } },
  ],
  [
    'the batch that a count names is found',
    { found: {}, changed: { B1: -3 }, named: 'B2', anew: { B2: 3, B1: 0 } },
  ],
  [
    'and lost, as far as any is there',
    { found: {}, changed: { B1: 10 }, named: 'B2', held: { B2: 4 }, anew: { B2: -4, B1: -6 } },
  ],
  [
    'what was found of a batch and sold since cannot be lost again',
    { found: { B2: 5 }, changed: { B1: 8 }, named: 'B2', held: { B2: 1 }, anew: { B2: 4, B1: -7 } },
  ],
])('%s', (_, { found, changed, named = null, held = {}, anew }) => {
  // A batch left out of `held` holds 0. In the last case 8 must go: B2 gives 1 of its 5, and B1
  // takes 7.
  expect(foundAnew(batches(found), batches(changed), named, number => held[number] ?? 0)).toEqual(
    batches(anew),
  )
})
