/*
 * Puts goods through the program's own requests and checks what lists, details, scans and the
 * stock then tell. Each test begins with `catalogue()`, which gives it a company of its own with
 * two units, and enters goods through `save`, whose defaults a test overrides field by field;
 * `crossed()` builds the variants for it. Within a test the order of calls matters: codes and SKU
 * ids are numbered by the calls of `save`, and later steps build on what earlier ones left in the
 * database. Refusals are matched by a part of their text, so rewording a message breaks the test
 * that expects it.
 */
import { expect, test } from 'vitest'
import { checkBooks } from '../books.ts'
import { raw, sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

/** A company that can enter goods; `save` posts a product with what a test leaves out filled in. */
function catalogue() {
  const company = testCompany()
  const { db, ask } = company
  const { classId } = db.one(sql`SELECT classId FROM ClassNode WHERE tree = 'Product'`)!
  const [piece, box] = ['个', '箱'].map(unitName => ask<string>('Unit/Save', { unitName }))
  // Counted up before the request goes out, so a refused save uses up its number too. The first
  // product of a test is SP1 with `sku1`, the second SP2 with `sku2`, and the tests rely on these
  // names.
  let number = 0
  const save = (fields: object = {}) => {
    number++
    const product = { productCode: `SP${number}`, productName: `商品${number}`, classId, skuOpen: 0 }
    const skuList = [{ skuId: `sku${number}`, specification: '', upStatus: 1 }]
    // `fields` comes last and replaces whole keys: a test that gives its own `unitList` or
    // `skuList` loses the default rows and must name every row that it needs.
    ask('Product/Save', {
      ...product,
      unitList: [{ unitId: piece, isMain: 1, ratio: 1 }],
      skuList,
      ...fields,
    })
  }
  // The goods saved last come first, which is why tests with two products take them apart in the
  // reverse order of saving.
  const list = (filter = {}) => ask('Product/PageQuery', filter).list
  return { ...company, piece, box, save, list }
}

/**
 * One letter for each specification, so `crossed` can take at most four sizes before the value
 * names lose their letter.
 */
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
  // Starts with one empty combination, not with none: `flatMap` over an empty list would give
  // nothing, whatever the sizes.
  let combinations: number[][] = [[]]
  // Each round puts every value of the next specification behind every combination so far, so the
  // last one varies fastest. Sizes 2 and 2 give 0-0, 0-1, 1-0, 1-1.
  for (const size of sizes)
    combinations = combinations.flatMap(values => Array.from({ length: size }, (_, v) => [...values, v]))
  const skuId = (values: number[]) => `sku-${values.join('-')}`
  // The sale price is the place in the list, counted from 1, so a price tells which combination a
  // row belongs to. The key `skuSepcValList` is spelt as the request expects it. It ties each SKU
  // to one value of each specification: 100 SKUs with 4 specifications make 400 rows.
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
  // 5 × 5 × 2 × 2 makes 100 SKUs with the prices 1 to 100, and the list sums them up as a range,
  // written as text with two decimals.
  expect(row).toMatchObject({ skuSwitch: 1, salePrice: '1.00~100.00', status: 0 })
  const { productId } = row
  const detail = ask('Product/SpuDetail', { productId })
  expect(detail.sysProductSkuList).toHaveLength(100)
  // The last combination is 4-4-1-1, and its values are joined with semicolons in the order of the
  // specifications.
  expect(detail.sysProductSkuList[99]).toMatchObject({ specification: 'a4;b4;c1;d1', salePrice: 100 })
  expect(detail.sysProductSpecList).toEqual(entered.specList)
  expect(detail.sysProductSpecValList).toEqual(entered.specValList)
  expect(detail.sysProductSkuSpecValList).toEqual(entered.skuSepcValList)

  // Rows that are sent for the first time carry `isNew: 0` here, and those that are already stored
  // carry 1, the reverse of what the name suggests.
  const added = { skuId: 'new', upStatus: 0, salePrice: 7, isNew: 0 }
  // `specList` is empty and `specValList` names only the new value. The stored ones have to
  // survive that, since the new SKU refers to values of `spec1` to `spec3` which this request does
  // not list.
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
  // Sending it twice must leave 101 SKUs, not 102, and the first 100 exactly as they were read
  // before.
  const again = ask('Product/SpuDetail', { productId })
  expect(again.sysProductSkuList.slice(0, 100)).toEqual(detail.sysProductSkuList)
  expect(again.sysProductSkuList).toHaveLength(101)
  expect(again.sysProductSkuList[100]).toMatchObject({ specification: '新;b0;c0;d0', upStatus: 0 })
})

