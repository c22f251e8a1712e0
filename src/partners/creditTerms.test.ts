/*
 * Checks credit terms on their way from a saved customer through `termsOf` into the form and
 * through `termsToSend` back out, and the faults that `termsFault` finds in a limit.
 */
import { expect, test } from 'vitest'
import { termsFault, termsOf, termsToSend } from './creditTerms'

test('a customer has a limit, a day of the month or no terms, and never two of them', () => {
  // A limit beats a date that was saved with it. Of a date only the day lasts: 2024-05-15 goes out
  // as 2023-01-15.
  for (const [saved, sent] of [
    [
      { maxArrears: 800, repaymentDate: '2023-01-07' },
      { accPeriodType: 0, maxArrears: 800, repaymentDate: null },
    ],
    [
      { maxArrears: null, repaymentDate: '2024-05-15' },
      { accPeriodType: 1, maxArrears: null, repaymentDate: '2023-01-15' },
    ],
    [
      { maxArrears: null, repaymentDate: null },
      { accPeriodType: null, maxArrears: null, repaymentDate: null },
    ],
  ] as const)
    expect(termsToSend(termsOf(saved))).toEqual(sent)

  expect(termsFault({ type: '0', maxArrears: '', day: 1 })).toEqual(['maxArrears', '请输入账期额度！'])
  expect(termsFault({ type: '0', maxArrears: '-5', day: 1 })).toEqual(['maxArrears', '账期额度不能为负数'])
  // A limit of zero is valid, unlike an empty one.
  expect(termsFault({ type: '0', maxArrears: '0', day: 1 })).toBeUndefined()
})
