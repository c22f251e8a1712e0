import { expect, test, vi } from 'vitest'
import { newDocument } from '../document'
import { sale } from '../kinds/sale'
import { countUnit } from './goods'
import type { GoodsRow, GoodsUnit } from './rows'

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
  counted.forEach(([, , , count], i) => countUnit(row, sysProductUnitList[i]!, doc, count))
  expect(doc.lines.map(line => line.avalidCount)).toEqual(left)
})