test('goods are refused as a whole when something in them cannot be', () => {
  const { piece, box, save, list } = catalogue()
  // The piece always carries the code 69, which the first save takes. The rows below that add a
  // second unit therefore repeat it as well, yet expect their own message: those faults have to be
  // noticed before the repeated code is.
  const units = (...more: object[]) => ({ unitList: [{ unitId: piece, isMain: 1, barCode: '69' }, ...more] })
  save(units())
  const refused: [object, string][] = [
    [units(), '条形码重复了'],
    [{ productCode: 'SP1' }, '编号已存在'],
    [{ skuList: [{ skuId: 'sku1', upStatus: 1 }] }, '该商品已保存'],
    [units({ unitId: box, ratio: 0 }), '换算率必须大于0'],
    [units({ unitId: box, ratio: 6901234567892 }), '换算率过大'],
    [{ initStockList: [{ skuId: 'sku1', initStock: 6901234567892 }] }, '期初库存数量过大'],
    [units({ unitId: piece, ratio: 12 }), '多单位名称不可重复'],
    [units({ unitId: box, ratio: 12, salePrice: '1.2.3' }), '格式不正确'],
    [units({ unitId: box, ratio: 12, salePrice: 69012345 }), '价格过大'],
    [{ ...units({ unitId: box, ratio: 12 }), isSerial: 1 }, '多单位商品不支持序列号'],
    [crossed(101), '最大支持100个'],
    [{ ...crossed(2), isOpenSkuCode: 1 }, '请录入子商品条码或编码'],
    [{ ...crossed(2), skuSepcValList: [] }, '子商品缺少规格值'],
  ]
  // Each entry is saved on its own and gets a fresh code and SKU id unless it names one, so that
  // it fails for the reason beside it. The count of 6901234567892 is refused by its size before
  // anybody asks whether `sku1` belongs to these goods. A price of 1.2.3 is not a number, so it
  // passes the size check and fails on its format.
  for (const [fields, message] of refused) expect(() => save(fields)).toThrow(message)
  // Only the goods from the first save are there: a refused request leaves no product behind, not
  // even when the fault lies in its units, variants or opening stock.
  expect(list()).toHaveLength(1)
})

test('a unit that was deleted on another phone is not brought back by a change', () => {
  const { ask, box } = catalogue()
  ask('Unit/Update', { unitId: box, isDel: 1 })
  expect(() => ask('Unit/Update', { unitId: box, unitName: '大箱' })).toThrow('单位不存在或已删除')
})

test('a scan finds one SKU by its own code, and asks for the specification otherwise', () => {
  const { ask, save, piece } = catalogue()
  const goods = crossed(2)
  const skuList = goods.skuList.map((sku, i) => ({ ...sku, skuCode: `00${i}` }))
  save({ ...goods, skuList, isOpenSkuCode: 1, productCode: 'T-1' })
  save({ unitList: [{ unitId: piece, barCode: '6901', salePrice: 2.5 }] })
  // `maxQuerySize: 1` asks for a single answer. Where a code fits several products, such a scan is
  // refused, as the test of the labels shows.
  const scan = (searchKey: string) => ask('Product/SmartMatchSku', { searchKey, maxQuerySize: 1 })
  expect(scan('001')).toMatchObject([{ skuId: 'sku-1', skuCode: '001', salePrice: 2 }])
  // The code of the product fits both of its SKUs, but it comes back as one row without a SKU
  // code. `skuSwitch: 1` tells the caller that the specification has still to be chosen.
  expect(scan('T-1')).toMatchObject([{ skuSwitch: 1, skuCode: null }])
  expect(scan('6901')).toMatchObject([{ skuSwitch: 0, skuCode: null, salePrice: 2.5 }])
  // The beginning of a code is not enough: a scan matches 6901 as a whole or not at all.
  expect(scan('690')).toEqual([])
  // Copied out of a chat.
  save({ unitList: [{ unitId: piece, barCode: '\u202d\u200b6902\u202c' }] })
  // The code was entered with marks for the writing direction and a blank of no width around it.
  // Nobody sees them, and a scanner does not send them, so the bare digits must find it.
  expect(scan('6902')).toHaveLength(1)
})

