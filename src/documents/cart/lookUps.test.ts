// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import type { OpenDocument } from '../document'
import type { Line } from '../line'
import { applyLastPrices, refundsAreKnown, useRefunds } from './lastPrices'
import { findLocations } from './locations'
import { testLine } from '../testLine'

// Has no answer of its own, so a test must queue a reply before it sets off a request; a request
// too many gets undefined and fails where its invStaus is read.
vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => storage.clear())

const docWith = (...lines: Line[]) =>
  ({ kind: { cart: {} }, lines, warehouseId: 'w', partner: null }) as unknown as OpenDocument
const answer = (returnData: object[]) => ({ invStaus: true, returnData })
/**
 * Carries the goods and unit that testLine gives a line by default: replies are matched by both,
 * so a line sold by the box finds no row here.
 */
const last = (lastSalePrice: number) => ({ skuId: 's', unitId: 'u', lastSalePrice, updateTime: '2026-05-01' })

test('new lines take over the last price; gifts, other units and what was typed meanwhile keep theirs', async () => {
  const doc = docWith(
    testLine({ price: 10 }),
    testLine({ price: 10 }),
    testLine({ price: 10, unitId: 'box' }),
    testLine({ giftFlag: 1, price: 0 }),
  )
  // The price is typed while the request is still on its way, so the reply of 8 meets a line that
  // says 11 and must leave it alone.
  vi.mocked(post).mockImplementationOnce(async () => {
    doc.lines[1]!.price = 11
    return answer([last(8)]) as never
  })
  await applyLastPrices(doc)
  expect(doc.lines.map(({ price }) => price)).toEqual([8, 11, 10, 0])
  expect(doc.lines.map(({ priceFrom }) => priceFrom)).toEqual(['lastPrice', null, null, null])

  // A second look-up is for the new line: the others keep 8, 11, 10 and 0, although the reply says
  // 7 for the same goods.
  doc.lines.push(testLine({ price: 10 }))
  vi.mocked(post).mockResolvedValueOnce(answer([last(7)]) as never)
  await applyLastPrices(doc)
  expect(doc.lines.map(({ price }) => price)).toEqual([8, 11, 10, 0, 7])
})

test('who may not change prices gives back what each customer paid, and list prices where he never bought', async () => {
  storage.set('pricePerm', '000000001')
  const doc = reactive({
    ...docWith(),
    kind: { refunds: true, startPrice: () => 'pfPrice', cart: {} },
    partner: { customId: 'a' },
  }) as unknown as OpenDocument
  // Called once, before there are lines: from here on, new lines and another partner set off the
  // look-ups by themselves, which is why the document is reactive and the prices are waited for.
  useRefunds(doc)
  const prices = () => doc.lines.map(({ price }) => price)
  // Queued before the lines are pushed, since pushing them is what asks. The reply knows one of
  // the two goods; the other keeps its list price of 5.
  vi.mocked(post).mockResolvedValueOnce(answer([{ ...last(8), taxRate: 13 }]) as never)
  doc.lines.push(testLine({ price: 10, pfPrice: 10 }), testLine({ skuId: 'other', price: 5, pfPrice: 5 }))
  await vi.waitFor(() => expect(prices()).toEqual([8, 5]))
  // The company no longer taxes its sales, but that one was.
  expect([doc.taxOn, ...doc.lines.map(({ taxRate }) => taxRate)]).toEqual([true, 13, 0])

  // The first answer comes after yet another customer was chosen.
  vi.mocked(post).mockImplementationOnce(async () => {
    // Customer c is chosen while the question about b is open. The question no longer matches the
    // one that was asked, so the reply of 1 is dropped and the next one, which is empty, counts:
    // both lines go back to 10 and 5.
    doc.partner = { customId: 'c' } as never
    return answer([last(1)]) as never
  })
  vi.mocked(post).mockResolvedValueOnce(answer([]) as never)
  doc.partner = { customId: 'b' } as never
  await vi.waitFor(() => expect(prices()).toEqual([10, 5]))

  // Without a reply nothing is given back; once there is one, he gets what he paid.
  vi.mocked(post).mockResolvedValueOnce({ invStaus: false } as never)
  doc.partner = { customId: 'd' } as never
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith('获取上次售价失败！'))
  vi.mocked(post).mockResolvedValueOnce({ invStaus: false } as never)
  expect(await refundsAreKnown(doc)).toBe(false)
  vi.mocked(post).mockResolvedValueOnce(answer([last(7)]) as never)
  expect(await refundsAreKnown(doc)).toBe(true)
  expect(prices()).toEqual([7, 5])
  // No reply is queued for this call, so it can only be true if what is known already is not asked
  // for again.
  expect(await refundsAreKnown(doc)).toBe(true)
})

test('a line begins in the first place of its goods, and stays where the user put it', async () => {
  storage.set('setParasList', [{ paramCode: 'setExamine', paramValue: '0,0,1', paramStatus: 0 }])
  const places = ['A', 'B'].map(code => ({ skuId: 's', locationId: code, locationCode: code }))
  const chosen = testLine({ locationId: 'B', locationCode: 'B' })
  const doc = docWith(testLine({ price: 10 }), testLine({ skuId: 'other' }), chosen)
  // Holds for both look-ups. Goods without a place get an empty list, which counts as looked up,
  // so they are not asked about a second time.
  vi.mocked(post).mockResolvedValue(answer(places) as never)
  await findLocations(doc)
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['A', null, 'B'])

  // The user moves the line. The second look-up takes just the lines without a list of places, so
  // this one stays in B and the new one begins in A.
  doc.lines[0]!.locationCode = 'B'
  doc.lines.push(testLine({ price: 10 }))
  await findLocations(doc)
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['B', null, 'B', 'A'])
})
