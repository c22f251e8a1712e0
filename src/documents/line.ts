import Big from 'big.js'
import { computed, reactive } from 'vue'
import type { SkuLocation } from '@/common/request/publicRequest'
import { count } from '@/common/values/filters'
import { decimal, toNumber, type Numeric } from '@/common/values/numbers'
import { UUID } from '@/common/values/uuid'
import { lineCost, type Cost, type KnownLine, type ListPrice, type Terms } from '../../rules/lineCost'

/** What one unit of a SKU costs, by the name of each price. */
export type Prices = Record<ListPrice, Numeric>

/** A batch of goods: chosen by its id when they leave stock, written down when they come in. */
export interface Batch {
  expiryId?: string
  expiryNo: string
  productDate?: string
  validDayNum?: Numeric
  /** What it holds, in the line's unit. */
  avalidCount?: number
}

/**
 * A line of an open document: some units of one SKU. Every kind of document works with these same names; only what is
 * sent to the service and read from it is called otherwise in each. It keeps what is known of its price and what was
 * decided; what it costs follows at once from these, and nobody writes that.
 */
export interface Line extends KnownLine, Readonly<Cost> {
  /** Its own key: one SKU may stand on several lines. */
  readonly id: string
  /** The document whose customer it is priced for. */
  readonly doc?: { readonly terms: Terms }
  productName: string
  productCode: string
  relativePath: string | null
  skuId: string
  specification: string | null
  skuCode?: string | null
  barCode?: string | null
  unitId: string
  unitName: string
  /** Main units in one of this unit. */
  ratio: number
  /** Whether the unit is divided: 1.5 m of cloth, but no half pot. */
  isDecimal: number
  /** What can be had, in this line's unit; null where nobody knows. In a stocktaking, what the books say lies there. */
  avalidCount: Numeric
  /** When the goods were counted last in the document's warehouse, as far as somebody asked. */
  countedAt?: string | null
  /** A bill of such goods was made void after a count, and this one may take its place. */
  mayHaveLeft?: boolean
  count: Numeric
  /** No more than this can be taken, such as what is left of a pre-order. */
  most?: number
  /** All that its price comes from was looked up for this very customer. */
  isPriced: boolean
  /** More of these goods go back than are left of those that came. */
  isBeyond?: boolean
  /** When the customer bought it last. */
  lastPriceTime: string | null
  giftFlag: 0 | 1
  /** The combo that it is a part of, and the tier that gives it. */
  combo: { comboId: string; name: string; giftId: string | null } | null
  isExpiry: number
  isSerial: number
  validDayNum?: Numeric
  batch: Batch | null
  /** Ids of serial numbers that leave, or the numbers that come in; null while nobody was asked. */
  serials: string[] | null
  /** Where the SKU lies in the document's warehouse; undefined until asked. */
  locations?: SkuLocation[]
  locationId: string | null
  locationCode: string | null
  remark: string
  /** Fields that travel as they are, such as the line of the pre-order that it is turned from. */
  sends?: object
}

type Given = Pick<Line, 'productId' | 'productName' | 'skuId' | 'unitId' | 'unitName'> &
  Partial<Omit<Line, 'id' | keyof Cost>>

/** Every line is made here, copies included: one that is spread keeps the price of that moment. */
export function newLine(given: Given): Line {
  const cost = computed(() => lineCost(line, given.doc?.terms ?? {}))
  const line: Line = reactive({
    productCode: '',
    relativePath: null,
    specification: null,
    ratio: 1,
    isDecimal: 1,
    avalidCount: null,
    salePrice: 0,
    pfPrice: 0,
    lowerPrice: 0,
    buyPrice: 0,
    count: 1,
    decided: null,
    decidedTax: null,
    discount: null,
    isPriced: false,
    lastPrice: null,
    lastPriceTime: null,
    giftFlag: 0,
    combo: null,
    isExpiry: 0,
    isSerial: 0,
    batch: null,
    serials: null,
    locationId: null,
    locationCode: null,
    remark: '',
    ...given,
    id: UUID(),
    get price() {
      return cost.value.price
    },
    get fullPrice() {
      return cost.value.fullPrice
    },
    get priceFrom() {
      return cost.value.priceFrom
    },
    get taxRate() {
      return cost.value.taxRate
    },
  })
  return line
}

/** All that is written on a line, so that another one can take it over. */
export const written = ({
  id: _,
  price: _price,
  fullPrice: _full,
  priceFrom: _from,
  taxRate: _tax,
  ...line
}: Line) => line

/** So many units can be taken: no half box of it, but every gram of what is weighed. */
export const wholeUnits = (stock: Numeric | Big, { isDecimal }: Pick<Line, 'isDecimal'>) =>
  decimal(stock)
    .round(isDecimal ? 4 : 0, Big.roundDown)
    .toNumber()

/** "46箱", "12.5kg" */
export const stockText = (line: Pick<Line, 'avalidCount' | 'unitName' | 'isDecimal'>) =>
  `${count(wholeUnits(line.avalidCount, line))}${line.unitName}`

/** Of what was ordered ahead, a bill takes some now and leaves the rest. */
export const isTaken = ({ most, count }: Line) => most === undefined || toNumber(count) > 0

/** Counted, priced and scanned by itself: neither a gift nor part of a combo. */
export const isOrdinary = ({ giftFlag, combo }: Pick<Line, 'giftFlag' | 'combo'>) => !giftFlag && !combo

/**
 * The line that steppers and repeated scans count up: the ordinary one of that SKU and unit. Gifts and other copies
 * keep their own count.
 */
export const ordinaryLine = (lines: Line[], { skuId, unitId }: Pick<Line, 'skuId' | 'unitId'>) =>
  lines.find(line => line.skuId === skuId && line.unitId === unitId && isOrdinary(line))
