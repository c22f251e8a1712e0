import { mostPieces } from '@/common/trade/pieces'
import { listPrices } from '@/common/trade/prices'
import { toNumber } from '@/common/values/numbers'
import { changedOpening } from './openingStock'
import {
  hasSerials,
  hasSkuCodes,
  type OpeningStock,
  type Prices,
  type Product,
  type Sku,
  type Unit,
} from './product'

/** A price, a count or a ratio as one may type it, a price with 元 too; an empty field is 0. */
export const isNumber = (text: string) => /^((\d+\.?\d*|\.\d+)元?)?$/.test(text)

/** A barcode is none of the prices, counts and ratios that one may type. */
export const isTooMany = (text: string) => toNumber(text) > mostPieces

/** A typed figure with the name that the user knows it by, which is also the name of its field. */
type Figure = [name: string, typed: string]

/** What the form says no to, and the field that is marked for it. */
export type Fault = [field: string, text: string]

export const priceFigures = (row: Prices): Figure[] => listPrices.map(({ name, label }) => [label, row[name]])

/** The figures of one SKU, those of its sheet; limits count only while the goods are watched. */
export const skuFigures = (sku: Prices & Pick<Sku, 'lowStock' | 'highStock'>): Figure[] => [
  ...priceFigures(sku),
  ['低库存', sku.lowStock],
  ['高库存', sku.highStock],
]

/** Says which figure cannot be read, and shows what was typed. */
export function wrongFigure(figures: Figure[], owner = ''): Fault | undefined {
  const wrong = figures.find(([, typed]) => !isNumber(typed) || isTooMany(typed))
  if (!wrong) return
  const name = owner + wrong[0]
  if (isNumber(wrong[1])) return [name, `${name}“${wrong[1]}”过大，请核对`]
  return [name, `${name}“${wrong[1]}”不正确，请填写不小于0的数字，如12.50`]
}

/** Prices of goods with several units say whose they are. */
export const ownerOf = (units: Unit[], { unitName }: Unit) => (units.length > 1 ? `${unitName}的` : '')

/** What is wrong with the units; the first one is the main unit, whose ratio is 1. */
export function unitProblem({ units, specs }: Product): Fault | undefined {
  if (units.some(unit => !unit.unitId)) return ['unitId', '请选择单位']
  if (new Set(units.map(unit => unit.unitId)).size < units.length) return ['unitId', '多单位名称不可重复']
  for (const unit of units) {
    const owner = ownerOf(units, unit)
    if (!unit.ratio) return [`${owner}换算率`, '请输入多单位换算倍率']
    const figures: Figure[] = [['换算率', unit.ratio], ...(specs.length ? [] : priceFigures(unit))]
    const wrong = wrongFigure(figures, owner)
    if (wrong) return wrong
    if (toNumber(unit.ratio) === 0) return [`${owner}换算率`, `${owner}换算率必须大于0`]
  }
}

interface StockProblem {
  title: string
  content: string
}

/** Opening stock needs a count and a cost price, and goods with serial numbers one number for each piece. */
export function stockProblem(product: Product): StockProblem | undefined {
  const rows = product.openingStock.map(row => ({
    serials: row.serials.length,
    count: toNumber(row.initStock),
    price: toNumber(row.initPrice),
  }))
  const wrong = product.openingStock.map(stockFigure).find(fault => fault !== undefined)
  if (wrong) return { title: '请修改期初库存', content: wrong[1] }
  const [main] = product.units
  if (!main!.isDecimal && rows.some(({ count }) => !Number.isInteger(count)))
    return {
      title: '期初库存请填写整数',
      content: `单位“${main!.unitName}”不允许小数，请填写整数的库存数量`,
    }
  if (hasSerials(product) && rows.some(({ serials, count }) => serials !== count))
    return {
      title: '序列号未录完整',
      content: '期初库存数量和录入的序列号数量不相等！会导致序列号和库存不匹配，继续录入',
    }
  if (rows.some(({ count, price }) => count && !price))
    return {
      title: '请填写期初成本价',
      content: '部分商品填入期初库存，未填写成本价，会导致利润不准',
    }
  if (rows.some(({ count, price }) => price && !count))
    return {
      title: '请填写期初库存数量',
      content: '部分商品填入期初成本价，未填写库存数量，会导致利润不准',
    }
}

const stockFigure = ({ initStock, initPrice }: OpeningStock) =>
  wrongFigure([
    ['库存数量', initStock],
    ['成本单价', initPrice],
  ])

/**
 * What keeps the goods from being saved, in the order of the form. For what is entered on a page of its own, the row that
 * leads there is marked.
 */
export function productProblem(product: Product, opened?: Product): Fault | undefined {
  const { productName, productCode, classId, isExpiry, validDayNum, units, specs, skus } = product
  if (!productName) return ['productName', '请输入商品名称']
  if (!productCode) return ['productCode', '请输入商品编号']
  if (!classId) return ['classId', '请选择分类']
  const wrongUnit = unitProblem(product)
  if (wrongUnit) return units.length > 1 ? ['unitId', wrongUnit[1]] : wrongUnit
  if (isExpiry && !toNumber(validDayNum)) return ['validDayNum', '请输入保质期天数']
  if (hasSkuCodes(product) && skus.some(sku => !sku.skuCode))
    return ['skus', '已开启一品多码，请录入子商品条码或编码']
  for (const sku of skus) {
    const wrong = wrongFigure(skuFigures(sku), sku.specification && `${sku.specification}的`)
    if (wrong) return specs.length ? ['skus', wrong[1]] : wrong
  }
  // Saved goods may have begun without a cost; that is only asked about while it is changed.
  const wrongStock = (!opened || changedOpening(product, [opened]).length > 0) && stockProblem(product)
  return wrongStock ? ['openingStock', wrongStock.title] : undefined
}
