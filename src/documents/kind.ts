import type { Action } from '@/common/page/action'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { BusinessType } from '@/common/trade/businessType'
import type { FormField } from '@/common/trade/saleFields'
import type { $appUrl } from '@/common/request/appUrl'
import type { Numeric } from '@/common/values/numbers'
import type { PickerKind } from '@/components/pickers/kind'
import type { PartnerChoice } from '@/components/pickers/partners'
import type { Warehouse } from '@/components/pickers/warehouses'
import type { CartButton, CartTraits } from './cart/traits'
import type { OpenDocument } from './document'
import type { Line, Prices } from './line'
import type { ScanTraits } from './scan/traits'

/**
 * Whether the document may be saved so far; a check that says no has told the user why. Documents with two sides bring
 * the `other` one along.
 */
export type Check = (doc: OpenDocument, other?: OpenDocument) => boolean | Promise<boolean>

/** What the buttons under a form work with. */
export interface Entry {
  doc: OpenDocument
  /** Sends, beside the document, what the pressed button alone says; `then` is done before the page is left. */
  save: (says?: object, then?: (id: string) => unknown) => Promise<void>
}

/**
 * What a kind's fields are called in what is sent and read; what has no name, it does not have. Fields that are called
 * the same everywhere are left out.
 */
export interface WireNames {
  id: string
  /** What one is named by when it is changed, if not by a plural: `saleIds`. */
  ids?: string
  code: string
  date: string
  goodsAmt?: string
  due?: string
  paid?: string
  /** The deposit that a bill uses up. */
  deposit?: string
  lines: string
  /** The list of batches beside the lines; where two sides are saved together, each has its own. */
  batches?: string
  /** What the count is called in that list, if otherwise than on a line. */
  batchCount?: string
  count: string
  price?: string
  amt?: string
}

/** A warehouse that the document names. Goods are looked up in the first one; a transfer brings them `to` the other. */
export interface WarehouseField {
  caption: string
  /** What it is called in what is sent. */
  field: string
  to?: true
  /** Which warehouses are offered, and what the document begins with, if not as in most documents. */
  picker?: PickerKind<Warehouse>
  /** It can still be changed when there are lines: an order's goods may leave from wherever they lie. */
  staysOpen?: boolean
  /** It can never be changed: a stocktaking that is taken up again counts where it began. */
  isFixed?: true
}

/** How a document deals with batches and serial numbers; see `leaving` and `arriving`. */
export interface Tracking {
  /** Batches are chosen out of those in stock, or written down. */
  batch: 'chosen' | 'entered'
  /** Serial numbers are chosen out of those in stock or of those sold, or written down. */
  serials: (line: Line) => 'stocked' | 'sold' | 'entered'
  /** How many numbers a line needs where that is not its count; its count then does not follow them either. */
  pieces?: (line: Line) => number
  /** Lines whose missing numbers are told apart: of goods that were found first, then of lost ones. */
  groups?: [name: string, has: (line: Line) => boolean][]
  /** Nobody may know yet in the cart which pieces leave: the form asks. */
  mayWait?: true
  /** What a line sends of them, where they do not travel as in most documents. */
  sends?: (line: Line) => object
}

/** The money of a bill. What has no caption is not asked for: a transfer has only a fee and its account. */
export interface SettlementTraits {
  /** What is due and what is paid: "应收", "实收". */
  due?: string
  paid?: string
  paidHint?: string
  /** Nothing typed is nothing paid; elsewhere somebody has to say so. A deposit is never more than what is due. */
  paidAs?: 'optional' | 'deposit'
  /** A discount on the whole bill: rate and amount have a row each, or either one stands in the same row. */
  discount?: 'both' | 'either'
  fee?: true
  invoice?: true
  /** The setting under which the paid amount follows the amount due; without it, it does once it is filled in with a tap. */
  follows?: 'SalePaid' | 'BuyPay'
  /** The form doesn't show what stays open, so that everybody's rest is asked about, not the walk-in customer's alone. */
  asksForRest?: true
  /** How the sums come about. */
  explained: string[]
  /** What is owed in the end; `arrears` is what this bill leaves open. Fields that the company hides are left out. */
  owed?: (doc: OpenDocument, arrears: number) => Owed[]
}

export interface Owed {
  caption: string
  amount: Numeric
  /** In the colour of debts. */
  isOpen?: boolean
  field?: FormField
}

/**
 * All that sets one kind of document apart while it is written. The shared pages are drawn from it; what it does not
 * name, the kind does not have.
 */