test('a label scans as what it stands on; where an old one fits others too, the user is asked which', () => {
  const { ask, save, piece } = catalogue()
  const goods = (productCode: string) => save({ productCode, unitList: [{ unitId: piece, barCode: '' }] })
  const labelOf = (searchKey: string) =>
    ask('Product/PageQuerySKU', { searchKey, labels: 1 }).list[0].labelCode
  const scan = (searchKey: string, asked = {}) =>
    ask('Product/SmartMatchSku', { searchKey, ...asked }).map(
      (row: { productCode: string }) => row.productCode,
    )
  goods('A20S')
  // While A20S is the only one of its kind, its label leaves out the letter at the end, and the
  // short code leads back to it.
  expect([labelOf('A20S'), scan('A20')]).toEqual(['A20', ['A20S']])
  goods('A20M')
  // With A20M beside it, A20 would stand for both, so each label now carries the whole code.
  // Labels are worked out from the goods there are, and may change when others are added.
  expect([labelOf('A20S'), labelOf('A20M')]).toEqual(['A20S', 'A20M'])
  // Labels that were printed as A20 are still in use. They find both products, while the whole
  // codes find one each.
  expect([scan('A20S'), scan('A20M'), scan('A20')]).toEqual([['A20S'], ['A20M'], ['A20S', 'A20M']])
  expect(() => scan('A20', { maxQuerySize: 1 })).toThrow('此码有多个商品：商品1 A20S、商品2 A20M')
  goods('S100')
  goods('100')
  // A letter in front counts like one at the end: S100 would shorten to 100, which is the whole
  // code of other goods, so it keeps its letter.
  expect([labelOf('S100'), scan('100'), scan('S100')]).toEqual(['S100', ['100', 'S100'], ['S100']])
})

test('12 digits and the same with a 0 before them are one code, and each code counts its own unit', () => {
  const { ask, save, list, piece, box } = catalogue()
  // The second is the first with a 0 before it, as a 12-digit UPC is written in 13 digits. The
  // third differs from it in the last digit, the check digit, and must find nothing.
  const [short, long, wrong] = ['036000291452', '0036000291452', '0036000291453']
  const units = (barCode: string) => [
    { unitId: piece, barCode: '1', isMain: 1 },
    { unitId: box, ratio: 12, barCode },
  ]
  save({ productCode: 'SP7', unitList: units(short) })
  const scan = (searchKey: string) => ask('Product/SmartMatchSku', { searchKey })
  for (const code of [short, long]) {
    expect(scan(code)).toMatchObject([{ unitId: box }])
    expect(list({ searchKey: code })).toHaveLength(1)
    expect(ask('Product/CheckBarCodeRepeat', { barCode: code })).toBe(true)
    expect(() => save({ productCode: 'SP8', unitList: units(code) })).toThrow('条形码重复了')
  }
  expect([scan(wrong), list({ searchKey: wrong })]).toEqual([[], []])
  // The digits of SP7 alone find the product by its own code, and that counts in the main unit,
  // the piece. Only the code of the box counts in boxes.
  expect(scan('7')).toMatchObject([{ unitId: piece }])
})

test('goods with no SKU on sale count as stopped', () => {
  const { ask, save, list } = catalogue()
  save(crossed(2))
  const [{ productId }] = list({ status: 0 })
  const detail = ask('Product/SpuDetail', { productId })
  // `upStatus: 0` takes a SKU off sale, while for the product `status` 0 means on sale and 1
  // stopped. The two run in opposite directions.
  const skuList = detail.sysProductSkuList.map((sku: object) => ({ ...sku, isNew: 1, upStatus: 0 }))
  ask('Product/Update', { ...detail, unitList: detail.sysProductUnitList, skuList })
  expect(list({ status: 0 })).toEqual([])
  expect(list({ status: 1 })).toHaveLength(1)
  // What is left of them still goes back to the supplier.
  const scan = (asked = {}) =>
    ask('Product/SmartMatchSku', { searchKey: detail.productCode, ...asked }) as object[]
  expect([scan().length, scan({ offSale: 1 }).length]).toEqual([0, 1])
})

test('codes of variants stay while 一品多码 is off: nobody sees them, and they come back with it', () => {
  const { ask, save, list, piece } = catalogue()
  const goods = crossed(2)
  save({
    ...goods,
    skuList: goods.skuList.map((sku, i) => ({ ...sku, skuCode: `00${i}` })),
    isOpenSkuCode: 1,
  })
  const [{ productId }] = list()
  const scan = () => ask('Product/SmartMatchSku', { searchKey: '001' })
  // Only the switch is sent. The codes 000 and 001 are neither sent nor wiped, and for that reason
  // they can come back further down.
  ask('Product/Update', { productId, isOpenSkuCode: 0 })
  expect([scan(), list({ searchKey: '001' }), ask('Product/CheckBarCodeRepeat', { barCode: '001' })]).toEqual(
    [[], [], false],
  )
  ask('Product/Update', { productId, isOpenSkuCode: 1 })
  expect(scan()).toMatchObject([{ skuId: 'sku-1', skuCode: '001' }])

  // While the switch is off, 001 counts as free and other goods may take it. Turning it on again
  // would give one code to two products, so that is the moment when it must be refused.
  ask('Product/Update', { productId, isOpenSkuCode: 0 })
  save({ unitList: [{ unitId: piece, barCode: '001' }] })
  expect(() => ask('Product/Update', { productId, isOpenSkuCode: 1 })).toThrow('条形码重复了：001')
})

