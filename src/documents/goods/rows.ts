import type { PageResult } from '@/common/request/request'
import type { Numeric } from '@/common/values/numbers'
import type { Prices } from '../line'

export interface GoodsUnit extends Prices {
  unitId: string
  unitName: string
  /** Main units in one of this unit. */
  ratio: number
  isMain: number
  isDecimal: number
  barCode: string | null
}

/**
 * What every list and look-up of goods tells of a product; its stock is that in the document's warehouse, in main
 * units.
 */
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
  sysProductSkuList: { skuId: string; specification: string | null; realCount: number }[]
}

/** One SKU, with its own stock, code and prices. */
export interface SkuRow extends Goods {
  skuId: string
  specification: string | null
  skuCode?: string | null
  /** All that lies there, promised to customers or not. */
  realCount?: number
  /** When it was counted last; told of SKUs that were asked for by their ids. */
  countedAt?: string | null
  /** A bill of such goods was made void after a count, and another one may take its place. */
  mayHaveLeft?: boolean
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_Product_PageQuerySKU: PageResult<SkuRow>
    URL_Product_SmartMatchSku: SkuRow[]
  }
}
