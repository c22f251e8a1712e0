/*
 * Checks what the stock, batch and warning queries answer for goods entered with opening stock.
 * The tests start from `stockroom`, enter products through `Product/Save` as a page would, and
 * read the outcome back through the queries, so a save and its later sums are tested together.
 * Expected figures follow from the counts and prices in the rows passed to `save`.
 */
import { expect, test } from 'vitest'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

/** A company with two warehouses, and a way to enter one product with the stock it already had. */
function stockroom() {
  // The warehouses go straight into the table with the id doubling as code and name, so tests can
  // write `shop` and `store` without looking anything up.
  const company = testCompany()
  const { db, ask, userId } = company
  const { companyId, branchId } = db.one(sql`SELECT companyId, branchId FROM User WHERE userId = ${userId}`)!
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Product'`)!
  for (const warehouseId of ['shop', 'store'])
    db.insert('Warehouse', {
      warehouseId,
      companyId,
      branchId,
      warehouseCode: warehouseId,
      warehouseName: warehouseId,
    })
  const unitId = ask<string>('Unit/Save', { unitName: '个' })
  // Defaults stand first in both spreads, so whatever a test gives wins: a row without
  // `warehouseId` lies in `shop` at 2 each, and `fields` can replace even the whole `skuList`.
  const save = (initStockList: object[], fields = {}) =>
    ask('Product/Save', {
      productCode: 'SP1',
      productName: '牛奶',
      classId,
      unitList: [{ unitId, salePrice: 5 }],
      skuList: [{ skuId: 'sku', upStatus: 1 }],
      initStockList: initStockList.map(row => ({ skuId: 'sku', warehouseId: 'shop', initPrice: 2, ...row })),
      ...fields,
    })
  return { ...company, save }
}

test('opening stock lies in its warehouses at the average of what it cost', () => {
  const { ask, save } = stockroom()
  save([
    { initStock: 10, initPrice: 2 },
    { warehouseId: 'store', initStock: 30, initPrice: 4 },
  ])
  // The cost is weighted by count: (10 × 2 + 30 × 4) / 40 = 3.5.
  expect(ask('Stock/PageQuery').list).toMatchObject([{ realCount: 40, costPrice: 3.5, costAmt: 140 }])
  // The average belongs to the SKU, not to the warehouse: the 10 pieces in `shop` are worth 10 ×
  // 3.5 = 35, though they were entered at 2 each.
  expect(ask('Stock/PageQuery', { warehouseId: 'shop', queryZero: 1 }).list).toMatchObject([
    { avalidCount: 10, inCount: 10, outCount: 0, costAmt: 35 },
  ])
  expect(ask('Stock/QueryTotalByWarehouse')).toEqual([
    { totalCount: 40, totalAmt: 140, totalPfAmt: 0, totalSaleAmt: 200 },
  ])
  expect(ask('Stock/Distributed', { skuId: 'sku' })).toMatchObject([
    { warehouseName: 'shop', realCount: 10 },
    { warehouseName: 'store', realCount: 30 },
  ])
  // The row for `store`, entered second, comes first; it shows its own price of 4 beside the
  // average of 3.5 that holds after it.
  expect(ask('Stock/CostPageQuery', { skuId: 'sku' }).list[0]).toMatchObject({
    busiName: '期初库存',
    busiDate: null,
    inCount: 30,
    inPrice: 4,
    costCount: 40,
    costPrice: 3.5,
  })
  const [{ productId }] = ask('Product/PageQuery').list
  expect(() => ask('Product/Remove', { productId })).toThrow('还有库存')
})

test('thousands of small things are worth what they cost, though the price of one is rounded', () => {
  const { ask, save } = stockroom()
  save([
    { initStock: 10_000, initPrice: 0.01 },
    { warehouseId: 'store', initStock: 20_000, initPrice: 0.02 },
  ])
  // 10,000 × 0.01 + 20,000 × 0.02 = 500, and 500 / 30,000 rounds to 0.0167. Multiplying that
  // rounded price by the count would give 501, so amounts have to come from the unrounded worth.
  expect(ask('Stock/PageQuery').list).toMatchObject([{ costPrice: 0.0167, costAmt: 500 }])
  expect(ask('Stock/QueryTotalByWarehouse')).toMatchObject([{ totalAmt: 500 }])
  expect(ask('Stock/CostPageQuery', { skuId: 'sku' }).list[0]).toMatchObject({ costAmt: 500 })
})

