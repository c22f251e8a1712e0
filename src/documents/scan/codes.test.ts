// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { chooseAction, modal, toast } from '@/shell/feedback'
import { newDocument } from '../document'
import type { GoodsUnit, SkuRow } from '../goods/rows'
import { sale } from '../kinds/sale'
import { stockIn } from '../kinds/stockIn'
import type { Line } from '../line'
import { stocktaking } from '../kinds/stocktaking'
import { testLine } from '../testLine'
import { chooseGoods, countFound, isEveryCodeTaken, nextChoice, readCode } from './codes'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn(), chooseAction: vi.fn(), modal: vi.fn() }))

const unit = (unitId: string, ratio: number, barCode: string) =>
  ({ unitId, unitName: unitId, ratio, barCode, pfPrice: 5 * ratio, buyPrice: 3 * ratio }) as GoodsUnit
const milk = {
  skuId: 'milk',
  productName: '牛奶',
  productCode: '100',
  skuSwitch: 0,
  avalidCount: 30,
  realCount: 31,
  pfPrice: 5,
  buyPrice: 3,
  unitId: '盒',
  sysProductUnitList: [unit('盒', 1, '11'), unit('箱', 12, '12')],
} as SkuRow
const shirt = {
  skuId: 'shirt-M',
  productName: '衬衫',
  productCode: 'S100',
  skuSwitch: 1,
  skuCode: '21',
  avalidCount: 4,
  pfPrice: 60,
  buyPrice: 40,
  unitId: '件',
  sysProductUnitList: [unit('件', 1, '20')],
} as SkuRow
/** What the service says of each code. */
const meanings: Record<string, SkuRow[]> = {
  '11': [milk],
  '12': [{ ...milk, unitId: '箱' }],
  '20': [{ ...shirt, skuCode: null }],
  '21': [shirt],
  '100': [milk, shirt],
}

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(post).mockImplementation(async (_, body) => {
    await new Promise(resolve => setTimeout(resolve))
    return { invStaus: true, returnData: meanings[(body as { searchKey: string }).searchKey] ?? [] } as never
  })
})

async function scan(codes: string[], { kind = sale, lines = [] as Line[] } = {}) {
  const doc = newDocument(kind)
  doc.lines.push(...lines)
  const read = await Promise.all(codes.map(code => readCode(code, doc, true)))
  countFound(doc)
  for (let next; (next = nextChoice(doc)) && next.found!.length > 1; countFound(doc))
    await chooseGoods(next, doc)
  const text = read.at(-1)!.why ?? vi.mocked(toast).mock.lastCall?.[0]
  return { asksForSku: !!nextChoice(doc), text, lines: doc.lines }
}

test.each([
  [
    'a box is counted and priced as a box',
    '12',
    {},
    [{ unitId: '箱', count: 1, price: 60, avalidCount: 2.5 }],
  ],
  ['goods that come in have their cost', '11', { kind: stockIn }, [{ unitId: '盒', price: 3 }]],
  ['a SKU is known by its own code', '21', {}, [{ skuId: 'shirt-M', price: 60 }]],
  ['on every kind of document', '21', { kind: stockIn }, [{ skuId: 'shirt-M', price: 40 }]],
  ['nobody has the code', '99', {}, []],
])('%s', async (_, code, given, lines) => {
  const result = await scan([code], given)
  expect(result.lines).toMatchObject(lines)
  expect(result).toMatchObject({ asksForSku: false, text: lines.length ? '添加商品成功' : '没有此商品' })
})

test('the user is asked for the SKU where only the goods are known', async () => {
  expect(await scan(['20'])).toMatchObject({ asksForSku: true, lines: [] })
})

test('the user is asked which goods are meant, each time, where a code fits several', async () => {
  vi.mocked(chooseAction).mockResolvedValueOnce('衬衫 S100').mockResolvedValueOnce('牛奶 100')
  const { lines } = await scan(['100', '100', '100'])
  expect(lines).toMatchObject([
    { skuId: 'shirt-M', count: 1 },
    { skuId: 'milk', count: 1 },
  ])
})

