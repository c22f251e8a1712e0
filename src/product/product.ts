import type { Picture } from '@/common/page/pictures'
import { sum } from '@/common/values/numbers'
import type { ListPrices } from '@/common/trade/prices'
import { UUID } from '@/common/values/uuid'
import type { Batch } from '@/documents/line'
import { getCurrentPages, thisPage } from '@/shell/pages'

export type PriceName = keyof ListPrices
/** Figures stay the texts that were typed until they are sent. */
export type Prices = Record<PriceName, string>

export interface Unit extends Prices {
  unitId: string
  unitName: string
  isDecimal: boolean
  /** Main units in one of this unit. The first unit is the main one. */
  ratio: string
  barCode: string
  /** Stock or documents name it: it can neither be exchanged nor taken away. */
  isUsed: boolean
}

export interface SpecValue {
  specValId: string
  specValName: string
  isSaved: boolean
}

export interface Spec {
  specId: string
  specName: string
  values: SpecValue[]
}

/** Goods without specifications have one SKU, whose prices are those of the units. */
export interface Sku extends Prices {
  skuId: string
  /** One value of each specification, in their order. */
  specValIds: string[]
  specification: string
  skuCode: string
  upStatus: 0 | 1
  lowStock: string
  highStock: string
  /** The first one is the main picture. */
  pictures: Picture[]
  isSaved: boolean
}

/** What a warehouse held of a SKU before the goods were entered, in main units. */
export interface OpeningStock {
  warehouseId: string
  skuId: string
  initStock: string
  initPrice: string
  serials: string[]
  batch: Batch | null
  /** Its pieces lay there before the goods had serial numbers: those entered now don't change how many there are. */
  keepsCount?: boolean
}

/**
 * Goods while they are entered or changed: one reactive state on its own page. The pages for units, specifications,
 * SKUs and opening stock work on this very object, so there is nothing to hand back.
 */
export interface Product {
  /** Empty until the goods are saved. */
  productId: string
  productCode: string
  productName: string
  classId: string
  className: string
  remark: string
  isSerial: boolean
  isExpiry: boolean
  validDayNum: string
  /** Each SKU has a barcode or code of its own. */
  isOpenSkuCode: boolean
  warningSwitch: boolean
  units: Unit[]
  specs: Spec[]
  skus: Sku[]
  openingStock: OpeningStock[]
  /** Where a count says what lies there, whatever the opening stock was. */
  counted: Pick<OpeningStock, 'skuId' | 'warehouseId'>[]
  /** Barcodes and codes that the goods have had so far: they are taken, but by these goods. */
  savedCodes: string[]
}

export const newUnit = (): Unit => ({
  unitId: '',
  unitName: '',
  isDecimal: false,
  ratio: '',
  barCode: '',
  isUsed: false,
  salePrice: '',
  pfPrice: '',
  lowerPrice: '',
  buyPrice: '',
})

export const newSku = (entered: Partial<Sku> = {}): Sku => ({
  skuId: UUID(),
  specValIds: [],
  specification: '',
  skuCode: '',
  upStatus: 1,
  lowStock: '',
  highStock: '',
  pictures: [],
  isSaved: false,
  salePrice: '',
  pfPrice: '',
  lowerPrice: '',
  buyPrice: '',
  ...entered,
})

export const newProduct = (): Product => ({
  productId: '',
  productCode: '',
  productName: '',
  classId: '',
  className: '',
  remark: '',
  isSerial: false,
  isExpiry: false,
  validDayNum: '',
  isOpenSkuCode: false,
  warningSwitch: false,
  units: [{ ...newUnit(), ratio: '1' }],
  specs: [],
  skus: [newSku()],
  openingStock: [],
  counted: [],
  savedCodes: [],
})

/** The goods that a page for units, specifications, SKUs or opening stock works on: those of the nearest page below. */
export function productBelow(): Product {
  const stack = getCurrentPages()
  const below = stack.slice(0, stack.indexOf(thisPage()))
  return (below.findLast(({ state }) => state.product)?.state.product as Product | undefined) ?? newProduct()
}

/**
 * Serial numbers stand for whole pieces of a single unit. New goods lose theirs with another one; saved goods do not
 * without being asked: such a unit is refused.
 */
export const hasSerials = ({ productId, isSerial, units }: Product) =>
  isSerial && (!!productId || (units.length === 1 && !units[0]!.isDecimal))

/** Codes of SKUs are for goods that have several: new goods may lose their specifications again. */
export const hasSkuCodes = ({ isOpenSkuCode, specs }: Product) => isOpenSkuCode && specs.length > 0

export const openingCount = ({ openingStock }: Product) => sum(openingStock.map(({ initStock }) => initStock))
