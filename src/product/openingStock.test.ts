/*
 * Checks that openingRows follows the order of the SKUs, not that of the stored rows.
 */
import { expect, test } from 'vitest'
import { openingRows } from './openingStock'
import type { OpeningStock, Product } from './product'

test('sizes stand in their order, whichever of them were entered first', () => {
  const skus = ['S', 'M', 'L'].map(skuId => ({ skuId }))
  // M has no row yet: openingRows adds one with an empty count.
  const openingStock = ['L', 'S'].map(skuId => ({ skuId, warehouseId: '一号仓', initStock: '5' }))
  const product = { skus, openingStock: openingStock as OpeningStock[] } as Product
  const rows = openingRows(product, { warehouseId: '一号仓', warehouseName: '' })
  expect(rows.map(({ skuId, initStock }) => skuId + initStock)).toEqual(['S5', 'M', 'L5'])
})
