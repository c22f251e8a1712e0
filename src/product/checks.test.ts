/*
 * Pins the texts with which productProblem and stockProblem refuse goods, and undefined where they
 * pass. Each table row makes one change to goods that entered has filled in far enough to pass, or
 * gives them one opening row. Both checks stop at the first fault, so rows with two faults also
 * fix their order: without name and code, the name is asked for.
 */
import { expect, test } from 'vitest'
import { productProblem, stockProblem } from './checks'
import { newProduct, newUnit, type Product } from './product'
import { chooseSpecs } from './specs'

function entered(change: (product: Product) => void = () => {}): Product {
  const product = newProduct()
  Object.assign(product, { productName: '汽水', productCode: 'SP1', classId: 'c' })
  Object.assign(product.units[0]!, { unitId: '1', unitName: '瓶' })
  change(product)
  return product
}

/**
 * The given fields come last, so they can replace the ratio of 12 or the unit's id. With two
 * units, the texts name the unit concerned.
 */
const box = (fields: object) => (product: Product) =>
  product.units.push({ ...newUnit(), unitId: '2', unitName: '箱', ratio: '12', ...fields })

const hint = '不正确，请填写不小于0的数字，如12.50'

test.each<[string | undefined, (product: Product) => void]>([
  [undefined, () => {}],
  [undefined, box({})],
  ['请输入商品名称', product => Object.assign(product, { productName: '', productCode: '' })],
  ['请输入商品编号', product => (product.productCode = '')],
  ['请选择分类', product => (product.classId = '')],
  ['请选择单位', product => (product.units[0]!.unitId = '')],
  ['请输入多单位换算倍率', box({ ratio: '' })],
  ['箱的换算率必须大于0', box({ ratio: '0' })],
  ['箱的换算率“6901234567”过大，请核对', box({ ratio: '6901234567' })],
  ['多单位名称不可重复', box({ unitId: '1' })],
  [`箱的批发价“-5”${hint}`, box({ pfPrice: '-5' })],
  [`零售价“1.2.3”${hint}`, product => (product.units[0]!.salePrice = '1.2.3')],
  ['请输入保质期天数', product => (product.isExpiry = true)],
  [
    '已开启一品多码，请录入子商品条码或编码',
    product => {
      chooseSpecs(product, [{ specName: '颜色', values: ['红'] }])
      // Counts only because the goods now have a specification.
      product.isOpenSkuCode = true
    },
  ],
  [
    `红的零售价“免费”${hint}`,
    product => {
      chooseSpecs(product, [{ specName: '颜色', values: ['红'] }])
      product.skus[0]!.salePrice = '免费'
    },
  ],
])('the form says %s', (problem, change) => {
  expect(productProblem(entered(change))?.[1]).toBe(problem)
})

// In the last row 2 pieces face one serial number; that is told before the missing price. A price
// of 0.00 counts as none.
test.each<[string | undefined, string, string, string[]?]>([
  [undefined, '', ''],
  [undefined, '5', '3'],
  ['请填写期初成本价', '5', '0.00'],
  ['请填写期初库存数量', '', '3'],
  ['请修改期初库存', '-5', '3'],
  ['请修改期初库存', '6901234567', '3'],
  ['期初库存请填写整数', '2.5', '3'],
  [undefined, '2', '3', ['a', 'b']],
  ['序列号未录完整', '2', '', ['a']],
])('opening stock: %s for %s pieces at %s', (problem, initStock, initPrice, serials) => {
  const product = entered(({ openingStock }) =>
    openingStock.push({
      warehouseId: 'w',
      skuId: 's',
      initStock,
      initPrice,
      serials: serials ?? [],
      batch: null,
    }),
  )
  product.isSerial = !!serials
  expect(stockProblem(product)?.title).toBe(problem)
})
