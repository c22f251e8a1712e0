import { decimal, type Numeric } from '@/common/values/numbers'
import { newLine, ordinaryLine, type Line, type Prices } from '../line'
import type { OpenDocument } from '../document'
import { startPrice } from '../prices'

export interface GoodsUnit extends Prices {
  unitId: string
  unitName: string
  /** Main units in one of this unit. */
  ratio: number
  isMain: number
  isDecimal: number
  barCode: string | null
}

/** What every list and look-up of goods tells of a product; its stock is that in the document's warehouse, in main units. */
interface Goods extends Prices {
  productId: string
  productName: string
  productCode: string
  relativePath: string | null
  /** 1: several SKUs, which are counted on a page of their own. */
  skuSwitch: number
  isExpiry: number
  isSerial: number
  validDayNum: number
  unitId: string
  unitName: string
  avalidCount: Numeric
  sysProductUnitList: GoodsUnit[]
}

/** One product as the goods lists show it. */
export interface GoodsRow extends Goods {
  sysProductSkuList: { skuId: string; specification: string | null }[]
}

/** One SKU, with its own stock, code and prices. */
export interface SkuRow extends Goods {
  skuId: string
  specification: string | null
  skuCode?: string | null
}

/** Goods with several units are counted by unit, even when they have several SKUs. */
export const isByMatrix = (row: GoodsRow) => row.skuSwitch === 1 && row.sysProductUnitList.length < 2

/** A price range "10~20" counts as its first price. */
export const firstPrice = (price: Numeric) => String(price ?? '').split('~')[0]!

/** A line of one SKU, counted in one of its units. Goods with several units have a price for each. */
export function lineOfSku(sku: SkuRow, unit: GoodsUnit, doc: OpenDocument): Line {
  const { productId, productName, productCode, relativePath, isExpiry, isSerial, validDayNum } = sku
  const { skuId, specification, skuCode, skuSwitch } = sku
  const { unitId, unitName, ratio, isDecimal } = unit
  // The code of a unit does not tell the SKUs of its goods apart.
  const barCode = skuSwitch === 1 ? null : unit.barCode
  const { salePrice, pfPrice, lowerPrice, buyPrice } = sku.sysProductUnitList.length > 1 ? unit : sku
  return newLine({
    ...{ productId, productName, productCode, relativePath, isExpiry, isSerial, validDayNum },
    ...{ skuId, specification, skuCode, unitId, unitName, ratio, isDecimal, barCode },
    ...startPrice({ salePrice, pfPrice, lowerPrice, buyPrice }, doc),
    avalidCount: decimal(sku.avalidCount).div(ratio).toNumber(),
    taxRate: doc.taxOn ? doc.defaultTaxRate : 0,
  })
}

export const lineOfRow = (row: GoodsRow, unit: GoodsUnit, { lines }: OpenDocument) =>
  ordinaryLine(lines, { skuId: row.sysProductSkuList[0]!.skuId, unitId: unit.unitId })

/** Counts one unit of a product in the document: the first piece makes its line, 0 takes it out. */
export function countUnit(row: GoodsRow, unit: GoodsUnit, doc: OpenDocument, count: number): void {
  countSku({ ...row, ...row.sysProductSkuList[0]! }, unit, doc, count)
  if (doc.kind.guardsStock) shareStock(row, doc)
}

/** Counts one SKU in one of its units on its ordinary line. */
export function countSku(sku: SkuRow, unit: GoodsUnit, doc: OpenDocument, count: number): void {
  const line = ordinaryLine(doc.lines, { skuId: sku.skuId, unitId: unit.unitId })
  if (!count) doc.lines = doc.lines.filter(other => other !== line)
  else if (line) line.count = count
  else doc.lines.push({ ...lineOfSku(sku, unit, doc), count })
}

/**
 * The units of a product draw on one stock: each shows what is left for it once the others have theirs.
 * 30 pieces with 2 pieces and 1 box of 12 counted leave 18 pieces or 2 boxes.
 */
function shareStock(row: GoodsRow, doc: OpenDocument): void {
  const lines = row.sysProductUnitList
    .map(unit => lineOfRow(row, unit, doc))
    .filter(line => line !== undefined)
  const taken = lines.reduce((sum, line) => sum.plus(decimal(line.count).times(line.ratio)), decimal(0))
  const rest = decimal(row.avalidCount).minus(taken)
  for (const line of lines) {
    line.avalidCount = Math.trunc(rest.div(line.ratio).plus(decimal(line.count)).toNumber())
  }
}