test('every piece with a serial number has its own', () => {
  const { ask, save } = stockroom()
  const serials = (...serialInitNoArray: string[]) =>
    save([{ initStock: 3, serialInitNoArray }], { isSerial: 1 })
  // Three pieces need three numbers. The second attempt has the right count and fails only because
  // A1 comes twice.
  expect(() => serials('A1', 'A2')).toThrow('序列号数量不相等')
  expect(() => serials('A1', 'A2', 'A1')).toThrow('序列号重复')
  serials('A1', 'A2', 'A3')
  // One product in the list also shows that the two refused saves left none behind.
  expect(ask('Product/PageQuery').list).toMatchObject([{ avalidCount: 3 }])
})

test('batches are offered by their expiry, the empty ones last', () => {
  const { ask, save } = stockroom()
  const batch = (warehouseId: string, expiryNo: string, overdueDate: string) => ({
    skuId: 'sku',
    warehouseId,
    expiryNo,
    overdueDate,
  })
  // The batches carry no count of their own; each takes the opening stock of its warehouse, so B2
  // gets 5 and B1 gets 7.
  save([{ initStock: 5 }, { warehouseId: 'store', initStock: 7 }], {
    isExpiry: 1,
    expiryStockList: [batch('shop', 'B2', '2030-05-01'), batch('store', 'B1', '2030-01-01')],
  })
  const numbers = (body = {}) =>
    ask('ExpiryNo/ExpiryList', { skuId: 'sku', ...body }).map((row: { expiryNo: string }) => row.expiryNo)
  // B1 was entered last but expires first.
  expect(numbers()).toEqual(['B1', 'B2'])
  expect(numbers({ stockQueryWarehouseId: 'shop' })).toEqual(['B2'])
  const { list } = ask('ExpiryFlow/PageQueryForStock', { queryZero: 1 })
  expect(list).toMatchObject([
    { expiryNo: 'B1', realCount: 7, productName: '牛奶' },
    { expiryNo: 'B2', realCount: 5 },
  ])
  const flow = ask('ExpiryFlow/ExpiryFlow', { expiryId: list[0].expiryId })
  expect(flow.list).toMatchObject([{ busiName: '期初库存', inCount: 7, winCount: 0 }])
})

test('goods beyond their limits are warned of; a limit of 0 counts only when the page asks for it', () => {
  const { ask, save } = stockroom()
  // The product code doubles as SKU id, and `skuList` is given anew because the default one has no
  // limits.
  const goods = (productCode: string, initStock: number, limits: object, warningSwitch = 1) =>
    save([{ skuId: productCode, initStock }], {
      productCode,
      warningSwitch,
      skuList: [{ skuId: productCode, upStatus: 1, ...limits }],
    })
  goods('few', 2, { lowStock: 3 })
  goods('enough', 3, { lowStock: 3, highStock: 3 })
  goods('many', 9, { lowStock: 3, highStock: 8 })
  goods('unlimited', 9, {})
  goods('unwatched', 9, { highStock: 8 }, 0)
  const codes = (query: string, body = {}) =>
    ask(`StockWarning/${query}`, body).list.map((row: { productCode: string }) => row.productCode)
  // Both comparisons are strict: `enough` has 3 with both limits at 3 and appears in neither list.
  // `unwatched` is over its limit, but its switch is off.
  expect(codes('LowPageQuery')).toEqual(['few'])
  expect(codes('HigherPageQuery')).toEqual(['many'])
  // Goods without an upper limit now count as limited to 0, so `unlimited` (9) and `few` (2) join;
  // `enough` still equals its limit of 3.
  expect(codes('HigherPageQuery', { isHaveEqualValue: 0 })).toEqual(['unlimited', 'many', 'few'])
  expect(ask('StockWarning/LowPageQuery').list).toEqual([
    {
      productName: '牛奶',
      productCode: 'few',
      specification: null,
      unitName: '个',
      avalidCount: 2,
      realCount: 2,
      lowStock: 3,
    },
  ])
})
