/*
 * Saved records become settings, and a SKU with these settings becomes a number of copies and a
 * label. The tests cover what happens when values are missing, empty, zero or negative.
 */
import { expect, test } from 'vitest'
import { labelOf, labelSettings, usualCopies } from './labels'

const sku = {
  skuId: 's',
  labelCode: '1',
  productName: '水',
  specification: null,
  skuCode: null,
  salePrice: 2.5,
  pfPrice: null,
  avalidCount: 12,
  sysProductUnitList: [
    { isMain: 0, barCode: '222', unitName: '箱' },
    { isMain: 1, barCode: '111', unitName: '瓶' },
  ],
}
const saved = (settings: object) =>
  labelSettings(Object.entries(settings).map(([code, value]) => ({ code, value })))

test('labels are set up once there is a kind of barcode', () => {
  expect(saved({})).toBeUndefined()
  // An empty gap counts as 0, and keys that were never saved stay absent.
  expect(saved({ size: '40*30', barCode: '1', gap: '', copies: '3' })).toEqual({
    width: 40,
    height: 30,
    barCode: 1,
    gap: 0,
    copies: 3,
  })
})

// Less than one copy is raised to 1, be it from stock or from the setting.
test.each([
  ['按库存量', 12, 12],
  ['按库存量', -3, 1],
  ['3', 12, 3],
  ['0', 12, 1],
])('with copies "%s" and %i in stock a label starts with %i', (copies, avalidCount, count) => {
  expect(usualCopies({ ...sku, avalidCount }, saved({ barCode: '0', copies }))).toBe(count)
})

// The main unit stands second, so its flag decides and not the order; the missing wholesale price
// takes the retail one.
test("a SKU's own code goes before the barcode of its main unit", () => {
  expect(labelOf(sku, 2)).toMatchObject({
    barCode: '111',
    unitName: '瓶',
    salePrice: '2.50',
    pfPrice: '2.50',
  })
  expect(labelOf({ ...sku, skuCode: '333' }, 1).barCode).toBe('333')
})