test('another piece is counted on the ordinary line, never on a gift, and the service is not asked again', async () => {
  const line = testLine({ skuId: 'milk', unitId: '盒', barCode: '11', count: 2 })
  const gift = testLine({ ...line, giftFlag: 1, count: 1 })
  const doc = newDocument(sale)
  doc.lines.push(gift, line)
  for (const code of ['11', '11']) {
    await readCode(code, doc, true)
    countFound(doc)
  }
  expect(doc.lines.map(({ count }) => count)).toEqual([1, 4])
  expect(post).toHaveBeenCalledOnce()
})

/** Somebody scans, and goes on to the bill at once. */
function atTheTill() {
  const doc = newDocument(sale)
  const goesOn = (...codes: string[]) => {
    for (const code of codes) void readCode(code, doc, true)
    return isEveryCodeTaken(doc)
  }
  return { doc, goesOn, open: () => doc.uncounted.map(({ code, why }) => `${code} ${why}`) }
}

test('the bill waits for codes that are being asked for, and asks once about those that came to nothing', async () => {
  const { doc, goesOn, open } = atTheTill()
  expect(await goesOn('11', '21')).toBe(true)
  expect(doc.lines).toHaveLength(2)
  expect(await goesOn('99', '12')).toBe(false)
  expect(modal).toHaveBeenCalledWith(expect.objectContaining({ content: '99 没有此商品' }))
  vi.mocked(modal).mockResolvedValue(true)
  expect(await goesOn()).toBe(true)
  expect(await goesOn()).toBe(true)
  expect(modal).toHaveBeenCalledTimes(2)
  expect(open()).toEqual(['99 没有此商品'])
})

test('it waits three seconds; an answer that comes later adds nothing, and the piece counts when it is scanned again', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const answer = vi.mocked(post).getMockImplementation()!
  vi.mocked(post).mockImplementationOnce(async (...call) => {
    await new Promise(resolve => setTimeout(resolve, 20_000))
    return answer(...call)
  })
  const { doc, goesOn, open } = atTheTill()
  const isOn = goesOn('11', '21')
  await vi.advanceTimersByTimeAsync(3000)
  expect(await isOn).toBe(false)
  expect(open()).toEqual(['11 没有等到结果'])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(doc.lines).toMatchObject([{ skuId: 'shirt-M' }])

  const again = goesOn('11')
  await vi.advanceTimersByTimeAsync(100)
  expect(await again).toBe(true)
  expect(doc.lines).toMatchObject([{ skuId: 'shirt-M' }, { skuId: 'milk', count: 1 }])
  expect(open()).toEqual([])
})

test('a piece read in vain is not taken for the next one of the same goods, until its user was told of it', async () => {
  const { doc, goesOn, open } = atTheTill()
  vi.mocked(post).mockResolvedValueOnce({ invStaus: false, invMessage: '网络连接失败' })
  for (const code of ['11', '11', '11']) {
    await readCode(code, doc, true)
    countFound(doc)
  }
  expect(doc.lines).toMatchObject([{ count: 2 }])
  expect(await goesOn()).toBe(false)
  expect(open()).toEqual(['11 后来又扫到同样的商品，请核对件数'])
  expect(await goesOn('11')).toBe(true)
  expect(doc.lines).toMatchObject([{ count: 3 }])
  expect(open()).toEqual([])

  // It is one piece, however often it has to be scanned.
  for (let times = 0; times < 2; times++) {
    vi.mocked(post).mockResolvedValueOnce({ invStaus: false, invMessage: '网络连接失败' })
    expect(await goesOn('21')).toBe(false)
    expect(open()).toEqual(['21 网络连接失败'])
  }
})

test.each([
  ['box by box', ['12', '12'], { unitId: '箱', count: 2 }],
  ['a box, then a single one', ['12', '11'], { unitId: '盒', count: 13, avalidCount: 31 }],
  ['a single one, then a box', ['11', '12'], { unitId: '盒', count: 13, avalidCount: 31 }],
])('goods are set against the books on one line: %s', async (_, codes, line) => {
  expect((await scan(codes, { kind: stocktaking })).lines).toMatchObject([line])
})
