// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { shallowRef, type ShallowRef } from 'vue'
import { post } from '@/common/request/request'
import { chooseAction, modal } from '@/shell/feedback'
import { navigateTo, shownPage } from '@/shell/pages'
import { newDocument, type OpenDocument } from '../document'
import { countSku } from '../goods/goods'
import type { GoodsUnit, SkuRow } from '../goods/rows'
import { sale } from '../kinds/sale'
import { stockIn } from '../kinds/stockIn'
import type { DocumentKind } from '../kind'
import { stocktaking } from '../kinds/stocktaking'
import { testLine } from '../testLine'
import { isEveryCodeTaken, piecesOf, readCode, tickOff } from './codes'
import { lacking, note } from './lacking'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
// The other exports of the module stay real. `shownPage` becomes a plain ref that a test can set;
// while it is undefined no route matches, so `chooseSkus` opens its page and does not wait for it
// to be left.
vi.mock('@/shell/pages', async original => ({
  ...(await original<object>()),
  navigateTo: vi.fn(),
  shownPage: shallowRef(),
}))
// Unless a test says otherwise, these return undefined: `chooseAction` then means that nothing was
// chosen, and `modal` that the user goes back.
vi.mock('@/shell/feedback', () => ({ toast: vi.fn(), chooseAction: vi.fn(), modal: vi.fn() }))

/**
 * Prices grow with the ratio: a box of 12 sells at 5 × 12 = 60 and costs 3 × 12 = 36.
 */
const unit = (unitId: string, ratio: number, barCode: string) =>
  ({ unitId, unitName: unitId, ratio, barCode, pfPrice: 5 * ratio, buyPrice: 3 * ratio }) as GoodsUnit
/**
 * `realCount` differs from `avalidCount` on purpose, so that a test can tell which of the two a
 * line took.
 */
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
/**
 * Code 20 belongs to the unit and 21 to the SKU. With `skuSwitch` 1 and no `skuCode`, as under 20
 * in `meanings`, the size is still to be chosen.
 */
const shirt = {
  productId: 'shirt',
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
  'shop label': [{ ...shirt, skuCode: null }],
}

beforeEach(() => {
  // This also drops answers queued with `Once` that a test did not use up, and the implementation
  // of `post`, which is therefore set again below.
  vi.resetAllMocks()
  vi.mocked(post).mockImplementation(async (_, body) => {
    // The answer comes a timer later, so that codes read together are all on their way before the
    // first is known; under fake timers it comes only when time is advanced.
    await new Promise(resolve => setTimeout(resolve))
    return { invStaus: true, returnData: meanings[(body as { searchKey: string }).searchKey] ?? [] } as never
  })
})

/** A bill with its customer and its warehouses, on which goods can be scanned. */
const begun = (kind: DocumentKind) =>
  Object.assign(newDocument(kind), { partner: { customId: 'c' }, warehouseId: 'w' })

/**
 * All codes are read at once, yet counted in turn. Only the reason of the last one is handed back.
 */
async function scan(codes: string[], { kind = sale as DocumentKind } = {}) {
  const doc = begun(kind)
  const read = await Promise.all(codes.map(code => readCode(code, doc)))
  return { lines: doc.lines, why: read.at(-1)!.why }
}

// An empty list of lines stands for a code without goods, for which the reason is checked too. The
// stock of 30 is told in the unit of the line: 30 / 12 = 2.5 boxes.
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
  expect(result.why).toBe(lines.length ? undefined : '没有此商品')
})

test('the user is asked for the SKU where only the goods are known, or picks it later', async () => {
  const doc = begun(sale)
  const read = await readCode('shop label', doc)
  expect(read).toMatchObject({ why: '没有选择规格', line: undefined })
  const [goods] = meanings['shop label']!
  expect(navigateTo).toHaveBeenCalledWith(sale.routes.scannedMatrix, { data: goods })
  // One piece is not both of them, whatever the other was read in vain for.
  note('shop label', doc, '这里不能扫码')
  // Two reads of this label came to nothing. Counting 1 piece must settle one of them, and only 2
  // settle both.
  for (const lacks of [1, 0]) {
    countSku(shirt, shirt.sysProductUnitList[0]!, doc, 2 - lacks)
    expect(lacking(doc)).toHaveLength(lacks)
  }
})

