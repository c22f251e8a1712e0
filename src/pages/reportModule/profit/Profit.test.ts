// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { all, openPage } from '@/testing'
import './Profit.vue'

// Each case gives its name, `branchAdmin`, and how many rows can be tapped.
test.each([
  ['a manager opens the bills behind it', 1, 1],
  ['a colleague, who may not see those of others, does not', 0, 0],
])('the profit is that of the whole store: %s', async (_, branchAdmin, ways) => {
  const session = {
    productType: 4,
    isAdmin: 0,
    branchAdmin,
    branchId: 'b',
    currentUserId: 'me',
    pricePerm: '000000000',
  }
  // The session has to stand in the storage before the page opens and asks.
  for (const [key, value] of Object.entries(session)) storage.set(key, value)
  const asked: object[] = []
  const earned = { financeType: 1, financeName: '销售毛利', financeAmt: 5 }
  const service = { 'ReportForProfit/List': (body: object) => (asked.push(body), [earned]) }
  await openPage('/pages/reportModule/profit/Profit', {}, { service })
  await expect.poll(() => all('.van-cell')).toHaveLength(1)
  expect(asked.at(-1)).toMatchObject({ queryBranchId: 'b' })
  // Holds for the colleague too: his own user id must not narrow the profit to his bills.
  expect(asked.at(-1)).not.toHaveProperty('busiUserId')
  // There is one row in both cases; only whether it can be tapped differs.
  expect(all('.van-cell--clickable')).toHaveLength(ways)
})
