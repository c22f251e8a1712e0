// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { modal, toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { figures } from './document'
import { documentFrom, type SavedLine } from './copy'
import type { GoodsUnit } from './goods/rows'
import { copySale } from './kinds/sale/copy'
import type { SavedSale } from './kinds/sale/detail'
import { stockIn } from './kinds/stockIn'
import type { Batch } from './line'
import { refreshLines } from './refreshLines'

// Each test decides what the service answers. An answer set by `mockImplementation` or
// `mockResolvedValue` is not undone in this file, so a test that depends on one sets its own.
vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({
  modal: vi.fn(),
  toast: vi.fn(),
  showLoading: vi.fn(),
  hideLoading: vi.fn(),
}))
beforeEach(() =>
  storage.set('setParasList', [
    { paramCode: 'setExamine', paramValue: '0,0,1', paramStatus: 0 },
    { paramCode: 'setSaleBillSeting', paramValue: '0,0,0,0,0,0,0,0,0,1', paramStatus: 0 },
  ]),
)

/**
 * Two boxes of 12 at 80: 24 pieces worth 160 in all. The sums expected further down start from
 * these numbers.
 */
const saved = (given: object = {}) =>
  ({
    skuId: 'milk',
    productUnitId: 'box',
    unitName: '箱',
    ratio: 12,
    saleCount: 2,
    salePrice: 80,
    giftFlag: 0,
    serialIdString: '7,8',
    expiryId: 'e',
    expiryNo: '20260501',
    locationCode: 'A-1',
    ...given,
  }) as unknown as SavedLine

/**
 * Prices grow with the ratio, so a box of 12 has a `pfPrice` of 84 and a `salePrice` of 96.
 * Neither is the 80 of the saved line, which shows whether a price was kept or looked up.
 */
const unit = (unitId: string, unitName: string, ratio: number) =>
  ({
    unitId,
    unitName,
    ratio,
    isMain: Number(ratio === 1),
    pfPrice: 7 * ratio,
    salePrice: 8 * ratio,
  }) as GoodsUnit
const piece = unit('piece', '盒', 1)
const box = unit('box', '箱', 12)

/** A sale with these lines, copied while the catalogue and the shelves hold what is given. */
async function copied(
  lines: SavedLine[],
  units: GoodsUnit[],
  { isWriteBack = 0, to = 'w1', batch }: { isWriteBack?: number; to?: string; batch?: Batch } = {},
) {
  const doc = copySale({
    saleId: 'old',
    warehouseId: 'w1',
    isWriteBack,
    sendName: null,
    sysSaleDetailList: lines,
  } as SavedSale)
  // The stock is given in pieces: 30 of them are 2.5 boxes of 12.
  const row = { skuId: 'milk', avalidCount: 30, pfPrice: 7, validDayNum: 45, sysProductUnitList: units }
  // The id carries the warehouse while the code is the same in each, so a test can tell whether a
  // line moved to the place in the new warehouse.
  const place = { skuId: 'milk', locationId: `${to}-A1`, locationCode: 'A-1' }
  vi.mocked(post).mockImplementation(async url => {
    const returnData = url.includes('Location') ? [place] : { list: [row], total: 1 }
    return { invStaus: true, returnData } as never
  })
  // The warehouse changes after copying and before the refresh, which still gets 'w1', the sale's
  // own. With `to` as 'w2' the two differ, as when a user copies into another warehouse.
  doc.warehouseId = to
  if (batch) doc.lines[0]!.batch = batch
  await refreshLines(doc, 'w1')
  return doc.lines
}

test.each([
  [
    'its own unit, at the stock and shelf life of today',
    [piece, box],
    { unitId: 'box', count: 2, price: 80, avalidCount: 2.5, pfPrice: 84, validDayNum: 45 },
  ],
  [
    'as many pieces at the same worth, when a box holds another number by now',
    [piece, unit('box', '箱', 24)],
    { unitId: 'piece', ratio: 1, count: 24, price: 6.6667, avalidCount: 30 },
  ],
  ['pieces too when no other unit is left', [piece], { unitId: 'piece', count: 24, pfPrice: 7 }],
])('a copied line has %s', async (_, units, expected) => {
  const [line] = await copied([saved()], units)
  expect(line).toMatchObject(expected)
})

// The catalogue answers with milk only, so the yoghurt goes. The last two lines have the same unit
// id, which is gone, but 盒 is still the name of a unit, and that line stays as pieces.
test('goods that are off sale, or no longer sold in that unit, stay out of a copy, and the user is told', async () => {
  const lines = [
    saved({ productName: '酸奶', skuId: 'yoghurt' }),
    saved({ productName: '牛奶' }),
    saved({ unitName: '盒' }),
  ]
  expect(await copied(lines, [piece, unit('crate', '筐', 6)])).toMatchObject([{ unitId: 'piece' }])
  // The pattern ends with the second name, so the line that stays must not be listed after it.
  expect(vi.mocked(modal).mock.lastCall?.[0].content).toMatch(/酸奶\n牛奶$/)
})

// Both lines have the same goods and unit, so merging by these alone would lose the gift or its
// remark.
test('a line and its gift stay two lines, in the place where the goods lie now, also where none was named before', async () => {
  const gift = saved({ giftFlag: 1, salePrice: 0, remark: '赠', locationCode: null })
  const lines = await copied([saved(), gift], [piece, box], { to: 'w2' })
  expect(lines).toMatchObject([
    { price: 80, giftFlag: 0, locationId: 'w2-A1' },
    { price: 0, giftFlag: 1, remark: '赠', locationId: 'w2-A1' },
  ])
})