test('whoever opens its SKUs before the service has answered chooses them there', async () => {
  const shown = shownPage as ShallowRef<object | undefined>
  const query = { data: JSON.stringify(meanings['20']![0]) }
  // `isShown` puts the slash in front itself, so the route is given without it.
  shown.value = { route: sale.routes.matrix!.slice(1), query }
  const doc = begun(sale)
  const read = readCode('20', doc)
  // The answer has to be there first: until then the read has no goods, and `piecesOf` does not
  // find it.
  await vi.waitFor(() => expect(piecesOf('shirt', doc)).toHaveLength(1))
  // Ticked off before the page is left, as by a choice made there; a read still listed at that
  // moment would get the reason that no specification was chosen.
  tickOff(doc.uncounted[0]!, doc)
  // This change ends the wait in `chooseSkus`. It also clears the page for later tests, since
  // resetting mocks does not touch a ref.
  shown.value = undefined
  expect((await read).why).toBeUndefined()
  expect(navigateTo).not.toHaveBeenCalled()
})

test('the user is asked which goods are meant, each time, where a code fits several', async () => {
  // The texts must equal title and product code as `chooseGoods` joins them. The third question
  // gets undefined, so that piece is not counted.
  vi.mocked(chooseAction).mockResolvedValueOnce('衬衫 S100').mockResolvedValueOnce('牛奶 100')
  const { lines, why } = await scan(['100', '100', '100'])
  expect(lines).toMatchObject([
    { skuId: 'shirt-M', count: 1 },
    { skuId: 'milk', count: 1 },
  ])
  expect(why).toBe('没有选择商品')
})

test('another piece is counted on the ordinary line, never on a gift, and the service is not asked again', async () => {
  const line = testLine({ skuId: 'milk', unitId: '盒', barCode: '11', count: 2 })
  const gift = testLine({ ...line, giftFlag: 1, count: 1 })
  const doc = begun(sale)
  // The gift stands first, so that taking simply the first line of the SKU would fail here.
  doc.lines.push(gift, line)
  // One after the other: the second read finds the goods in `known` only once the first has been
  // answered.
  for (const code of ['11', '11']) await readCode(code, doc)
  expect(doc.lines.map(({ count }) => count)).toEqual([1, 4])
  expect(post).toHaveBeenCalledOnce()
})

/** Somebody scans, and goes on to the bill at once. */
function atTheTill(doc: OpenDocument = begun(sale)) {
  vi.useFakeTimers()
  // Real timers come back even when the test fails.
  onTestFinished(() => void vi.useRealTimers())
  async function goesOn(...codes: string[]) {
    for (const code of codes) void readCode(code, doc)
    // Begun before any answer can arrive, as when somebody presses on right after the beep.
    // Advancing by 3000 covers the whole patience of `isEveryCodeTaken`.
    const isOn = isEveryCodeTaken(doc)
    await vi.advanceTimersByTimeAsync(3000)
    return isOn
  }
  return { doc, goesOn, open: () => doc.uncounted.map(({ code, why }) => `${code} ${why}`) }
}

test('the bill waits for codes that are being asked for, and asks about those that came to nothing', async () => {
  vi.mocked(modal).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const { doc, goesOn, open } = atTheTill()
  expect(await goesOn('11', '21')).toBe(true)
  expect(doc.lines).toHaveLength(2)
  // The box is counted, so the question names 99 alone; the user goes back, and 99 stays listed.
  expect(await goesOn('99', '12')).toBe(false)
  expect(modal).toHaveBeenCalledWith(expect.objectContaining({ content: '99 没有此商品' }))
  expect(open()).toEqual(['99 没有此商品'])

  // By now there are such goods.
  vi.mocked(post).mockResolvedValueOnce({ invStaus: true, returnData: [shirt] } as never)
  // The new piece is counted, and `tickOff` removes the earlier vain read of 99 with it, so no
  // question is asked.
  expect(await goesOn('99')).toBe(true)
  expect(open()).toEqual([])

  // Here the second answer of `modal` is used: he goes on, and 98 is forgotten.
  expect(await goesOn('98')).toBe(true)
  expect(open()).toEqual([])

  // What was picked by then is done with, whoever takes it back later.
  doc.uncounted.push({ code: '97', why: '没有此商品', goodsCode: '21', had: 0 })
  // Both answers of `modal` are spent; another question would get undefined and make this false.
  expect(await goesOn()).toBe(true)
  expect(open()).toEqual([])
})

