import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { BusinessType } from '@/common/trade/businessType'
import type { PickerKind } from '@/components/pickers/kind'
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
  /** The company's default customer is there from the start. */
  presetsPartner?: boolean
  /** Customers on credit terms are tested: fully, or without asking whether old debts lock them. */
  credit?: 'full' | 'noLock'
  /** The company's own types for such documents, out of which one is chosen. */
  types?: PickerKind<{ typeId: string; typeName: string }>
  /** Caption of the warehouse that the goods leave or enter. */
  warehouse: string
  /** It can be changed while there are lines, too. */
  warehouseStaysOpen?: boolean
  /** Which of its prices a new line begins with. */
  startPrice: (doc: OpenDocument) => keyof Prices
  /** Which prices a sale begins with: 0 wholesale, 1 retail. */
  saleType?: 0 | 1
  tax?: 'SaleTax' | 'BuyTax'
  settlement?: {
    /** Captions of what is due and what is paid: "应收", "实收". */
    due: string
    paid: string
    /** A discount on the whole bill: rate and amount have a row each, or either one stands in the same row. */
    discount?: 'both' | 'either'
    fee?: boolean
    /** The setting under which the paid amount follows the amount due. */
    follows: 'SalePaid' | 'BuyPay'
  }
  /** Caption of the goods total where nothing is settled: "入库总额". */
  total?: string
  /** Which of its optional fields the company wants on the form; its main account chooses them there. */
  shownFields?: () => Record<string, boolean>
  /** Fields that its form never has. */
  without?: string[]
  /** The buttons that save, the main one last, each with whether the goods move at once. */
  saves: Record<string, boolean>
  /** What its lines are saved with beside goods and amounts: that they are gifts, and what a line discount takes off. */
  lineNotes?: ('giftFlag' | 'discountAmt')[]
  /** What the two ways to pick goods are called once there are some, if otherwise. */
  pickMore?: [scan: string, goods: string]
  /** The cart looks for the customer's last prices when it is opened from the form, too, not only from the pickers. */
  lastPricesFromForm?: boolean
  /** The foot of the goods list: what the way to the cart says of it, and the way back to the document. */
  goods?: { cart: 'prices'; back: string }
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
