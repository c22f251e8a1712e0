// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import type { AnyPartner } from '@/common/trade/partners'
import { toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { setPrice } from './cart/edits'
import { isTaxed, newDocument } from './document'
import type { DocumentKind } from './kind'
import { sale } from './kinds/sale'
import { copySale } from './kinds/sale/copy'
import { issued, returned } from './kinds/exchange'
import { purchaseReturn } from './kinds/purchaseReturn'
import { saleReturn } from './kinds/saleReturn'
import type { Line } from './line'
import { linesBegun, useNewLines } from './newLines'
import { pricesAreRead } from './repriced'
import { testLine } from './testLine'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
// mockReset also drops the implementation of the test before, so a test that reaches the service
// has to say first what it answers.
beforeEach(() => {
  storage.clear()
  vi.mocked(post).mockReset()
})

const customer = (customId: string) => ({ customId }) as AnyPartner
/**
 * The ids are those a plain testLine carries, so this row fits such a line, while one given as
 * 'box' or 'other' finds no row.
 */
const last = (lastSalePrice: number) => ({ skuId: 's', unitId: 'u', lastSalePrice, updateTime: '2026-05-01' })

/** What each customer paid last; without it the service does not answer. */
function paid(prices: Record<string, object[]>) {
  vi.mocked(post).mockImplementation(async (_, body) => {
    // A customer without a key yields undefined and so a failed reply; an empty array is truthy
    // and counts as a good answer that holds no rows. The tests rely on that difference between
    // "not known" and "never bought".
    const returnData = prices[(body as { customId: string }).customId]
    return { invStaus: !!returnData, returnData } as never
  })
}

/** A document for this customer, with lines as they come out of the list of goods. */
function begun(kind: DocumentKind, customId: string, ...lines: Partial<Line>[]) {
  const doc = Object.assign(newDocument(kind), { partner: customer(customId) })
  // Watching starts while the document is still empty, so this first run only notes whose prices
  // are meant. The lines pushed below have to be noticed by the watcher, as picked goods are.
  useNewLines(doc)
  const pick = (...lines: Partial<Line>[]) =>
    doc.lines.push(...lines.map(given => testLine({ doc, pfPrice: 10, ...given })))
  pick(...lines)
  return { doc, pick, prices: () => doc.lines.map(({ price }) => price) }
}

test('new lines take over the last price; gifts, other units and what was typed meanwhile keep theirs', async () => {
  const { doc, prices } = begun(sale, 'a', {}, {}, { unitId: 'box' }, { giftFlag: 1 })
  vi.mocked(post).mockImplementation(async () => {
    // The price is typed while the request is still under way, so the answer of 8 arrives at a
    // line that has been decided by hand.
    setPrice(doc.lines[1]!, 11)
    return { invStaus: true, returnData: [last(8)] } as never
  })
  // Who presses 保存 at once does not save a price that is still to be found.
  expect(await linesBegun(doc)).toBe(true)
  // Only the first line takes the 8. The second keeps the typed 11, no row fits the box and it
  // stays at its list price of 10, and the gift stays at 0.
  expect(prices()).toEqual([8, 11, 10, 0])
  expect(doc.lines.map(({ priceFrom }) => priceFrom)).toEqual(['lastPrice', null, 'pfPrice', null])

  storage.set('setParasList', [
    { paramCode: 'setSaleBillSeting', paramValue: '0,0,0,0,0,0,0,0,1', paramStatus: 0 },
  ])
  // Under this setting the last price is still looked up and kept in lastPrice, but the line goes
  // on costing its list price of 10.
  const later = begun(sale, 'a', {}).doc
  await vi.waitFor(() => expect(later.lines).toMatchObject([{ price: 10, lastPrice: 8 }]))
})

test('who saves before the prices of another customer are there reads them first', async () => {
  const { doc, pick, prices } = begun(sale, 'a')
  paid({ a: [last(8)], b: [last(7)] })
  pick({})
  await vi.waitFor(() => expect(prices()).toEqual([8]))
  doc.partner = customer('b')
  // Nothing is awaited after the change of customer, so the watcher has not run yet and the check
  // has to find b's prices by itself. The line goes from 8 to 7, which refuses the first attempt;
  // the second finds nothing new and passes.
  expect(await pricesAreRead(doc)).toBe(false)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe('矿泉水：单价已更新，请核对后再保存')
  expect(await pricesAreRead(doc)).toBe(true)
  expect(prices()).toEqual([7])
})

test('each customer gets back what he paid, and list prices where he never bought', async () => {
  const { doc, pick, prices } = begun(saleReturn, 'a')
  paid({ a: [{ ...last(8), taxRate: 13 }], b: [], c: [last(1)] })
  pick({}, { skuId: 'other', pfPrice: 5 })
  await vi.waitFor(() => expect(prices()).toEqual([8, 5]))
  // The company no longer taxes its sales, but that one was.
  expect([isTaxed(doc), ...doc.lines.map(({ taxRate }) => taxRate)]).toEqual([true, 13, 0])

  // The first answer comes after yet another customer was chosen.
  doc.partner = customer('c')
  // linesBegun runs up to its request before it returns, so c is already being asked for when b is
  // chosen. His price of 1 must not remain: b has no rows, and the lines end at their list prices
  // of 10 and 5.
  const known = linesBegun(doc)
  doc.partner = customer('b')
  await known
  await vi.waitFor(() => expect(prices()).toEqual([10, 5]))

  // Without a reply nothing is given back; once there is one, he gets what he paid.
  doc.partner = customer('d')
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith('获取上次售价失败！'))
  // After a failed reply findPrices leaves isPriced false, so each further call asks again. That
  // is why the same call succeeds as soon as d has an answer.
  expect(await linesBegun(doc)).toBe(false)
  paid({ d: [last(7)] })
  expect(await linesBegun(doc)).toBe(true)
  expect(prices()).toEqual([7, 5])
})

