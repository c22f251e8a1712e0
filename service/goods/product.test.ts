import { expect, test } from 'vitest'
import { testCompany } from '../testing.ts'

/** A company that can enter goods; `save` posts a product with what a test leaves out filled in. */
function catalogue() {
  const company = testCompany()
  const { db, ask } = company
  const { classId } = db.one("SELECT classId FROM ClassNode WHERE tree = 'Product'")!
  const [piece, box] = ['个', '箱'].map(unitName => ask<string>('Unit/Save', { unitName }))
  let number = 0
  const save = (fields: object = {}) => {
    number++
    const product = { productCode: `SP${number}`, productName: `商品${number}`, classId, skuOpen: 0 }
    const skuList = [{ skuId: `sku${number}`, specification: '', upStatus: 1 }]
    ask('Product/Save', {
      ...product,
      unitList: [{ unitId: piece, isMain: 1, ratio: 1 }],
      skuList,
      ...fields,
    })
  }
  const list = (filter = {}) => ask('Product/PageQuery', filter).list
  return { ...company, piece, box, save, list }
}

const letters = ['a', 'b', 'c', 'd']

/** Four specifications with the given numbers of values, and one SKU for each combination. */
function crossed(...sizes: number[]) {
  const specList = sizes.map((_, i) => ({ specId: `spec${i}`, specName: `规格${i}` }))
  const specValList = sizes.flatMap((size, i) =>
    Array.from({ length: size }, (_, v) => ({
      specId: `spec${i}`,
      specValId: `${i}-${v}`,
      specValName: `${letters[i]}${v}`,
    })),
  )
  let combinations: number[][] = [[]]
  for (const size of sizes)
    combinations = combinations.flatMap(values => Array.from({ length: size }, (_, v) => [...values, v]))
  const skuId = (values: number[]) => `sku-${values.join('-')}`
  return {
    skuOpen: 1,
    specList,
    specValList,
    skuList: combinations.map((values, i) => ({ skuId: skuId(values), upStatus: 1, salePrice: i + 1 })),
    skuSepcValList: combinations.flatMap(values =>
      values.map((v, i) => ({ skuId: skuId(values), specId: `spec${i}`, specValId: `${i}-${v}` })),
    ),
  }
}

test('a product with 4 specifications and 100 SKUs opens again as it was entered', () => {
  const { ask, save, list } = catalogue()
  const entered = crossed(5, 5, 2, 2)
  save(entered)
  const [row] = list()
  expect(row).toMatchObject({ skuSwitch: 1, salePrice: '1.00~100.00', status: 0 })
  const { productId } = row
  const detail = ask('Product/SpuDetail', { productId })
  expect(detail.sysProductSkuList).toHaveLength(100)
  expect(detail.sysProductSkuList[99]).toMatchObject({ specification: 'a4;b4;c1;d1', salePrice: 100 })
  expect(detail.sysProductSpecList).toEqual(entered.specList)
  expect(detail.sysProductSpecValList).toEqual(entered.specValList)
  expect(detail.sysProductSkuSpecValList).toEqual(entered.skuSepcValList)

  const added = { skuId: 'new', upStatus: 0, salePrice: 7, isNew: 0 }
  const changed = {
    ...detail,
    skuOpen: 1,
    unitList: detail.sysProductUnitList,
    skuList: [...detail.sysProductSkuList.map((sku: object) => ({ ...sku, isNew: 1 })), added],
    specList: [],
    specValList: [{ specId: 'spec0', specValId: 'a-new', specValName: '新', isNew: 0 }],
    skuSepcValList: [
      { skuId: 'new', specId: 'spec0', specValId: 'a-new', isNew: 0 },
      ...[1, 2, 3].map(i => ({ skuId: 'new', specId: `spec${i}`, specValId: `${i}-0`, isNew: 0 })),
    ],
  }
  ask('Product/Update', changed)
  // The reply got lost: the form sends it all once more.
  ask('Product/Update', changed)
  const again = ask('Product/SpuDetail', { productId })
  expect(again.sysProductSkuList.slice(0, 100)).toEqual(detail.sysProductSkuList)
  expect(again.sysProductSkuList).toHaveLength(101)
  expect(again.sysProductSkuList[100]).toMatchObject({ specification: '新;b0;c0;d0', upStatus: 0 })
})

