import { fixed, round, toNumber, type Numeric } from '@/common/values/numbers'
import type { ListPrices } from '@/common/trade/prices'
import { storedPicture } from './pictures'
import type { Prices, Product } from './product'

/** The goods as the service has them. */
export interface SavedProduct {
  productId: string
  productCode: string
  productName: string
  classId: string
  className: string
  remark: string | null
  /** 1: several SKUs, which have prices of their own. */
  skuSwitch: number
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
    /** The names of its values joined by ";", in the order of the specifications. */
    specification: string | null
    skuCode: string | null
    upStatus: 0 | 1
    lowStock: Numeric
    highStock: Numeric
    /** What can be had, and what lies there, in the warehouse that was asked for. */
    avalidCount: number
    realCount: number
    /** When it was counted there last, and whether a void bill with such goods may be written anew. */
    countedAt?: string | null
    mayHaveLeft?: boolean
    /** Its main picture among the product's. */
    annexId: string | null
  })[]
  sysProductSpecList: { specId: string; specName: string }[]
  sysProductSpecValList: { specId: string; specValId: string; specValName: string }[]
  sysProductSkuSpecValList: { skuId: string; specId: string; specValId: string }[]
  /** Only for those who may see purchase prices, when it is asked for. */
  sysInitStockList?: {
    skuId: string
    warehouseId: string
    initStock: number
    initPrice: number
    expiryNo: string | null
    productDate: string | null
    validDayNum: number | null
    serialInitNoArray: string[]
  }[]
  /** Where they were counted since: told with the opening stock. */
  countedList?: { skuId: string; warehouseId: string }[]
  /** The main pictures come first. */
  sysAnnexList: { annexId: string; detailId: string; relativePath: string; annexName: string }[] | null
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_Product_SpuDetail: SavedProduct
  }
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
    productId,
    productCode,
    productName,
    classId,
    className,
    specs,
    units,
    skus,
    remark: saved.remark ?? '',
    isSerial: saved.isSerial === 1,
    isExpiry: saved.isExpiry === 1,
    validDayNum: String(saved.validDayNum || ''),
    isOpenSkuCode: saved.isOpenSkuCode === 1,
    warningSwitch: saved.warningSwitch === 1,
    counted: saved.countedList ?? [],
    openingStock: (saved.sysInitStockList ?? []).map(row => ({
      skuId: row.skuId,
      warehouseId: row.warehouseId,
      initStock: String(row.initStock),
      initPrice: priceText(row.initPrice),
      serials: row.serialInitNoArray,
      keepsCount: saved.isSerial !== 1 && row.initStock > 0,
      batch: row.expiryNo
        ? {
            expiryNo: row.expiryNo,
            productDate: row.productDate ?? '',
            validDayNum: String(row.validDayNum ?? ''),
          }
        : null,
    })),
    savedCodes: [...units.map(({ barCode }) => barCode), ...skus.map(({ skuCode }) => skuCode)],
  }
}

const pricesOf = (row: ListPrices): Prices => ({
  salePrice: priceText(row.salePrice),
  pfPrice: priceText(row.pfPrice),
  lowerPrice: priceText(row.lowerPrice),
  buyPrice: priceText(row.buyPrice),
})

/** Screws at 0.125 stay at 0.125 until somebody types another price. */
const priceText = (price: Numeric) => (round(price) === toNumber(price) ? fixed(price) : String(price))
