import { expect, test } from 'vitest'
import { changedProductBody, newProductBody } from './body'
import { giveCodes } from './codes'
import { newProduct, newSku } from './product'
import { openProduct, type SavedProduct } from './saved'

test('opening stock is sent with its batch, which ends as many days later as the goods keep', () => {
  const product = newProduct()
  const { skuId } = product.skus[0]!
  const batch = { expiryNo: 'B1', productDate: '2024-01-30', validDayNum: '30' }
  const row = { skuId, initPrice: '2.5', serials: [], batch }
  product.isExpiry = true
  product.openingStock = [
    { ...row, warehouseId: 'held', initStock: '12' },
    { ...row, warehouseId: 'empty', initStock: '0' },
  ]
  const { initStockList, expiryStockList } = newProductBody(product)
  expect(initStockList).toMatchObject([{ skuId, warehouseId: 'held', initStock: 12, initPrice: 2.5 }])
  expect(expiryStockList).toMatchObject([{ skuId, warehouseId: 'held', overdueDate: '2024-02-29' }])
})

test('goods that are opened and saved keep their prices, screws at 0.125 too', () => {
  const unitList = [
    { unitId: '1', unitName: '颗', ratio: 1, salePrice: 0.125, pfPrice: 0.1, lowerPrice: 0, buyPrice: null },
  ]
  const lists = { sysProductSkuList: [], sysProductSpecList: [], sysProductSkuSpecValList: [] }
  const saved = { ...lists, sysProductUnitList: unitList } as object as SavedProduct
  expect(changedProductBody(openProduct(saved)).unitList).toMatchObject([
    { salePrice: 0.125, pfPrice: 0.1, lowerPrice: 0, buyPrice: 0 },
  ])
})

test('codes by rule count up in four digits; printed ones stay', () => {
  const skus = [newSku(), newSku({ skuCode: 'OLD', isSaved: true }), newSku({ skuCode: 'typed' }), newSku()]
  giveCodes(skus, { prefixCode: 'GT00', middleCode: '0520', suffixCode: '9998' })
  expect(skus.map(sku => sku.skuCode)).toEqual(['GT0005209998', 'OLD', 'GT0005209999', 'GT0005200000'])
})