test('two people change the same goods: each writes what he changed, and the same new size is one', () => {
  const { ask, save, list, piece, box } = catalogue()
  const annexList = [{ skuId: 'sku-0', isMainImg: 1, relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' }]
  save({ ...crossed(2), annexList })
  const [{ productId }] = list()
  // Both phones give the new value and its SKU ids of their own, so the same size can be
  // recognised only by its name.
  const size = (id: string, specValName: string, salePrice: number) => ({
    productId,
    specValList: [{ specId: 'spec0', specValId: id, specValName, isNew: 0 }],
    skuList: [{ skuId: id, upStatus: 1, salePrice, isNew: 0 }],
    skuSepcValList: [{ skuId: id, specId: 'spec0', specValId: id, isNew: 0 }],
  })
  // The two changes touch the same SKU in different fields, and a field that is left out keeps its
  // value. Price 9 from the first and `upStatus` 0 from the second must both stand at the end.
  ask('Product/Update', { productId, skuList: [{ skuId: 'sku-0', salePrice: 9, isNew: 1 }] })
  ask('Product/Update', {
    productId,
    productName: '衬衫',
    skuList: [{ skuId: 'sku-0', upStatus: 0, isNew: 1 }],
  })
  expect(ask('Product/Update', size('mine', 'XL', 12))).toEqual([])
  // The reply got lost once, so the other phone sends it twice.
  const other = () => ask('Product/Update', size('yours', 'XL', 10))
  // The answer names the values that were there already. The repeated request must give the same
  // answer, or the second phone would not learn that its XL was joined to the other.
  expect([other(), other()]).toEqual([['XL'], ['XL']])
  const detail = ask('Product/SpuDetail', { productId })
  expect(detail).toMatchObject({ productName: '衬衫', sysAnnexList: [{ detailId: 'sku-0' }] })
  expect(detail.sysProductSpecValList).toHaveLength(3)
  // XL costs 12 and not 10, and keeps the id `mine`: what was saved first stands, and the SKU that
  // came later is dropped with its price.
  expect(detail.sysProductSkuList).toMatchObject([
    { skuId: 'sku-0', salePrice: 9, upStatus: 0 },
    { skuId: 'sku-1', salePrice: 2 },
    { skuId: 'mine', specification: 'XL', salePrice: 12 },
  ])

  save({ unitList: [{ unitId: piece, salePrice: 2, buyPrice: 1 }] })
  const [water] = list()
  const change = (fields: object) => ask('Product/Update', { productId: water.productId, ...fields })
  change({ unitList: [{ unitId: box, isMain: 0, ratio: 12, salePrice: 20 }] })
  ask('Product/UpdatePrice', { productId: water.productId, unitList: [{ unitId: piece, salePrice: 3 }] })
  expect(list()[0].sysProductUnitList).toMatchObject([
    { unitId: piece, salePrice: 3, buyPrice: 1 },
    { unitId: box, salePrice: 20 },
  ])
  // Who opened the goods when a box held 12, or when there was none, looks again once that is different.
  const box12 = { unitId: box, before: { ratio: [12] } }
  // `before.ratio` tells what the sender saw when the goods were opened, with 0 for a unit that
  // was not there. If that no longer agrees with what is stored, both paths refuse, since a price
  // meant for a box of 12 would be wrong for one of 24.
  const isLate = (unit: object) => {
    for (const path of ['Update', 'UpdatePrice'])
      expect(() => ask(`Product/${path}`, { productId: water.productId, unitList: [unit] })).toThrow(
        '重新打开',
      )
  }
  isLate({ unitId: box, ratio: 6, before: { ratio: [0] } })
  change({ unitList: [{ ...box12, ratio: 24 }] })
  isLate({ ...box12, salePrice: 22 })
  change({ unitList: [{ unitId: box, isDel: 1 }] })
  isLate({ ...box12, salePrice: 22 })
  expect(list()[0].sysProductUnitList).toHaveLength(1)
})

test('goods that were ordered by the box stay counted in the unit that it was said to hold', () => {
  const { db, ask, save, list, piece, box } = catalogue()
  save({
    unitList: [
      { unitId: piece, isMain: 1 },
      { unitId: box, ratio: 12 },
    ],
  })
  const [{ productId }] = list()
  const pack = ask<string>('Unit/Save', { unitName: '排' })
  // Gives back a function, so that `expect` can call it and catch the refusal; the pair of
  // brackets after the first use runs it at once.
  const countIn = (unitId?: string, former?: string) => () =>
    ask('Product/Update', {
      productId,
      unitList: [
        { unitId: former, isDel: 1 },
        { unitId, isMain: 1 },
      ],
    })
  // Nothing has been ordered yet, so the main unit may still be exchanged.
  countIn(pack, piece)()
  const line = { productId, skuId: 'sku1', productUnitId: box, offerCount: 1 }
  const customId = db.value<string>(sql`SELECT customId FROM Custom`)
  ask('SaleOffer/Save', { customId, sysSaleOfferDetailList: [line] })
  // The order names only the box, not the main unit. It is refused all the same, because the 12
  // that the box holds are counted in the main unit and would become 12 of something else.
  expect(countIn(piece, pack)).toThrow('该商品单位已使用，不可修改')
})

test('variants stand in the order of their values, whichever came first', () => {
  const { ask, save, list } = catalogue()
  save(crossed(2, 1))
  const [{ productId }] = list()
  const add = (spec: number, value: string, ...skus: string[][]) =>
    ask('Product/Update', {
      productId,
      specValList: [{ specId: `spec${spec}`, specValId: value, specValName: value }],
      skuList: skus.map(values => ({ skuId: values.join(), upStatus: 1 })),
      skuSepcValList: skus.flatMap(values =>
        values.map((specValId, i) => ({ skuId: values.join(), specId: `spec${i}`, specValId })),
      ),
    })
  // L comes after a0 and a1, and 红 after b0. In order of entry all SKUs with 红 would stand at the
  // end; sorted by value, each stands beside its neighbour with b0.
  add(0, 'L', ['L', '1-0'])
  add(1, '红', ['0-0', '红'], ['0-1', '红'], ['L', '红'])
  const names = ['a0;b0', 'a0;红', 'a1;b0', 'a1;红', 'L;b0', 'L;红']
  const told = (path: string) => ask(path).list.map((sku: { specification: string }) => sku.specification)
  expect(told('Product/PageQuerySKU')).toEqual(names)
  expect(told('Stock/PageQuery')).toEqual(names)
})

test('goods are found by every word of what was typed, in any order and with any blanks', () => {
  const { ask, save, piece } = catalogue()
  const pan = crossed(2)
  save({
    ...pan,
    productName: '不粘炒锅',
    specValList: pan.specValList.map((value, i) => ({ ...value, specValName: ['28cm', '32cm'][i] })),
  })
  save({ productName: 'HB 铅笔', unitList: [{ unitId: piece, barCode: '6928' }] })
  save({ productName: '红烧牛肉面', skuList: [{ skuId: 'noodles', specification: '5 袋', upStatus: 1 }] })
  const found = (path: string, searchKey: string) =>
    ask(path, { searchKey }).list.map((row: { productName: string }) => row.productName)
  // `undefined` stands for searches that must find nothing. A word has to occur in one piece, so
  // 红牛 does not find 红烧牛肉面. With a blank, 铅笔 may be found in the name and 6928 in the bar code;
  // without it they are not looked for apart. Searches for the pan name a size, since the stock
  // has a row for each SKU and would otherwise show it twice.
  for (const [typed, name] of [
    ['炒锅28', '不粘炒锅'],
    ['32 炒 锅', '不粘炒锅'],
    ['铅笔hb', 'HB 铅笔'],
    ['HB铅笔', 'HB 铅笔'],
    ['铅笔 6928', 'HB 铅笔'],
    ['牛肉面5袋', '红烧牛肉面'],
    ['铅笔6928', undefined],
    ['红牛', undefined],
    ['炒锅30', undefined],
  ] as const)
    for (const path of ['Product/PageQuery', 'Stock/PageQuery'])
      expect(found(path, typed), `${typed} in ${path}`).toEqual(name ? [name] : [])
})

test('serial numbers are turned on only where every piece has one, and their unit stays whole', () => {
  const { db, ask, save, list, piece, box } = catalogue()
  const warehouseId = db.value<string>(sql`SELECT warehouseId FROM Warehouse`)
  const held = (skuId: string, serialInitNoArray?: string[]) => ({
    skuList: [{ skuId, upStatus: 1 }],
    isSerial: serialInitNoArray ? 1 : 0,
    initStockList: [{ skuId, warehouseId, initStock: 2, initPrice: 5, serialInitNoArray }],
  })
  save(held('plain'))
  save(held('watch', ['W1', 'W2']))
  const [watch, plain] = list()
  const turn = ({ productId }: { productId: string }, isSerial: number) =>
    ask('Product/Update', { productId, isSerial })
  expect(() => turn(plain, 1)).toThrow('该商品已有库存，不可开启序列号')
  const numbered = (...numbers: string[]) =>
    ask('Product/Update', { ...held('plain', numbers), productId: plain.productId })
  // Two pieces lie there and one number is given. The count must match exactly, or a piece would
  // be left without a number.
  expect(() => numbered('P1')).toThrow('期初库存数量和录入的序列号数量不相等')
  // A piece that is promised to somebody would leave without its number.
  const { customId } = db.one(sql`SELECT customId FROM Custom`)!
  const line = {
    productId: plain.productId,
    skuId: 'plain',
    productUnitId: piece,
    saleCount: 1,
    salePrice: 9,
  }
  const saleIds = ask('Sale/Save', {
    customId,
    warehouseId,
    outStatus: 0,
    saleType: 0,
    sysSaleDetailList: [line],
  })
  // Both numbers are given now, so only the open sale stands in the way. Once it is written back,
  // the same request goes through.
  expect(() => numbered('P1', 'P2')).toThrow('该商品已有库存，不可开启序列号')
  ask('Sale/WriteBack', { saleIds })
  numbered('P1', 'P2')
  // Turning them off keeps the numbers of what lies there, so every piece still has one when they
  // are turned on again.
  turn(watch, 0)
  turn(watch, 1)

  expect(() => ask('Unit/Update', { unitId: piece, isDecimal: 1 })).toThrow('已有序列号商品使用该单位')
  const units = [{ unitId: box, isMain: 0, ratio: 12 }]
  expect(() => ask('Product/Update', { productId: watch.productId, unitList: units })).toThrow('不支持序列号')
})

test('opening stock that was entered wrongly is mended, with its cost and numbers, but not below what has left since', () => {
  const { db, ask, save, list, piece } = catalogue()
  const { warehouseId, customId } = db.one(sql`SELECT warehouseId, customId FROM Warehouse, Custom`)!
  const held = (skuId: string, initStock: number, initPrice: number, serialInitNoArray?: string[]) => ({
    initStockList: [{ skuId, warehouseId, initStock, initPrice, serialInitNoArray }],
  })
  save({ skuList: [{ skuId: 'sku1', upStatus: 1 }], ...held('sku1', 1000, 50) })
  const [{ productId }] = list()
  const opening = (id = productId) =>
    ask('Product/SpuDetail', { productId: id, initStock: 1 }).sysInitStockList as object[]
  const line = { productId, skuId: 'sku1', productUnitId: piece, saleCount: 7, salePrice: 9 }
  ask('Sale/Save', { customId, warehouseId, outStatus: 1, saleType: 0, sysSaleDetailList: [line] })

  ask('Product/Update', { productId, ...held('sku1', 10, 5) })
  expect(opening()).toMatchObject([{ initStock: 10, initPrice: 5 }])
  // The 7 pieces sold are taken from the mended count: 10 − 7 leaves 3, at 5 each 15. The first
  // cost of 50 must not linger in what is left.
  expect(ask('Stock/PageQuery').list).toMatchObject([{ realCount: 3, costAmt: 15 }])
  // Two people put it right at once: one the cost, the other the count.
  for (const figure of [{ initPrice: 4 }, { initStock: 12 }, { initStock: 10 }, { initPrice: 5 }])
    ask('Product/Update', { productId, initStockList: [{ skuId: 'sku1', warehouseId, ...figure }] })
  expect(opening()).toMatchObject([{ initStock: 10, initPrice: 5 }])
  // 7 have left the warehouse, so 6 cannot have been there at the start.
  expect(() => ask('Product/Update', { productId, ...held('sku1', 6, 5) })).toThrow('少于已出库的数量')

  save({ isSerial: 1, skuList: [{ skuId: 'watch', upStatus: 1 }], ...held('watch', 2, 5, ['W1', 'W2']) })
  const watch = list().find((goods: { productId: string }) => goods.productId !== productId).productId
  // W1 is no longer listed and is forgotten, which is allowed because nothing followed its entry.
  // W2 is known and stays, and only W3 is entered anew.
  ask('Product/Update', { productId: watch, ...held('watch', 2, 5, ['W2', 'W3']) })
  expect(opening(watch)).toMatchObject([{ serialInitNoArray: ['W2', 'W3'] }])
  // With a count of 0 the numbers are cleared even though they are turned off, so W2 is free to be
  // entered again in the next step.
  ask('Product/Update', { productId: watch, isSerial: 0, ...held('watch', 0, 0) })
  ask('Product/Update', { productId: watch, isSerial: 1, ...held('watch', 1, 5, ['W2']) })
  expect(opening(watch)).toMatchObject([{ serialInitNoArray: ['W2'] }])
  expect(checkBooks(db)).toEqual([])
})

test('the dates of a batch are mended where it was entered, until goods of it come in otherwise', () => {
  const { db, ask, save, list, piece } = catalogue()
  const { warehouseId, customId } = db.one(sql`SELECT warehouseId, customId FROM Warehouse, Custom`)!
  const place = { skuId: 'milk', warehouseId }
  const held = (productDate: string, validDayNum: number) => ({
    isExpiry: 1,
    initStockList: [{ ...place, initStock: 9, initPrice: 5 }],
    expiryStockList: [{ ...place, expiryNo: 'B1', productDate, validDayNum }],
  })
  save({ skuList: [{ skuId: 'milk', upStatus: 1 }], ...held('2026-05-01', 30) })
  const [{ productId }] = list()
  const goods = { productId, skuId: 'milk', productUnitId: piece }
  const sold = [{ ...goods, saleCount: 2, salePrice: 9 }]
  ask('Sale/Save', { customId, warehouseId, outStatus: 1, saleType: 0, sysSaleDetailList: sold })
  const mend = (day: string, days: number) => ask('Product/Update', { productId, ...held(day, days) })
  // The sale of 2 does not hinder this: goods that went out took the batch from this entry, so its
  // dates may still be put right.
  mend('2026-05-03', 45)
  const dates = { productDate: '2026-05-03', validDayNum: 45 }
  expect(ask('Product/SpuDetail', { productId, initStock: 1 }).sysInitStockList).toMatchObject([dates])

  ask('Instorage/Save', {
    warehouseId,
    typeId: ask('StorageType/PageQuery', { storageType: 1 }).list[0].typeId,
    sysInstorageDetailList: [{ ...goods, inCount: 1, inPrice: 5, detailId: 'x' }],
    sysExpiryDetailList: [{ detailId: 'x', expiryNo: 'B1', ...dates }],
  })
  // B1 has now come in by another document as well, with the dates as they were mended. Changing
  // them here would change them for those goods too.
  expect(() => mend('2026-05-01', 45)).toThrow('批次B1已存在')
})

test('goods are in the stock as long as they lie there, off sale and even removed', () => {
  const { db, ask, save, list } = catalogue()
  const warehouseId = db.value<string>(sql`SELECT warehouseId FROM Warehouse`)
  const initStockList = [{ skuId: 'sku1', warehouseId, initStock: 10, initPrice: 5 }]
  save({ initStockList })
  const [{ productId }] = list()
  ask('Product/Update', { productId, skuList: [{ skuId: 'sku1', upStatus: 0, isNew: 1 }] })
  const stock = () => ask('Stock/PageQuery').list
  expect(stock()).toMatchObject([{ status: 1, realCount: 10 }])

  // Written straight into the table, since only the mark matters here: 10 pieces at 5 still count
  // as 50 in the list and in the total of the warehouse.
  db.update('Product', { isDel: 1 }, { productId })
  expect(stock()).toMatchObject([{ isDel: 1, costAmt: 50 }])
  expect(ask('Stock/QueryTotalByWarehouse')).toMatchObject([{ totalAmt: 50 }])
})

test('the number offered for new goods is free', () => {
  const { ask, save } = catalogue()
  for (const productCode of ['SP0001', 'SP0002']) save({ productCode })
  expect(ask('Billno/Generator', { busiType: 100 })).toBe('SP0003')
})

test('SKU codes are given out once, and never one that goods already carry', () => {
  const { ask, save, piece } = catalogue()
  save({ unitList: [{ unitId: piece, barCode: '000000002' }] })
  // 000000002 is skipped because a unit already carries it as its bar code. The next draw goes on
  // at 4, although 1 and 3 were not put on any goods.
  expect(ask('Product/DrawSkuCodes', { count: 2 })).toEqual(['000000001', '000000003'])
  expect(ask('Product/DrawSkuCodes', { count: 1 })).toEqual(['000000004'])
})

test('pictures that two people change at the same moment: what one adds and what the other removes both hold', () => {
  const { db, ask, save, list } = catalogue()
  const picture = (name: string) => ({ skuId: 'sku1', relativePath: `karvo/phoneImg/2026/05/01/${name}.jpg` })
  save({ annexList: ['front', 'back'].map(picture) })
  const { productId } = list()[0]
  // What both phones saw when they opened the goods. It is sent along so that a picture which is
  // missing from a list can be told from one that the sender never knew of.
  const before = { pictures: ['front', 'back'].map(name => picture(name).relativePath) }
  const change = (...names: string[]) =>
    ask('Product/Update', {
      productId,
      skuList: [{ skuId: 'sku1', isAnnex: 1, before }],
      annexList: names.map(picture),
    })
  change('front', 'back', 'side')
  // Compared with `before`, this removes `front`. It does not list `side`, but did not see it
  // either, so `side` stays, and `back` moves up to be the main picture.
  change('back')
  expect(db.all(sql`SELECT relativePath, isMainImg FROM Annex ORDER BY sort`)).toEqual([
    { relativePath: picture('back').relativePath, isMainImg: 1 },
    { relativePath: picture('side').relativePath, isMainImg: 0 },
  ])
})

test('a company that starts again keeps its goods, unless they are to go too', () => {
  const { db, userId, as, ask, save } = catalogue()
  save({ annexList: [{ skuId: 'sku1', isMainImg: 1, relativePath: 'karvo/phoneImg/2026/05/01/1.jpg' }] })
  const count = (table: string) => db.value(sql`SELECT count(*) FROM ${raw(table)}`)
  const left = () => ['Unit', 'Product', 'ProductSku', 'Annex'].map(count)
  ask('SysReset/Reset', { passWord: 'secret', isRemoveProduct: 0 })
  // The order is units, products, SKUs, pictures. The two units outlive both resets; with
  // `isRemoveProduct: 1` the other three go together.
  expect(left()).toEqual([2, 1, 1, 1])
  as(userId)('SysReset/Reset', { passWord: 'secret', isRemoveProduct: 1 })
  expect(left()).toEqual([2, 0, 0, 0])
})

test('who may not see purchase prices adds variants and units that cost what the goods cost', () => {
  const { db, ask, as, save, list, piece, box } = catalogue()
  const { skuList, ...specs } = crossed(2)
  save({ ...specs, skuList: skuList.map(sku => ({ ...sku, buyPrice: 12 })) })
  save({ unitList: [{ unitId: piece, isMain: 1, ratio: 1, buyPrice: 1.5 }] })
  const [drink, shirt] = list()
  ask('Product/Update', {
    productId: shirt.productId,
    specValList: [{ specId: 'spec0', specValId: 'new', specValName: '红' }],
    skuList: [{ skuId: 'red', salePrice: 30, upStatus: 1 }],
    skuSepcValList: [{ skuId: 'red', specId: 'spec0', specValId: 'new' }],
  })
  ask('Product/Update', { productId: drink.productId, unitList: [{ unitId: box, ratio: 24, salePrice: 60 }] })
  const detail = (productId: string) => ask('Product/SpuDetail', { productId })
  expect(detail(shirt.productId).sysProductSkuList.at(-1)).toMatchObject({ salePrice: 30, buyPrice: 12 })
  // A box of 24 at 1.5 for the piece costs 36, though the request names no purchase price.
  expect(detail(drink.productId).sysProductUnitList.at(-1)).toMatchObject({ salePrice: 60, buyPrice: 36 })

  // The main unit was chosen wrongly, and is exchanged for another one.
  const bottle = ask<string>('Unit/Save', { unitName: '瓶' })
  ask('Product/Update', {
    productId: drink.productId,
    unitList: [
      { unitId: piece, isDel: 1 },
      { unitId: bottle, isMain: 1, ratio: 1, salePrice: 3 },
    ],
  })
  // The bottle takes over the 1.5 of the piece it replaces, and the box keeps its 36.
  expect(detail(drink.productId).sysProductUnitList).toMatchObject([{ buyPrice: 1.5 }, { buyPrice: 36 }])

  ask('Role/Save', { roleName: '录入员' })
  const [{ roleId }] = ask('Role/PageQuery').list
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '20002', menuValue: '1111111111' }] })
  const account = { type: 2, userName: '李', loginName: 'li', loginPassword: '123456' }
  ask('User/Save', { ...account, roleIds: roleId, pricePerm: '001000000' })
  as(db.value(sql`SELECT userId FROM User WHERE loginName = 'li'`))('Product/Update', {
    productId: drink.productId,
    unitList: [{ unitId: box, ratio: 12, salePrice: 30 }],
  })
  // The box now holds 12, so its cost follows to 12 × 1.5 = 18. Keeping 36 would double the cost
  // of each bottle without telling the user, who cannot see it.
  expect(detail(drink.productId).sysProductUnitList.at(-1)).toMatchObject({ salePrice: 30, buyPrice: 18 })
})
