// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import { newDocument } from '../document'
import type { GoodsUnit, SkuRow } from '../goods/goods'
import { sale } from '../kinds/sale'
import { stockIn } from '../kinds/stockIn'
import type { Line } from '../line'
import { stocktaking } from '../kinds/stocktaking'
import { testLine } from '../testLine'
import { takeCode } from './codes'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn() }))

const unit = (unitId: string, ratio: number, barCode: string) =>
  ({ unitId, unitName: unitId, ratio, barCode, pfPrice: 5 * ratio, buyPrice: 3 * ratio }) as GoodsUnit
const milk = {
  skuId: 'milk',
  productName: '牛奶',
  skuSwitch: 0,
  avalidCount: 30,
  realCount: 31,
  pfPrice: 5,
  buyPrice: 3,
  sysProductUnitList: [unit('盒', 1, '11'), unit('箱', 12, '12')],
} as SkuRow
const shirt = {
  skuId: 'shirt-M',
  skuSwitch: 1,
  skuCode: '21',
  avalidCount: 4,
  pfPrice: 60,
  buyPrice: 40,
  sysProductUnitList: [unit('件', 1, '20')],
} as SkuRow

async function scan(code: string, found: SkuRow | null, { kind = sale, lines = [] as Line[] } = {}) {
  const doc = newDocument(kind)
  doc.lines.push(...lines)
  vi.mocked(post).mockResolvedValueOnce({ invStaus: true, returnData: found ? [found] : [] } as never)
  const { goods, refusal } = await takeCode(code, doc)
  const text = refusal ?? vi.mocked(toast).mock.lastCall?.[0]
  vi.resetAllMocks()
  return { asksForSku: !!goods, text, lines: doc.lines }
}

test.each([
  [
    'a box is counted and priced as a box',
    '12',
    milk,
    {},
    [{ unitId: '箱', count: 1, price: 60, avalidCount: 2.5 }],
  ],
  ['goods that come in have their cost', '11', milk, { kind: stockIn }, [{ unitId: '盒', price: 3 }]],
  ['a SKU is known by its own code', '21', shirt, {}, [{ skuId: 'shirt-M', price: 60 }]],
  ['on every kind of document', '21', shirt, { kind: stockIn }, [{ skuId: 'shirt-M', price: 40 }]],
  ['nobody has the code', '99', null, {}, []],
])('%s', async (_, code, found, given, lines) => {
  const result = await scan(code, found, given)
  expect(result.lines).toMatchObject(lines)
  expect(result).toMatchObject({ asksForSku: false, text: lines.length ? '添加商品成功' : '没有此商品' })
})

test('a code of goods with several units does not say which one: nothing is counted, and the user hears why', async () => {
  expect(await scan('SP1', milk)).toMatchObject({ lines: [], text: '牛奶有多个单位，请扫单位条码' })
})

test('the user is asked for the SKU where only the goods are known', async () => {
  expect(await scan('20', { ...shirt, skuCode: null })).toMatchObject({ asksForSku: true, lines: [] })
})

test('another piece is counted on the ordinary line, never on a gift', async () => {
  const line = testLine({ skuId: 'milk', unitId: '盒', barCode: '11', count: 2 })
  const gift = testLine({ ...line, giftFlag: 1, count: 1 })
  const { lines } = await scan('11', milk, { lines: [gift, line] })
  expect(lines.map(({ count }) => count)).toEqual([1, 3])
})

test.each([
  ['box by box', ['12', '12'], { unitId: '箱', count: 2 }],
  ['a box, then a single one', ['12', '11'], { unitId: '盒', count: 13, avalidCount: 31 }],
  ['a single one, then a box', ['11', '12'], { unitId: '盒', count: 13, avalidCount: 31 }],
])('goods are set against the books on one line: %s', async (_, codes, line) => {
  let lines: Line[] = []
  for (const code of codes) ({ lines } = await scan(code, milk, { kind: stocktaking, lines }))
  expect(lines).toMatchObject([line])
})