test('goods are refused as a whole when something in them cannot be', () => {
  const { piece, box, save, list } = catalogue()
  const units = (...more: object[]) => ({ unitList: [{ unitId: piece, isMain: 1, barCode: '69' }, ...more] })
  save(units())
  const refused: [object, string][] = [
    [units(), '条形码重复了'],
    [{ productCode: 'SP1' }, '编号已存在'],
    [{ skuList: [{ skuId: 'sku1', upStatus: 1 }] }, '该商品已保存'],
    [units({ unitId: box, ratio: 0 }), '换算率必须大于0'],
    [units({ unitId: piece, ratio: 12 }), '多单位名称不可重复'],
    [units({ unitId: box, ratio: 12, salePrice: '1.2.3' }), '格式不正确'],
    [{ ...units({ unitId: box, ratio: 12 }), isSerial: 1 }, '多单位商品不支持序列号'],
    [crossed(101), '最大支持100个'],
    [{ ...crossed(2), isOpenSkuCode: 1 }, '请录入子商品条码或编码'],
    [{ ...crossed(2), skuSepcValList: [] }, '子商品缺少规格值'],
  ]
  for (const [fields, message] of refused) expect(() => save(fields)).toThrow(message)
  expect(list()).toHaveLength(1)
})

test('a scan finds one SKU by its own code, and asks for the specification otherwise', () => {
  const { ask, save, piece } = catalogue()
  const goods = crossed(2)
  const skuList = goods.skuList.map((sku, i) => ({ ...sku, skuCode: `00${i}` }))
  save({ ...goods, skuList, isOpenSkuCode: 1, productCode: 'T-1' })
  save({ unitList: [{ unitId: piece, barCode: '6901', salePrice: 2.5 }] })
  const scan = (searchKey: string) => ask('Product/SmartMatchSku', { searchKey, maxQuerySize: 1 })
  expect(scan('001')).toMatchObject([{ skuId: 'sku-1', skuCode: '001', salePrice: 2 }])
  expect(scan('T-1')).toMatchObject([{ skuSwitch: 1, skuCode: null }])
  expect(scan('6901')).toMatchObject([{ skuSwitch: 0, skuCode: null, salePrice: 2.5 }])
  expect(scan('690')).toEqual([])
})

test('goods with no SKU on sale count as stopped', () => {
  const { ask, save, list } = catalogue()
  save(crossed(2))
  const [{ productId }] = list({ status: 0 })
  const detail = ask('Product/SpuDetail', { productId })
  const skuList = detail.sysProductSkuList.map((sku: object) => ({ ...sku, isNew: 1, upStatus: 0 }))
  ask('Product/Update', { ...detail, unitList: detail.sysProductUnitList, skuList })
  expect(list({ status: 0 })).toEqual([])
  expect(list({ status: 1 })).toHaveLength(1)
})

test('SKU codes are given out once, and never one that goods already carry', () => {
  const { ask, save, piece } = catalogue()
  save({ unitList: [{ unitId: piece, barCode: '000000002' }] })
  expect(ask('Product/DrawSkuCodes', { count: 2 })).toEqual(['000000001', '000000003'])
  expect(ask('Product/DrawSkuCodes', { count: 1 })).toEqual(['000000004'])
})

test('a company that starts again keeps its goods, unless they are to go too', () => {
  const { db, userId, as, ask, save } = catalogue()
  save({ annexList: [{ skuId: 'sku1', isMainImg: 1, relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' }] })
  const count = (table: string) => db.value(`SELECT count(*) FROM ${table}`)
  const left = () => ['Unit', 'Product', 'ProductSku', 'Annex'].map(count)
  ask('SysReset/Reset', { passWord: 'secret', isRemoveProduct: 0 })
  expect(left()).toEqual([2, 1, 1, 1])
  as(userId)('SysReset/Reset', { passWord: 'secret', isRemoveProduct: 1 })
  expect(left()).toEqual([2, 0, 0, 0])
})
