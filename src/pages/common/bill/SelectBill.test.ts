// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { selectBills } from '@/components/pickers/pages'
import { storage } from '@/shell/storage'
import { all, openPage, press } from '@/testing'
import './SelectBill.vue'

/**
 * All but 20.1 of each sale is open: a sale of 100 leaves 79.9.
 */
const sale = (saleId: string, handleAmt: number, state: object = {}) => ({
  saleId,
  saleCode: saleId,
  customName: '佳和苑',
  saleDate: `2026-05-${saleId}T10:00:00`,
  handleAmt,
  openAmt: handleAmt - 20.1,
  outStatus: 1,
  isWriteBack: 0,
  ...state,
})
/**
 * Of these four, 13 is void and 12 has `outStatus` 0; the test expects neither to be taken.
 */
const sales = [
  sale('14', 100),
  sale('13', 60, { isWriteBack: 1 }),
  sale('12', 60, { outStatus: 0 }),
  sale('11', 50.3),
]

test('a receipt gets the sales that can be written off, and keeps the amounts that were changed on it', async () => {
  // Sale 11 is on the receipt already, with 10 written off instead of the whole 30.2 that is open.
  const before = {
    saleId: '11',
    saleCode: '11',
    customName: '佳和苑',
    saleDate: '2026-05-11',
    receive: 30.2,
    hxAmount: 10,
  }
  const asked: object[] = []
  // A seller in one of several stores settles what the customer owes in all of them.
  for (const [key, value] of Object.entries({
    productType: 4,
    isAdmin: 0,
    branchId: 'b',
    currentUserId: 'me',
  }))
    storage.set(key, value)
  const service = {
    'Sale/PageQuery': (body: object) => (asked.push(body), { list: sales, total: sales.length }),
  }
  await openPage('/pages/opener', {}, { service })
  const chosen = selectBills.open({ data: { customId: 'c', bills: [before] } })
  await expect.poll(() => all('.row')).toHaveLength(4)
  expect(asked).toMatchObject([{ customId: 'c' }])
  // The session names a store and a user, yet neither may narrow the request.
  for (const narrowed of ['queryBranchId', 'busiUserId']) expect(asked[0]).not.toHaveProperty(narrowed)
  // All three are pressed, but just 14 may count.
  for (const code of ['13', '12', '14']) await press(`核销${code}`)
  // 79.9 and 30.2 make 110.10: the sum is that of `receive`. With the 10 of `hxAmount` it would be
  // 89.90.
  expect(all('.foot-bar__sum')[0]!.innerText).toMatch(/110\.10[^]*核销计2条/)
  await press('选好了')
  // The new sale is written off in full, and the earlier one keeps its 10.
  expect(await chosen).toMatchObject([{ saleId: '14', receive: 79.9, hxAmount: 79.9 }, before])
})
