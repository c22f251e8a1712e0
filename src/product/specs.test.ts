/*
 * Checks how goods get their SKUs from specifications, how later changes treat saved and unsaved
 * SKUs, and where the limits lie. The tests run the real functions on a fresh product and nothing
 * is mocked. The functions change that product in place, so the steps within a test build on one
 * another and their order matters.
 */
import { expect, test } from 'vitest'
import { newProduct, type Product } from './product'
import { addValue, chooseSpecs, crossSkus, removeValue, specsProblem } from './specs'

const size = (...values: string[]) => ({ specName: '尺码', values })
const colour = (...values: string[]) => ({ specName: '颜色', values })
const names = (product: Product) => product.skus.map(sku => sku.specification)

function chosen(...specs: { specName: string; values: string[] }[]): Product {
  const product = newProduct()
  chooseSpecs(product, specs)
  return product
}

/** As it comes back from the service. */
function saved(...specs: { specName: string; values: string[] }[]): Product {
  const product = chosen(...specs)
  // Flags SKUs and values alike, but `crossSkus` looks at the flag of the SKUs alone: flagged ones
  // are kept and stand before new ones.
  for (const row of [...product.skus, ...product.specs.flatMap(({ values }) => values)]) row.isSaved = true
  return product
}

test('goods get a SKU for every combination, the last specification changing fastest', () => {
  const product = chosen(size('S', 'M'), colour('红', '蓝'))
  expect(names(product)).toEqual(['S;红', 'S;蓝', 'M;红', 'M;蓝'])
  // SKU 1 is S;蓝, and `values[i]` picks just that pair: value 0 of the sizes and value 1 of the
  // colours.
  expect(product.skus[1]!.specValIds).toEqual(product.specs.map(({ values }, i) => values[i]!.specValId))
})

test('choosing again keeps what was entered for combinations that stay, and their opening stock', () => {
  const product = newProduct()
  product.units[0]!.salePrice = '10'
  chooseSpecs(product, [colour('红', '蓝')])
  const [red, blue] = product.skus
  expect(red!.salePrice).toBe('10')
  red!.salePrice = '12'
  const stock = { warehouseId: 'w', initStock: '1', initPrice: '1', serials: [], batch: null }
  product.openingStock = [red!, blue!].map(({ skuId }) => ({ ...stock, skuId }))

  // 红 is found again by its name and keeps its id, so its SKU is found too. 蓝 is no longer chosen,
  // and its unsaved SKU goes together with its opening stock.
  chooseSpecs(product, [colour('红', '绿')])
  expect(product.skus[0]!.skuId).toBe(red!.skuId)
  expect(product.openingStock.map(({ skuId }) => skuId)).toEqual([red!.skuId])

  // With a size in front every key has two ids, so no old SKU matches. The old 红 shares its only
  // id with both new combinations, which therefore copy its 12 instead of the main unit's 10.
  chooseSpecs(product, [size('S', 'M'), colour('红')])
  expect(product.skus.map(sku => [sku.specification, sku.salePrice])).toEqual([
    ['S;红', '12'],
    ['M;红', '12'],
  ])

  chooseSpecs(product, [])
  expect(product).toMatchObject({ specs: [], skus: [{ specValIds: [], specification: '' }] })
})

test.each([
  [4, [1, 1, 1, 1], undefined],
  [5, [1, 1, 1, 1, 1], '规格最大支持4种'],
  [100, [10, 10], undefined],
  [101, [101], '多规格商品最大支持100个'],
  [125, [5, 5, 5], '多规格商品最大支持100个'],
])('%i combinations or specifications', (_, counts, problem) => {
  // Five specifications of one value make a single combination, so only their number can refuse
  // them; 5×5×5 fails by the product, 125.
  const specs = counts.map((count, i) => ({
    specName: `${i}`,
    values: Array.from({ length: count }, String),
  }))
  expect(specsProblem(specs)?.title).toBe(problem)
})

test('saved goods take new values in any specification; a value taken back leaves the others alone', () => {
  const product = saved(size('S', 'M'), colour('红'))
  // Both stay usable throughout, as adding and removing values changes these same objects.
  const [sizes, colours] = product.specs
  const old = product.skus.map(({ skuId }) => skuId)
  expect(addValue(product, sizes!, 'L')).toBeUndefined()
  // SKU 2 is L;红, still unsaved: its price has to outlast the next two changes.
  product.skus[2]!.salePrice = '9'
  expect(addValue(product, colours!, '蓝')).toBeUndefined()
  expect(names(product)).toEqual(['S;红', 'M;红', 'S;蓝', 'M;蓝', 'L;红', 'L;蓝'])

  removeValue(product, colours!, colours!.values[1]!)
  expect(names(product)).toEqual(['S;红', 'M;红', 'L;红'])
  expect(product.skus.slice(0, 2).map(({ skuId }) => skuId)).toEqual(old)
  expect(product.skus[2]!.salePrice).toBe('9')
})

test('a new variant of saved goods costs what the most similar one costs', () => {
  const product = saved(size('S', 'M'), colour('红', '蓝'))
  // With a `productId` the most similar SKU gives the prices even if it shares only some of the
  // values; without one they would come from the main unit here.
  product.productId = 'shirt'
  // The prices run 10 to 13. S;红 and S;蓝 are equally like S;绿, and the stable sort leaves S;红
  // first, hence 10; M;绿 gets 12 from M;红 likewise.
  product.skus.forEach((sku, i) => (sku.salePrice = String(10 + i)))
  expect(addValue(product, product.specs[1]!, '绿')).toBeUndefined()
  expect(product.skus.slice(4).map(sku => [sku.specification, sku.salePrice])).toEqual([
    ['S;绿', '10'],
    ['M;绿', '12'],
  ])
})

test('a combination that two people left out, one adding the colour and one the size, is made up for', () => {
  const product = saved(size('S', 'L'), colour('红', '绿'))
  // L;绿 is gone though both its values remain; crossing again makes it anew, unsaved and at the
  // end.
  product.skus.pop()
  crossSkus(product)
  expect(names(product)).toEqual(['S;红', 'S;绿', 'L;红', 'L;绿'])
  expect(product.skus.map(({ isSaved }) => isSaved)).toEqual([true, true, true, false])
})

test('a value is refused when it has no name, is there already or the goods have 100 SKUs', () => {
  // 33 sizes in 3 colours make 99 SKUs, one below the limit.
  const product = saved(size(...Array.from({ length: 33 }, String)), colour('红', '蓝', '绿'))
  const [sizes, colours] = product.specs
  expect(addValue(product, sizes!, '')).toBe('请输入属性名称')
  // Names are compared across all specifications, so a colour's name is refused as a size too.
  expect(addValue(product, sizes!, '红')).toBe('属性值重复！')
  // The count is checked before the value is added: 99 passes and becomes 33×4 = 132, after which
  // XL is refused.
  expect(addValue(product, colours!, '黑')).toBeUndefined()
  expect(addValue(product, sizes!, 'XL')).toBe('子商品数量超出范围，不可继续添加商品')
  expect(product.skus).toHaveLength(132)
})
