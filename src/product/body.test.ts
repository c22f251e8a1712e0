// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { storage } from '@/shell/storage'
import { changedProductBody, newProductBody } from './body'
import { giveCodes } from './codes'
import { shelfLifeChanged } from './openingStock'
import { newProduct, newSku, type Product } from './product'
import { openProduct, type SavedProduct } from './saved'

// `pricesOf` sends just the prices that `seenPrices` lists for the user, and the tests below
// expect prices in the bodies.
beforeEach(() => storage.set('isAdmin', 1))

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
  // The row without stock is dropped from both lists, and typed text is sent as numbers. 2024 is a
  // leap year, so 30 days after 30 January is 29 February.
  const { initStockList, expiryStockList } = newProductBody(product)
  expect(initStockList).toMatchObject([{ skuId, warehouseId: 'held', initStock: 12, initPrice: 2.5 }])
  expect(expiryStockList).toMatchObject([{ skuId, warehouseId: 'held', overdueDate: '2024-02-29' }])

  // It was a slip: the goods keep for 300 days.
  product.validDayNum = '300'
  // `openingBody` takes the batch's own days before those of the product. The batch was entered
  // with 30, so it has to follow the change, or it would still end in February.
  shelfLifeChanged(product, '30')
  expect(newProductBody(product).expiryStockList).toMatchObject([{ overdueDate: '2024-11-25' }])
})

test('of opened goods only what was changed is sent, screws at 0.125 stay as they are', () => {
  // A price of three decimals would count as changed if opening the goods rounded it.
  const unitList = [
    { unitId: '1', unitName: '颗', ratio: 1, salePrice: 0.125, pfPrice: 0.1, lowerPrice: 0, buyPrice: null },
    { unitId: '2', unitName: '盒', ratio: 100, salePrice: 12 },
  ]
  const saved = {
    productId: 'p',
    productName: '螺丝',
    warningSwitch: 0,
    sysProductUnitList: unitList,
    sysProductSkuList: [{ skuId: 's', specification: 'M3', upStatus: 1, lowStock: 5 }],
    sysAnnexList: [{ detailId: 's', relativePath: '1.png', annexName: '1.png' }],
    sysProductSpecList: [],
    sysProductSkuSpecValList: [],
    sysInitStockList: ['shop', 'store'].map(warehouseId => ({
      skuId: 's',
      warehouseId,
      initStock: 1000,
      initPrice: 0.05,
      serialInitNoArray: [],
    })),
  } as object as SavedProduct
  // The goods are opened twice, so that a change to one copy cannot reach the one it is compared
  // with.
  const sent = (change: (product: Product) => void) => {
    const product = openProduct(saved)
    change(product)
    return changedProductBody(product, openProduct(saved))
  }
  // These lists are sent even when empty; single fields and opening stock appear when they were
  // changed.
  const nothing = { unitList: [], skuList: [], specValList: [], skuSepcValList: [], annexList: [] }
  expect(sent(() => {})).toEqual({ productId: 'p', ...nothing })
  expect(
    sent(product => {
      // The removed unit comes first, with `isDel`. The other goes with its new price and the
      // ratio it had when opened. A SKU that loses its pictures sends `isAnnex` 0 and names those
      // it had, while `annexList` stays empty.
      product.productName = '螺钉'
      product.units[0]!.salePrice = '0.13'
      product.units.pop()
      product.skus[0]!.pictures = []
    }),
  ).toEqual({
    productId: 'p',
    productName: '螺钉',
    ...nothing,
    unitList: [
      { unitId: '2', isDel: 1 },
      { unitId: '1', salePrice: 0.13, before: { ratio: [1] } },
    ],
    skuList: [{ skuId: 's', isAnnex: 0, before: { pictures: ['1.png'] } }],
  })

  // Of the two rows just the second is sent, with its count alone: the cost of 0.05 is as it was,
  // so it is left out.
  const mended = sent(({ openingStock }) => (openingStock[1]!.initStock = '100'))
  expect(mended).toMatchObject({ initStockList: [{ warehouseId: 'store', initStock: 100 }] })
  expect(mended).not.toHaveProperty('initStockList.0.initPrice')

  // It was sent with slips in it, and no answer came: whether these were kept or not, what stood there is to hold.
  const slip = openProduct(saved)
  // The form is back at what was opened, yet it differs from the unanswered one: 0.125 against
  // 125, and 100 against 10. Both old values are therefore sent again. `before.ratio` lists the
  // opened form first, then the unanswered one, hence 100 and 10 for the box.
  slip.units[0]!.salePrice = '125'
  slip.units[1]!.ratio = '10'
  expect(changedProductBody(openProduct(saved), openProduct(saved), [slip])).toEqual({
    productId: 'p',
    ...nothing,
    unitList: [
      { unitId: '1', salePrice: 0.125, before: { ratio: [1, 1] } },
      { unitId: '2', ratio: 100, before: { ratio: [100, 10] } },
    ],
  })
})

test('codes by rule count up in four digits, with the zeros that were typed; printed ones stay', () => {
  const skus = [newSku(), newSku({ skuCode: 'OLD', isSaved: true }), newSku({ skuCode: 'typed' }), newSku()]
  // A saved SKU keeps its code and uses up no number, while a typed code is replaced. After 9999
  // the count goes on at 0000 and leaves the middle part alone.
  giveCodes(skus, { prefixCode: 'GT00', middleCode: '0520', suffixCode: '9998' })
  expect(skus.map(sku => sku.skuCode)).toEqual(['GT0005209998', 'OLD', 'GT0005209999', 'GT0005200000'])
  const bare = [newSku(), newSku()]
  // Three typed digits stay three: 009 is followed by 010.
  giveCodes(bare, { prefixCode: 'GT00', middleCode: '0520', suffixCode: '009' })
  expect(bare.map(sku => sku.skuCode)).toEqual(['GT000520009', 'GT000520010'])
})