export interface DocumentKind {
  /** Documents that share their pickers, carts and scan pages have the same key. */
  key: string
  busiType: BusinessType
  title: string
  /** Titles of the pages on which its goods are picked. */
  titles: { goods: string; matrix: string; cart: string; scannedMatrix?: string }
  /** What its form calls the way to the picked goods, and their sums, if not as most do. */
  picked?: { edit?: string; amount?: string; count?: string }
  /** No line may take more than there is, unless the company sells beyond its stock. */
  guardsStock?: true
  /**
   * Only what is on sale is offered: SKU by SKU, or all SKUs of goods that are still sold. Everywhere else goods off sale
   * are at hand, too: they go back, move or are counted.
   */
  onSale?: 'skus' | 'goods'
  /**
   * Its goods are counted against the books: a line sets what lies there (`count`) against what should (`avalidCount`),
   * none at all included, and there is one line of a SKU.
   */
  counts?: true
  tracking?: Tracking
  /** Without a name for the price, no page shows what the goods cost. */
  names: WireNames
  partner?: PartnerChoice
  /** The company's default partner is there from the start. */
  presetsPartner?: boolean
  /** It begins as a copy of a saved one; the next bill that is written in its place is an ordinary one again. */
  copies?: DocumentKind
  /** It is turned from an order: its customer stays, and neither wholesale nor retail changes what was agreed. */
  isAgreed?: boolean
  /** Customers on credit terms are tested: fully, or without asking whether old debts lock them. */
  credit?: 'full' | 'noLock'
  /** The company's own types for such documents, out of which one is chosen. */
  types?: PickerKind<{ typeId: string; typeName: string }>
  warehouses: WarehouseField[]
  /** What else must be right before goods are picked. */
  mayPick?: Check
  /** Which of its prices a new line begins with; without one, lines have no value at all. */
  startPrice?: (doc: OpenDocument) => keyof Prices
  /** Its goods go back to where they came from. This tells what was paid for them, and at which tax. */
  returns?: typeof $appUrl.URL_CustomSkuprice_List
  /** The goods come from a customer, who is paid for them. */
  refunds?: true
  /** It is sold at wholesale (0) or retail prices (1); this is how it begins. */
  saleType?: 0 | 1
  /** Its goods were sold before: whether they have wholesale or retail prices follows from the customer's last sale. */
  asSoldLast?: true
  tax?: 'SaleTax' | 'BuyTax'
  settlement?: SettlementTraits
  /** The goods can be sent to an address of the customer's; a copied one is taken as it stands. */
  delivers?: boolean | 'copied'
  /** Caption of the goods total where nothing is settled: "入库总额". */
  total?: string
  /** Which of its optional fields the company wants on the form; its main account chooses them there. */
  shownFields?: () => Partial<Record<FormField, boolean>>
  /** Fields that its form never has. */
  without?: FormField[]
  /** How the work is done, behind a question mark in the title bar. */
  help?: string[]
  /** The buttons under the form, the main one last: `{ text: '保存并出库', run: ({ save }) => save({ outStatus: 1 }) }`. */
  saves: Action<Entry>[]
  /** What it alone is saved with, and each of its lines. */
  sends?: (doc: OpenDocument, other?: OpenDocument) => object
  lineSends?: (line: Line) => object
  /** What the two ways to pick goods are called once there are some, if otherwise. */
  pickMore?: [scan: string, goods: string]
  /** Goods are offered in combos, too, while it is first written. */
  combos?: true
  /**
   * The goods list: whether it knows what customers often buy, and offers the warehouse whose stock it shows; the way to
   * the cart and the way back.
   */
  goods: { favourites?: true; choosesStock?: true; toCart?: CartButton; back?: string }
  cart: CartTraits
  scan: ScanTraits
  /**
   * What it alone asks before it is saved: before all else, and once its goods and its money stand. What it has is tested
   * as in every kind; see `mayBeSaved`.
   */
  asksFirst?: Check[]
  checks?: Check[]
  save: string
  /** What others may have changed of what it begins with is read anew, once it was refused. */
  readAnew?: (doc: OpenDocument) => Promise<void>
  /** Where saving leads, if not to the result page or the list: an edited document goes back to the saved one. */
  leaves?: (id: string) => unknown
  /** Pages of the kind, by what they do. */
  routes: {
    goods: string
    /** Specifications are counted on a page of their own, or else in a sheet over the goods list. */
    matrix?: string
    cart: string
    scan: string
    scannedLine: string
    scannedMatrix: string
    /** The form, where a cart comes first: goods turned from a pre-order are chosen before the rest is written. */
    form?: string
    list: string
    /** Shown after saving where the company wants it. */
    result?: string
  }
  /** The lists that show it or what it changes, such as the customer's balance; they load again when it was saved. */
  flags: RefreshFlag[]
}