test.each([
  ['goods that come back', saleReturn, [10, 12, 12]],
  ['goods that are exchanged', issued, [10, 12, 12]],
  ['goods that are sold', sale, [10, 10, 10]],
])('%s have wholesale or retail prices as their customer bought last', async (_, kind, expected) => {
  // An empty but good answer leaves only list prices, so the result shows which of the two, 10 or
  // 12, was picked.
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: [] } as never)
  const { doc, prices } = begun(kind, 'a', { salePrice: 12 })
  const told: unknown[] = []
  for (const lastSaleType of [0, 1, null]) {
    // Each round needs an id of its own, because followPartner returns early for the id it has
    // already priced for. With null the sale type of the round before stays: a return goes 10, 12
    // and again 12, while a sale does not follow the customer and stays at 10.
    doc.partner = { ...customer(`bought ${lastSaleType}`), lastSaleType } as AnyPartner
    await linesBegun(doc)
    told.push(...prices())
  }
  expect(told).toEqual(expected)
})

const strangers = { customId: 'strangers', isWalkIn: 1 } as AnyPartner

/** A copied bill costs this for its own customer, for the next one, and once the first one is chosen again. */
test.each([
  [
    'keeps its prices and gifts for any customer',
    null,
    customer('own'),
    0,
    [
      [2, 0, 5],
      [2, 0, 5],
      [2, 0, 5],
    ],
  ],
  [
    'costs the next one what new lines do, without gifts, where its writer may not change prices',
    '000000001',
    customer('own'),
    0,
    [
      [2, 0, 5],
      [8, 8],
      [2, 0, 5],
    ],
  ],
  [
    'of a stranger is not for the next stranger, then',
    '000000001',
    strangers,
    0,
    [
      [10, 10],
      [8, 8],
      [10, 10],
    ],
  ],
  [
    'of a stranger is put right as it was',
    '000000001',
    strangers,
    1,
    [
      [2, 0, 5],
      [8, 8],
      [2, 0, 5],
    ],
  ],
])('a copied bill %s', async (_, pricePerm, own, isWriteBack, expected) => {
  storage.set('pricePerm', pricePerm)
  // The own customer's last price is 3 although his copied bill says 2 and 5, so a 3 in the result
  // would betray that the copy was priced anew. The strangers have no entry; their 10 is the list
  // price set below.
  paid({ own: [last(3)], other: [last(8)] })
  // All three rows are the same goods and differ only in price and gift. The gift lies in the
  // middle, so the test also sees whether it returns to its old place and not just to the end.
  const line = { productId: 'p', skuId: 's', productUnitId: 'u', unitName: '个', ratio: 1, saleCount: 1 }
  const doc = copySale({
    saleId: 'old',
    saleDate: '2026-05-01',
    isWriteBack,
    customId: own.customId,
    sendName: null,
    sysSaleDetailList: [
      { ...line, salePrice: 2, giftFlag: 0 },
      { ...line, salePrice: 0, giftFlag: 1 },
      { ...line, salePrice: 5, giftFlag: 0 },
    ],
  } as never)
  for (const line of doc.lines) line.pfPrice = 10
  useNewLines(doc)
  const told: unknown[] = []
  // Going to another customer and back shows both halves of followPartner. Where the terms are for
  // another, the gift at index 1 moves to heldGifts and two lines at 8 remain; back with the first
  // customer it is spliced in at 1 again, which gives 2, 0, 5.
  for (const partner of [own, customer('other'), own]) {
    doc.partner = partner
    await linesBegun(doc)
    told.push(doc.lines.map(({ price }) => price))
  }
  expect(told).toEqual(expected)
})

