import type { Action } from '@/common/page/action'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { BusinessType } from '@/common/trade/businessType'
import type { FormField } from '@/common/trade/saleFields'
import type { PickerKind } from '@/components/pickers/kind'
import type { PartnerChoice } from '@/components/pickers/partners'
import type { CartTraits } from './cart/traits'
import type { OpenDocument } from './document'
import type { Prices } from './line'
import type { ScanTraits } from './scan/traits'

/** Whether the document may be saved so far; a check that says no has told the user why. */
export type Check = (doc: OpenDocument) => boolean | Promise<boolean>

/** What the buttons under a form work with. `save` sends, beside the document, what the pressed button alone says. */
export interface Entry {
  doc: OpenDocument
  save: (says?: object) => Promise<void>
}

/**
 * What a kind's fields are called in what is sent and read; what has no name, it does not have. Fields that are called
 * the same everywhere are left out.
 */
export interface WireNames {
  id: string
  code: string
  date: string
  goodsAmt?: string
  due?: string
  paid?: string
  lines: string
  count: string
  price?: string
  amt?: string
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
  partner?: PartnerChoice
  /** The company's default partner is there from the start. */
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
  /** It is sold at wholesale (0) or retail prices (1); this is how it begins. */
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
  /** The goods can be sent to an address of the customer's. */
  delivers?: boolean
  /** Caption of the goods total where nothing is settled: "入库总额". */
  total?: string
  /** Which of its optional fields the company wants on the form; its main account chooses them there. */
  shownFields?: () => Partial<Record<FormField, boolean>>
  /** Fields that its form never has. */
  without?: FormField[]
  /** The buttons under the form, the main one last: `{ text: '保存并出库', run: ({ save }) => save({ outStatus: 1 }) }`. */
  saves: Action<Entry>[]
  /** What its lines are saved with beside goods and amounts: that they are gifts, and what a line discount takes off. */
  lineNotes?: ('giftFlag' | 'discountAmt')[]
  /** What the two ways to pick goods are called once there are some, if otherwise. */
  pickMore?: [scan: string, goods: string]
  /** The cart looks for the customer's last prices when it is opened from the form, too, not only from the pickers. */
  lastPricesFromForm?: boolean
  /** The goods list: whether it knows what customers often buy, what the way to the cart says of it, and the way back. */
  goods?: { favourites?: true; cart?: 'prices'; back?: string }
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
  /** The lists that show it or what it changes, such as the customer's balance; they load again when it was saved. */
  flags: RefreshFlag[]
}
