// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import type { AnyPartner } from '@/common/trade/partners'
import { toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { setPrice } from './cart/edits'
import { documentFrom } from './copy'
import { newDocument } from './document'
import type { DocumentKind } from './kind'
import { sale } from './kinds/sale'
import { saleCopy } from './kinds/sale/copy'
import { issued, returned } from './kinds/exchange'
import { useSameGoods } from './kinds/exchange/sameGoods'
import { purchaseReturn } from './kinds/purchaseReturn'
import { saleReturn } from './kinds/saleReturn'
import type { Line } from './line'
import { linesBegun, pricesAreRead, useNewLines } from './newLines'
import { testLine } from './testLine'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))
beforeEach(() => {
  storage.clear()
  vi.mocked(post).mockReset()
})

const customer = (customId: string) => ({ customId }) as AnyPartner
const picked = (given: Partial<Line> = {}) => testLine({ price: 10, pfPrice: 10, follows: 'start', ...given })
const last = (lastSalePrice: number) => ({ skuId: 's', unitId: 'u', lastSalePrice, updateTime: '2026-05-01' })

/** What each customer paid last; without it the service does not answer. */
function paid(prices: Record<string, object[]>) {
  vi.mocked(post).mockImplementation(async (_, body) => {
    const returnData = prices[(body as { customId: string }).customId]
    return { invStaus: !!returnData, returnData } as never
  })
}

function begun(kind: DocumentKind, customId: string, ...lines: Line[]) {
  const doc = Object.assign(newDocument(kind), { partner: customer(customId) })
  useNewLines(doc)
  doc.lines.push(...lines)
  return { doc, prices: () => doc.lines.map(({ price }) => price) }
}

test('new lines take over the last price; gifts, other units and what was typed meanwhile keep theirs', async () => {
  const { doc, prices } = begun(
    sale,
    'a',
    ...[{}, {}, { unitId: 'box' }, { giftFlag: 1 as const, price: 0 }].map(picked),
  )
  vi.mocked(post).mockImplementation(async () => {
    setPrice(doc.lines[1]!, 11)
    return { invStaus: true, returnData: [last(8)] } as never
  })
  // Who presses 保存 at once does not save a price that is still to be found.
  expect(await linesBegun(doc)).toBe(true)
  expect(prices()).toEqual([8, 11, 10, 0])
  expect(doc.lines.map(({ priceFrom }) => priceFrom)).toEqual(['lastPrice', null, 'pfPrice', null])

  storage.set('setParasList', [
    { paramCode: 'setSaleBillSeting', paramValue: '0,0,0,0,0,0,0,0,1', paramStatus: 0 },
  ])
  doc.lines.push(picked())
  await vi.waitFor(() => expect(doc.lines[4]).toMatchObject({ price: 10, lastPrice: 8 }))
})

test('who saves before the prices of another customer are there reads them first', async () => {
  const { doc, prices } = begun(sale, 'a')
  paid({ a: [last(8)], b: [last(7)] })
  doc.lines.push(picked())
  await vi.waitFor(() => expect(prices()).toEqual([8]))
  doc.partner = customer('b')
  expect(await pricesAreRead(doc)).toBe(false)
  expect(vi.mocked(toast).mock.lastCall?.[0]).toBe('矿泉水：单价已更新，请核对后再保存')
  expect(await pricesAreRead(doc)).toBe(true)
  expect(prices()).toEqual([7])
})

test('who may not change prices gives back what each customer paid, and list prices where he never bought', async () => {
  storage.set('pricePerm', '000000001')
  const { doc, prices } = begun(saleReturn, 'a')
  paid({ a: [{ ...last(8), taxRate: 13 }], b: [], c: [last(1)] })
  doc.lines.push(picked(), picked({ skuId: 'other', price: 5, pfPrice: 5 }))
  await vi.waitFor(() => expect(prices()).toEqual([8, 5]))
  // The company no longer taxes its sales, but that one was.
  expect([doc.taxOn, ...doc.lines.map(({ taxRate }) => taxRate)]).toEqual([true, 13, 0])

  // The first answer comes after yet another customer was chosen.
  doc.partner = customer('c')
  const known = linesBegun(doc)
  doc.partner = customer('b')
  await known
  await vi.waitFor(() => expect(prices()).toEqual([10, 5]))

  // Without a reply nothing is given back; once there is one, he gets what he paid.
  doc.partner = customer('d')
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith('获取上次售价失败！'))
  expect(await linesBegun(doc)).toBe(false)
  paid({ d: [last(7)] })
  expect(await linesBegun(doc)).toBe(true)
  expect(prices()).toEqual([7, 5])
})