test('a line begins in the first place of its goods, and stays where the user put it', async () => {
  storage.set('setParasList', [{ paramCode: 'setExamine', paramValue: '0,0,1', paramStatus: 0 }])
  const places = ['A', 'B'].map(code => ({ skuId: 's', locationId: code, locationCode: code }))
  // Prices and places are asked for through the same post, so the answer depends on the url. Only
  // the goods with skuId 's' have places, A before B.
  vi.mocked(post).mockImplementation(
    async url =>
      ({ invStaus: true, returnData: url === $appUrl.URL_ProductSkuLocation_List ? places : [] }) as never,
  )
  const { doc, pick } = begun(sale, 'a')
  doc.warehouseId = 'w'
  pick({}, { skuId: 'other' }, { locationId: 'B', locationCode: 'B' })
  await linesBegun(doc)
  // The first line gets A as the first place in the answer, 'other' has none and stays null, and
  // the line that came with B keeps it.
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['A', null, 'B'])

  doc.lines[0]!.locationCode = 'B'
  pick({})
  await linesBegun(doc)
  // linesBegun goes over the whole document again after the pick, yet only the new line gets A.
  // The first one stays at B, where it was moved by hand.
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['B', null, 'B', 'A'])
})

test('goods go back with the tax of the day on which they came, whoever writes it; what he types stays', async () => {
  // A row may know the tax without knowing a price: the rate of 13 has to be taken over while the
  // price stays what it was.
  const rows = [{ ...last(8), lastSalePrice: null, taxRate: 13 }]
  vi.mocked(post).mockImplementation(async () => ({ invStaus: true, returnData: rows }) as never)
  for (const kind of [saleReturn, purchaseReturn]) {
    // pfPrice and buyPrice are both 10, so the same expectation holds for a return of sales and
    // one of purchases. The second line brings its own price of 3.
    const { doc, pick, prices } = begun(kind, 'a', { buyPrice: 10 }, { price: 3 })
    await vi.waitFor(() => expect(doc.lines.map(({ taxRate }) => taxRate)).toEqual([13, 13]))
    expect(prices()).toEqual([10, 3])
    doc.lines[0]!.decidedTax = 6
    // In a return each newly picked line makes the watcher reset isPriced everywhere, so the first
    // two lines are asked for again as well. The typed 6 has to survive that; the new goods have
    // no row and get 0.
    pick({ skuId: 'other' })
    await linesBegun(doc)
    expect(doc.lines.map(({ taxRate }) => taxRate)).toEqual([6, 13, 0])
    expect(vi.mocked(post).mock.lastCall![0]).toBe(kind.returns)
  }
})

test('a piece that comes back costs what it does among so many', async () => {
  vi.mocked(post).mockImplementation(async (_, body) => {
    const [{ count }] = (body as { skuIdUnitIdConditionList: [{ count: number }] }).skuIdUnitIdConditionList
    return { invStaus: true, returnData: [last(count > 5 ? 62 : 74.4)] } as never
  })
  const { doc, prices } = begun(saleReturn, 'a', { count: 5 })
  await vi.waitFor(() => expect(prices()).toEqual([74.4]))
  // For returns the counts are among the watched values, so going from 5 to 6 is enough to ask
  // again, without any call from the test: 74.4 becomes 62.
  doc.lines[0]!.count = 6
  await vi.waitFor(() => expect(prices()).toEqual([62]))
})

test('what comes back in an exchange costs what the same goods go out at, as soon as they are there', async () => {
  storage.set('setParasList', [{ paramCode: 'SaleTax', paramValue: '13', paramStatus: 0 }])
  vi.mocked(post).mockImplementation(async (_, body) => {
    // The service tells the two sides apart by the body: the returned goods get 9 without tax,
    // those that go out get 8.
    const told = 'comesBack' in body! ? { ...last(9), taxRate: 0 } : last(8)
    return { invStaus: true, returnData: [told] } as never
  })
  const [given, back] = [begun(issued, 'a'), begun(returned, 'a', {})]
  back.doc.swappedFor = given.doc
  await vi.waitFor(() => expect(back.doc.lines).toMatchObject([{ price: 9, taxRate: 0 }]))
  given.pick({})
  // Who saves at once reads what changed on the other side, too.
  expect(await pricesAreRead(back.doc)).toBe(false)
  expect(back.doc.lines).toMatchObject([{ price: 8, taxRate: '13' }])
  given.doc.lines = []
  // Nothing is awaited here: once the other side is empty, the returned line shows its own 9 and
  // rate of 0 again, so these were not overwritten by the 8.
  expect(back.doc.lines).toMatchObject([{ price: 9, taxRate: 0 }])
})