const once = [{ skuId: 'milk', count: 1 }]
// The columns are whether he goes on without the piece, how many milliseconds he thinks, and the
// lines in the end. The question comes at 3000 and the second answer at about 8000: thinking for
// 20,000 ends after it, thinking for 100 before it.
test.each([
  ['a piece is on the bill once, however many answers get lost', false, 20_000, once],
  ['what its user went on without never comes in later', true, 100, []],
  ['unless it was found while he thought it over', true, 20_000, once],
])('%s', async (_, goesOnWithout, thinking, lines) => {
  const { doc, goesOn } = atTheTill()
  const answer = vi.mocked(post).getMockImplementation()!
  vi.mocked(post)
    .mockResolvedValueOnce({ invStaus: false, isUnanswered: true })
    .mockImplementationOnce(async (...call) => {
      await new Promise(resolve => setTimeout(resolve, 5000))
      return answer(...call)
    })
  vi.mocked(modal).mockImplementationOnce(async () => {
    await new Promise(resolve => setTimeout(resolve, thinking))
    // Even a piece found by now is not counted yet: the question holds the turn, and `take` waits
    // for it.
    expect(doc.lines).toEqual([])
    return goesOnWithout
  })
  // Not awaited, because the question is answered only as time is advanced further below.
  const isOn = goesOn('11')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await isOn).toBe(goesOnWithout)
  expect(modal).toHaveBeenCalledWith(expect.objectContaining({ content: '11 没有等到结果' }))
  expect(doc.lines).toMatchObject(lines)
  expect(doc.uncounted).toEqual([])
})

test('a beep that seems to do nothing is repeated, and one answer is for both', async () => {
  // The first request never ends. The second beep asks for itself, and `find` gives its answer to
  // both reads of the same code.
  vi.mocked(post).mockReturnValueOnce(new Promise(() => {}))
  const { doc } = atTheTill()
  for (let beep = 0; beep < 2; beep++) void readCode('11', doc)
  await vi.advanceTimersByTimeAsync(10)
  expect(doc.lines).toMatchObject([{ skuId: 'milk', count: 2 }])
  expect(doc.uncounted).toEqual([])
})

test('what is scanned before the customer is chosen is counted then', async () => {
  const { doc } = atTheTill(newDocument(sale))
  const read = [readCode('11', doc), readCode('11', doc)]
  await vi.advanceTimersByTimeAsync(10_000)
  // Ten seconds are well past the patience, but asking starts only when `mayPickGoods` agrees.
  expect(post).not.toHaveBeenCalled()
  Object.assign(doc, { partner: { customId: 'c' }, warehouseId: 'w' })
  await vi.advanceTimersByTimeAsync(10)
  await Promise.all(read)
  expect(doc.lines).toMatchObject([{ skuId: 'milk', count: 2 }])
})

// Mixed units meet on one line in the smaller one: 12 + 1 = 13. Its stock is the `realCount` of
// 31, not the 30 available.
test.each([
  ['box by box', ['12', '12'], { unitId: '箱', count: 2 }],
  ['a box, then a single one', ['12', '11'], { unitId: '盒', count: 13, avalidCount: 31 }],
  ['a single one, then a box', ['11', '12'], { unitId: '盒', count: 13, avalidCount: 31 }],
])('goods are set against the books on one line: %s', async (_, codes, line) => {
  expect((await scan(codes, { kind: stocktaking })).lines).toMatchObject([line])
})