test.each([
  ['keeps its prices and gifts for any customer', null, [2, 0]],
  [
    'costs another customer what new lines do, without gifts, where its writer may not change prices',
    '000000001',
    [8],
  ],
])('a copied bill %s', async (_, pricePerm, expected) => {
  storage.set('pricePerm', pricePerm)
  paid({ own: [last(3)], other: [last(8)] })
  const line = { productId: 'p', skuId: 's', productUnitId: 'u', unitName: '个', ratio: 1, saleCount: 1 }
  const sysSaleDetailList = [
    { ...line, salePrice: 2, giftFlag: 0 },
    { ...line, salePrice: 0, giftFlag: 1 },
  ]
  const doc = documentFrom(saleCopy, {
    isWriteBack: 0,
    remark: '',
    customId: 'own',
    sysSaleDetailList,
  } as never)
  const prices = () => doc.lines.map(({ price }) => price)
  useNewLines(doc)
  // Its own customer, who loads late, is no other customer.
  doc.partner = customer('own')
  await linesBegun(doc)
  expect(prices()).toEqual([2, 0])
  doc.partner = customer('other')
  await vi.waitFor(() => expect(prices()).toEqual(expected))
})

test('a line begins in the first place of its goods, and stays where the user put it', async () => {
  storage.set('setParasList', [{ paramCode: 'setExamine', paramValue: '0,0,1', paramStatus: 0 }])
  const places = ['A', 'B'].map(code => ({ skuId: 's', locationId: code, locationCode: code }))
  vi.mocked(post).mockImplementation(
    async url =>
      ({ invStaus: true, returnData: url === $appUrl.URL_ProductSkuLocation_List ? places : [] }) as never,
  )
  const { doc } = begun(sale, 'a')
  doc.warehouseId = 'w'
  doc.lines.push(picked(), picked({ skuId: 'other' }), picked({ locationId: 'B', locationCode: 'B' }))
  await linesBegun(doc)
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['A', null, 'B'])

  doc.lines[0]!.locationCode = 'B'
  doc.lines.push(picked())
  await linesBegun(doc)
  expect(doc.lines.map(({ locationCode }) => locationCode)).toEqual(['B', null, 'B', 'A'])
})

test('goods go back with the tax of the day on which they came, whoever writes it; what he types stays', async () => {
  const rows = [{ ...last(8), lastSalePrice: null, taxRate: 13 }]
  vi.mocked(post).mockImplementation(async () => ({ invStaus: true, returnData: rows }) as never)
  for (const kind of [saleReturn, purchaseReturn]) {
    const { doc, prices } = begun(kind, 'a', picked({ buyPrice: 10 }), picked({ follows: null, price: 3 }))
    await vi.waitFor(() => expect(doc.lines.map(({ taxRate }) => taxRate)).toEqual([13, 13]))
    expect(prices()).toEqual([10, 3])
    doc.lines[0]!.taxRate = 6
    doc.lines.push(picked({ skuId: 'other' }))
    await linesBegun(doc)
    expect(doc.lines.map(({ taxRate }) => taxRate)).toEqual([6, 13, 0])
    expect(vi.mocked(post).mock.lastCall![0]).toBe(kind.returns)
  }
})

test('where prices are locked, a piece that comes back costs what it does among so many', async () => {
  storage.set('pricePerm', '000000001')
  vi.mocked(post).mockImplementation(async (_, body) => {
    const [{ count }] = (body as { skuIdUnitIdConditionList: [{ count: number }] }).skuIdUnitIdConditionList
    return { invStaus: true, returnData: [last(count > 5 ? 62 : 74.4)] } as never
  })
  const { doc, prices } = begun(saleReturn, 'a', picked({ count: 5 }))
  await vi.waitFor(() => expect(prices()).toEqual([74.4]))
  doc.lines[0]!.count = 6
  await vi.waitFor(() => expect(prices()).toEqual([62]))
})

test('goods that are exchanged for the same ones cost as much on both sides, until one of them is taken out', async () => {
  storage.set('setParasList', [{ paramCode: 'SaleTax', paramValue: '13', paramStatus: 0 }])
  vi.mocked(post).mockImplementation(async (_, body) => {
    const isBack = 'comesBack' in body!
    return {
      invStaus: true,
      returnData: [{ ...last(isBack ? 9 : 8), taxRate: isBack ? 0 : undefined }],
    } as never
  })
  const [given, back] = [begun(issued, 'a', picked({ taxRate: 13 })), begun(returned, 'a')]
  useSameGoods(given.doc, back.doc)
  await vi.waitFor(() => expect(given.prices()).toEqual([8]))
  back.doc.lines.push(picked({ taxRate: 13 }))
  await vi.waitFor(() => expect(given.doc.lines).toMatchObject([{ price: 10, taxRate: 0 }]))
  setPrice(back.doc.lines[0]!, 7)
  await vi.waitFor(() => expect(given.prices()).toEqual([7]))
  back.doc.lines = []
  await vi.waitFor(() => expect(given.doc.lines).toMatchObject([{ price: 8, taxRate: '13' }]))
})
