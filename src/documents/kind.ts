import type { BusinessType } from '@/common/utils/businessType'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { CartTraits } from './cart/traits'
import type { OpenDocument } from './document'
import type { Prices } from './line'
import type { ScanTraits } from './scan/traits'

/** Whether the document may be saved so far; a check that says no has told the user why. */
export type Check = (doc: OpenDocument) => boolean | Promise<boolean>

/** What a kind's fields are called in what is sent and read. Fields that are called the same everywhere are left out. */
export interface WireNames {
  id: string
  code: string
  date: string
  goodsAmt: string
  due?: string
  paid?: string
  /** Whether the goods have moved; kinds without it move them when saved. */
  stocked?: string
  lines: string
  price: string
  count: string
  amt: string
}

/**
 * All that sets one kind of document apart while it is written. The shared pages are drawn from it; what it does not
 * name, the kind does not have.
 */
export interface DocumentKind {
  key: string
  busiType: BusinessType
  title: string
  /** Titles of the pages on which its goods are picked. */
  titles: { goods: string; matrix: string; cart: string }
  /** Goods leave stock: batches and serial numbers are chosen, and the stock is guarded. Or they come in. */
  way: 'out' | 'in'
  names: WireNames
  partner?: 'custom' | 'supplier'
  /** Caption of the warehouse that the goods leave or enter. */
  warehouse: string
  /** Which of its prices a new line begins with. */
  startPrice: (doc: OpenDocument) => keyof Prices
  tax?: 'SaleTax' | 'BuyTax'
  settlement?: {
    /** Captions of what is due and what is paid: "应收", "实收". */
    due: string
    paid: string
    /** Whole-bill discount and fee can be given. */
    discount?: boolean
    fee?: boolean
    /** The setting under which the paid amount follows the amount due. */
    follows: 'SalePaid' | 'BuyPay'
  }
  /** The setting that hides fields of the form, and the fields in the order of its flags. */
  switches?: { setting: string; fields: string[] }
  /** Caption of the button that also moves the goods: "保存并出库". */
  stockNow?: string
  cart: CartTraits
  scan: ScanTraits
  checks: Check[]
  save: string
  /** Pages of the kind, by what they do. */
  routes: {
    goods: string
    matrix: string
    cart: string
    scan: string
    scannedLine: string
    scannedMatrix: string
    list: string
    /** Shown after saving where the company wants it. */
    result?: string
  }
  flag?: RefreshFlag
}
