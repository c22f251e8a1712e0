/*
 * Checks how counts become document lines, and what stock each line then shows, without opening a
 * page. Each test makes a document of one kind, changes its lines through countUnit or addPieces
 * and compares what is left. The sale keeps a line for each unit, while the stocktaking brings a
 * SKU down to one line in the smaller unit.
 */
import { expect, test, vi } from 'vitest'
import { newDocument } from '../document'
import { sale } from '../kinds/sale'
import { stocktaking } from '../kinds/stocktaking'
import { testLine } from '../testLine'
import { addPieces, countUnit } from './goods'
import type { GoodsRow, GoodsUnit } from './rows'

// A new document asks for settings on tax and payment as it is made; here all of them are off.
vi.mock('@/common/session/settings', () => ({ isOn: () => false, settingValue: () => null }))

const unit = (unitName: string, ratio: number, isDecimal: number) =>
  ({ unitId: unitName, unitName, ratio, isDecimal }) as GoodsUnit

test.each([
  ['weighed goods can be sold to the last gram', 2.345, [['kg', 1, 1, 2.345]], [2.345]],
  [
    'of 30 bottles 2 and a box of 12 are taken',
    30,
    [
      ['瓶', 1, 0, 2],
      ['箱', 12, 0, 1],
    ],
    [18, 2],
  ],
] as const)('%s', (_, avalidCount, counted, left) => {
  const doc = newDocument(sale)
  const sysProductUnitList = counted.map(([name, ratio, isDecimal]) => unit(name, ratio, isDecimal))
  const row = { avalidCount, sysProductUnitList, sysProductSkuList: [{ skuId: 's' }] } as GoodsRow
  // Each call shares the stock out again over the lines there are, so the last one settles the
  // figures: 30 - 2 - 12 leaves 16, which gives 16 + 2 = 18 bottles, and 16 / 12 + 1 = 2.33, cut
  // to 2 boxes.
  counted.forEach(([, , , count], i) => countUnit(row, sysProductUnitList[i]!, doc, count))
  expect(doc.lines.map(line => line.avalidCount)).toEqual(left)
})

const [piece, box] = [unit('瓶', 1, 0), unit('箱', 12, 0)]
// In the count, 2 boxes become 24 bottles before 5 are added, which makes 29; a box that comes
// after 25 bottles adds 12, which makes 37.
test.each([
  ['a bill has a line for each unit', sale, [2, box], [5, piece], ['2箱', '5瓶']],
  ['a count has one, in the smaller unit', stocktaking, [2, box], [5, piece], ['29瓶']],
  ['whatever was counted first', stocktaking, [25, piece], [1, box], ['37瓶']],
  ['who needs fewer takes back as many', sale, [3, piece], [-2, piece], ['1瓶']],
  ['and without a piece the line goes', sale, [3, piece], [-3, piece], []],
] as const)('%s', (_, kind, [before, unitBefore], [more, unitNow], left) => {
  const doc = newDocument(kind)
  doc.lines.push(testLine({ ...unitBefore, count: before }))
  addPieces(testLine({ ...unitNow, count: more }), doc)
  expect(doc.lines.map(({ count, unitName }) => `${count}${unitName}`)).toEqual(left)
})

test('who types a count after a box was scanned means pieces, as the books beside it', () => {
  const doc = newDocument(stocktaking)
  const skuId = 'tape'
  doc.lines.push(testLine({ ...box, skuId, count: 1 }))
  const row = { sysProductUnitList: [piece, box], sysProductSkuList: [{ skuId }] } as GoodsRow
  // The line of 1 box is first turned into 12 bottles, then its count is replaced by 15, not
  // raised by it.
  countUnit(row, piece, doc, 15)
  expect(doc.lines).toMatchObject([{ count: 15, unitName: '瓶', ratio: 1 }])
})