test('a line that cost less by its discount is copied with it, which goes when another price is chosen', async () => {
  const [line] = await copied([saved({ salePrice: 72, discountAmt: 8 })], [piece, box])
  // 72 + 8 = 80: the saved discount counts for one box, not for the line of two.
  expect(line).toMatchObject({ fullPrice: 80, price: 72, discount: null })
  // Choosing a price by name takes it from the catalogue, 7 × 12 = 84, and nothing is taken off
  // any more.
  line!.decided = { name: 'pfPrice' }
  expect(line).toMatchObject({ fullPrice: 84, price: 84 })
  // The price after the discount is what gets converted: 71 × 2 / 24 = 5.9167.
  const inPieces = await copied([saved({ salePrice: 71, discountAmt: 9 })], [piece, unit('box', '箱', 24)])
  expect(inPieces).toMatchObject([{ count: 24, price: 5.9167 }])
})

test('batch and serial numbers come out of a void sale only, and out of its own warehouse', async () => {
  const tracked = async (state: object) => {
    const [line] = await copied([saved()], [piece, box], state)
    return { batch: line!.batch?.expiryId, serials: line!.serials }
  }
  const none = { batch: undefined, serials: null }
  // Only here do both conditions hold; each of the next two cases breaks one of them.
  expect(await tracked({ isWriteBack: 1 })).toEqual({ batch: 'e', serials: ['7', '8'] })
  expect(await tracked({ isWriteBack: 0 })).toEqual(none)
  expect(await tracked({ isWriteBack: 1, to: 'w2' })).toEqual(none)
})

// The 2.5 are boxes of 12, thus 30 pieces. Left as they were beside a count of 24, they would look
// like a shortage.
test('what a chosen batch holds is told in pieces, too, once a box holds another number', async () => {
  const batch = { expiryId: 'e', expiryNo: '20260501', avalidCount: 2.5 }
  const [line] = await copied([saved()], [piece, unit('box', '箱', 24)], { batch })
  expect(line).toMatchObject({ count: 24, batch: { avalidCount: 30 } })
})

test('without the catalogue the lines stand as they were saved', async () => {
  const doc = copySale({ sendName: null, sysSaleDetailList: [saved()] } as unknown as SavedSale)
  // A refused answer must not empty the document: the user sees the message and keeps the lines.
  vi.mocked(post).mockResolvedValue({ invStaus: false } as never)
  await refreshLines(doc, '')
  expect(toast).toHaveBeenCalledWith('获取商品列表失败！')
  expect(doc.lines).toMatchObject([{ unitId: 'box', count: 2, price: 80 }])
})

// Both cases save the same rate and amount, and `isRateAgreed` decides which of them holds. Four
// boxes come to 320, of which a rate of 90 takes off 32.
test.each([
  ['a rate holds when the goods change', { isRateAgreed: 1, discountRate: 90, discountAmt: 16 }, 32],
  ['an amount stays as it was', { isRateAgreed: 0, discountRate: 90, discountAmt: 16 }, 16],
])('of the whole-bill discount %s', (_, discount, twice) => {
  const doc = copySale({ sendName: null, ...discount, sysSaleDetailList: [saved()] } as unknown as SavedSale)
  doc.lines[0]!.count = 4
  expect(Number(figures(doc).discountAmt)).toBe(twice)
})

// Paid in full means that both saved amounts are equal, 160 here. The copy then follows what is
// due, 4 × 80 = 320, while 50 stays 50.
test.each([
  ['in full stays so', 160, 320],
  ['in part keeps the amount', 50, 50],
])('a copied sale that was paid %s when its goods change', (_, receiveAmt, twice) => {
  const amounts = { handleAmt: 160, receiveAmt }
  const doc = copySale({ sendName: null, ...amounts, sysSaleDetailList: [saved()] } as unknown as SavedSale)
  doc.lines[0]!.count = 4
  expect(Number(figures(doc).paid)).toBe(twice)
})

// Both saved amounts are 0 and so equal, yet this must not pass for paid in full. The copy owes 2
// × 80 = 160, and its empty `paid` differs from a typed 0: `hasPaid` tells the two apart.
test('a copy of what a customer fetched is a bill of its own, and nobody has said yet that nothing was paid', () => {
  const amounts = { saleType: 3, handleAmt: 0, receiveAmt: 0 }
  const doc = copySale({ sendName: null, ...amounts, sysSaleDetailList: [saved()] } as unknown as SavedSale)
  expect(figures(doc)).toMatchObject({ due: 160, paid: '' })
})

// K7,1,K8 falls into three parts for a count of 2, so nobody can tell where a number ends, and
// none is taken over.
test.each([
  [
    'out of a void one has its serial numbers, and batches still to be written down',
    1,
    'K7,K8',
    ['K7', 'K8'],
  ],
  ['out of a void one does without numbers that hold a comma themselves', 1, 'K7,1,K8', null],
  ['out of a valid one has other goods with numbers of their own', 0, 'K7,K8', null],
])('a purchase %s', (_, isWriteBack, serialNoString, serials) => {
  // The kind is told to read the field names that `saved` uses, so the same sample line serves for
  // a purchase.
  const doc = documentFrom(
    { ...stockIn, names: { ...stockIn.names, lines: 'lines', count: 'saleCount', price: 'salePrice' } },
    { isWriteBack, remark: '补货', lines: [saved({ serialNoString })] } as never,
    { copiedId: 'b1' },
  )
  expect(doc).toMatchObject({ remark: '补货', sends: { copiedId: 'b1' } })
  // The batch stays null even out of a void purchase, although the saved line names one; a void
  // sale keeps its batch.
  expect(doc.lines).toMatchObject([{ count: 2, price: 80, batch: null, serials }])
})
