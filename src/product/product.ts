import type { Picture } from '@/common/page/pictures'
import { pictureUrl } from '@/common/request/upload'
import type { ListPrices } from '@/common/trade/prices'
import { fixed, sum, toNumber, type Numeric } from '@/common/values/numbers'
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
  ...{ salePrice: '', pfPrice: '', lowerPrice: '', buyPrice: '' },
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
  ...{ salePrice: '', pfPrice: '', lowerPrice: '', buyPrice: '' },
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
  savedCodes: [],
})

/** The goods as the service has them. */
export interface SavedProduct {
  productId: string
  productCode: string
  productName: string
  classId: string
  className: string
  remark: string | null
  isSerial: number
  isExpiry: number
  validDayNum: number | null
  isOpenSkuCode: number
  warningSwitch: number
  sysProductUnitList: (ListPrices & {
    unitId: string
    unitName: string
    isDecimal: number
    ratio: number
    barCode: string | null
    isUsed: number
  })[]
  sysProductSkuList: (ListPrices & {
    skuId: string
    specification: string | null
    skuCode: string | null
    upStatus: 0 | 1
    lowStock: Numeric
    highStock: Numeric
  })[]
  sysProductSpecList: { specId: string; specName: string }[]
  sysProductSpecValList: { specId: string; specValId: string; specValName: string }[]
  sysProductSkuSpecValList: { skuId: string; specId: string; specValId: string }[]
  /** The main pictures come first. */
  sysAnnexList: { detailId: string; relativePath: string; annexName: string }[] | null
}

export function openProduct(saved: SavedProduct): Product {
  const { productId, productCode, productName, classId, className } = saved
  const specs = saved.sysProductSpecList.map(({ specId, specName }) => ({
    specId,
    specName,
    values: saved.sysProductSpecValList
      .filter(value => value.specId === specId)
      .map(({ specValId, specValName }) => ({ specValId, specValName, isSaved: true })),
  }))
  const valueOf = new Map(
    saved.sysProductSkuSpecValList.map(({ skuId, specId, specValId }) => [skuId + specId, specValId]),
  )
  const units = saved.sysProductUnitList.map(unit => ({
    unitId: unit.unitId,
    unitName: unit.unitName,
    isDecimal: unit.isDecimal === 1,
    ratio: String(unit.ratio),
    barCode: unit.barCode ?? '',
    isUsed: unit.isUsed === 1,
    ...pricesOf(unit),
  }))
  const skus = saved.sysProductSkuList.map(sku => ({
    skuId: sku.skuId,
    specValIds: specs.map(({ specId }) => valueOf.get(sku.skuId + specId) ?? ''),
    specification: sku.specification ?? '',
    skuCode: sku.skuCode ?? '',
    upStatus: sku.upStatus,
    lowStock: String(toNumber(sku.lowStock) || ''),
    highStock: String(toNumber(sku.highStock) || ''),
    pictures: (saved.sysAnnexList ?? [])
      .filter(({ detailId }) => detailId === sku.skuId)
      .map(({ annexName, relativePath }) => storedPicture(relativePath, annexName)),
    isSaved: true,
    ...pricesOf(sku),
  }))
  return {
    ...{ productId, productCode, productName, classId, className, specs, units, skus },
    remark: saved.remark ?? '',
    isSerial: saved.isSerial === 1,
    isExpiry: saved.isExpiry === 1,
    validDayNum: String(saved.validDayNum || ''),
    isOpenSkuCode: saved.isOpenSkuCode === 1,
    warningSwitch: saved.warningSwitch === 1,
    openingStock: [],
    savedCodes: [...units.map(({ barCode }) => barCode), ...skus.map(({ skuCode }) => skuCode)],
  }
}

const pricesOf = (row: ListPrices): Prices => ({
  salePrice: fixed(row.salePrice),
  pfPrice: fixed(row.pfPrice),
  lowerPrice: fixed(row.lowerPrice),
  buyPrice: fixed(row.buyPrice),
})

export const storedPicture = (relativePath: string, annexName: string): Picture => ({
  annex: { relativePath, annexName },
  url: pictureUrl(relativePath),
})

/** The goods that a page for units, specifications, SKUs or opening stock works on: those of the nearest page below. */
export function productBelow(): Product {
  const stack = getCurrentPages()
  const below = stack.slice(0, stack.indexOf(thisPage()))
  return (below.findLast(({ state }) => state.product)?.state.product as Product | undefined) ?? newProduct()
}

/** Serial numbers stand for whole pieces of a single unit. */
export const mayHaveSerials = ({ units }: Product) => units.length === 1 && !units[0]!.isDecimal
export const hasSerials = (product: Product) => product.isSerial && mayHaveSerials(product)

export const openingCount = ({ openingStock }: Product) => sum(openingStock.map(({ initStock }) => initStock))
