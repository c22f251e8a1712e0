// @vitest-environment happy-dom
import { nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import type { AnyPartner } from '@/common/trade/partners'
import { storage } from '@/shell/storage'
import { toast } from '@/shell/feedback'
import { setPrice } from './cart/edits'
import { newDocument, type OpenDocument } from './document'
import { issued, returned } from './kinds/exchange'
import { sale } from './kinds/sale'
import { copySale } from './kinds/sale/copy'
import { linesBegun, useNewLines } from './newLines'
import { isPaidFor, usePaidFor } from './paidFor'
import { testLine } from './testLine'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => {
  storage.clear()
  // She paid 8 last time; nobody else has bought any.
  vi.mocked(post).mockImplementation(async (_, body) => {
    const last = { skuId: 's', unitId: 'u', lastSalePrice: 8, updateTime: '2026-05-01' }
    const returnData = (body as { customId: string }).customId === 'she' ? [last] : []
    return { invStaus: true, returnData } as never
  })
})

type Step = (doc: OpenDocument) => unknown
/**
 * null is what the field holds when the amount due was taken over. isSaid treats it like a typed
 * amount, as long as it is not what the kind begins with.
 */
const pays =
  (paid: string | null): Step =>
  doc =>
    (doc.paid = paid)
const chooses =
  (customId: string): Step =>
  doc =>
    (doc.partner = { customId } as AnyPartner)
const adds: Step = doc => doc.lines.push(testLine({ doc, productName: '牛奶', pfPrice: 10 }))
const types: Step = doc => setPrice(doc.lines[0]!, 7)

/** Whether he is told of other prices when he saves after all this. */
async function isTold(doc: OpenDocument, ...steps: Step[]) {
  useNewLines(doc)
  usePaidFor(doc, doc)
  for (const step of steps) {
    step(doc)
    // The watcher in usePaidFor has to see each step by itself. If payment and customer changed in
    // one flush, it would only notice the new payment and clear paidFor.
    await nextTick()
    // Prices are settled before the next step, so the costs kept at a change of customer are those
    // the former one really had.
    await linesBegun(doc)
  }
  // isPaidFor is also false when prices cannot be found, so paidFor is asked first: without kept
  // costs there is nothing to tell. The check clears it.
  return !!doc.paidFor && !(await isPaidFor(doc))
}

// Each case starts with one line at 10. Paying and then choosing her keeps the 10, her price is 8,
// and he is told. Going on to 'he' brings 10 back, which equals what was kept, so nothing is said.
test.each<[string, told: boolean, ...Step[]]>([
  ['typed', true, pays('10'), chooses('she')],
  ['filled in', true, pays(null), chooses('she')],
  ['filled in before more goods were added', true, pays(null), adds, chooses('she')],
  ['typed once more', false, pays('10'), chooses('she'), pays('8')],
  ['typed after she was chosen', false, chooses('she'), pays('10')],
  ['typed for somebody who pays as much', false, pays('10'), chooses('he')],
  ['typed, and a wrong customer is corrected', false, pays('10'), chooses('she'), chooses('he')],
  ['not said', false, chooses('she')],
])('who has other prices after 实收 was %s: told %s', async (_, told, ...steps) => {
  const doc = newDocument(sale)
  expect(await isTold(doc, chooses('somebody'), adds, ...steps)).toBe(told)
  if (told) expect(vi.mocked(toast).mock.lastCall?.[0]).toMatch('牛奶：单价已更新，请核对后再保存')
  expect(doc.paidFor).toBe(null)
})

// For the customer a bill was agreed with, repricedSince returns no lines, since only the writer
// has changed the price. With another customer that exception ends.
test.each<[string, told: boolean, ...Step[]]>([
  ['its price', false, types],
  ['its price, and then its customer', true, types, chooses('she')],
])('who copies a paid bill and changes %s: told %s', async (_, told, ...steps) => {
  const line = { productId: 'p', skuId: 's', productUnitId: 'u', saleCount: 1, salePrice: 10 }
  const bill = { saleId: 'old', customId: 'he', handleAmt: 10, receiveAmt: 10, sysSaleDetailList: [line] }
  expect(await isTold(copySale(bill as never), chooses('he'), ...steps)).toBe(told)
})

test('of an exchange he is told once, of what comes back and what goes out', async () => {
  const given = newDocument(issued)
  const back = Object.assign(newDocument(returned), { swappedFor: given })
  const sides = [back, given]
  for (const side of sides) {
    useNewLines(side)
    // Both sides name the issued document as payer, so a payment entered there counts for the
    // returned goods as well.
    usePaidFor(side, given)
    adds(side)
  }
  const choose = (customId: string) => sides.forEach(chooses(customId))
  // Even '0' is a payment somebody has stated: isSaid leaves out only the empty text and what the
  // kind begins with.
  for (const step of [() => choose('somebody'), () => pays('0')(given), () => choose('she')]) {
    step()
    await nextTick()
    await linesBegun(back)
  }
  expect(await isPaidFor(back)).toBe(false)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toMatch(/^牛奶：单价已更新/)
  // One check on the returned side has read and cleared the costs of both, so saving from either
  // side does not tell him again.
  expect(sides.map(({ paidFor }) => paidFor)).toEqual([null, null])
})

test('what the company fills in by itself, nobody has taken yet', async () => {
  storage.set('setParasList', [{ paramCode: 'SalePaid', paramValue: '', paramStatus: 0 }])
  const doc = newDocument(sale)
  usePaidFor(doc, doc)
  for (const step of [chooses('somebody'), adds, chooses('she')]) {
    step(doc)
    await nextTick()
  }
  // What was paid still equals paidAtFirst, so isSaid is false and the change to her keeps no
  // costs.
  expect(doc.paidFor).toBe(null)
})
