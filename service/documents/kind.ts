import type { Actions, Call } from '../action.ts'
import type { Body } from '../body.ts'
import type { Database, Row } from '../database.ts'
import type { Menu } from '../people/menus.ts'
import type { Where } from '../query.ts'
import type { Tables } from '../tables.ts'

/** A document and a line of it, as the books keep them. */
export type Doc = Tables['Doc']
export type DocLine = Tables['DocLine']

/** A line as it is kept, and as it was sent: with the batch and serial numbers that move with it. */
export interface Line {
  record: DocLine
  sent: Body
}

/** The columns of Doc that hold money and are called otherwise in each kind. */
type Amount = 'goodsAmt' | 'otherFee' | 'discountRate' | 'discountAmt' | 'dueAmt' | 'paidAmt' | 'depositAmt'

/** One movement of a line's goods. */
export interface Move {
  way: 'in' | 'out'
  /** In the second of the document's warehouses: where a transfer brings its goods. */
  there?: true
  /** What flows of goods call this side, where each has a number of its own: 851 leaves, 852 comes in. */
  type?: number
  /** The goods come in at what the line says they cost, not at the average. */
  priced?: true
  /** How much, if not all of the line: 10 were counted and 12 should be there, so 2 leave. In the line's unit. */
  count?: number
}

export interface LineKind {
  list: string
  count: string
  /**
   * What its price and amount are called. A kind without a price knows no money; `amt` may differ by cents from count
   * times price.
   */
  price?: string
  amt?: string
  taxed?: true
  /** It may have no lines: money that a customer leaves here for whatever he will buy. */
  isOptional?: boolean
  /** The field that tells the sides of a two-sided kind apart, 0 or 1. */
  side?: string
  /** Lines that nobody puts a price on, in a kind that has prices: the sources of an assembly. */
  unpriced?: (line: DocLine) => boolean
  /** Lines of that side count against the others: what comes back in an exchange. */
  counted?: (line: DocLine) => 1 | -1
  /** The lists that tell the batches of its lines, if not `sysExpiryDetailList`; or how they are read off a line itself. */
  batches?: string[] | ((sent: Body) => Body | undefined)
  /** Where the serial numbers stand: ids of those that leave or come back, and numbers that are new. */
  serials?: { ids: string; numbers: string }
  /** What happens to the goods of a line; left out, the document moves none. */
  moves?: (line: DocLine) => Move[]
  /** What its lines call the part of them that was turned into bills: 6 of 10 ordered are sold, `turnSaleCount` is 6. */
  turned?: string
  /** What the kind keeps of a line beside, or instead of, what all kinds keep. */
  keeps?: (sent: Body, call: Call, line: DocLine) => Partial<DocLine>
}

/** What a bill asks of the order of the online shop that it is turned from. */
export interface ShopOrders {
  type: number
  /** Says why the order cannot be turned into this bill: "订单已取消". */
  refuse: (call: Call, order: Doc, bill: Doc) => void
  /** What was paid online for the goods that leave with these lines; null where nobody has paid yet. */
  paid: (call: Call, order: Doc, lines: DocLine[]) => number | null
  /** Its bill was made void, so its goods wait again. */
  reopen: (call: Call, orderId: string) => void
}

/**
 * A kind of document: how its fields are called outside, and what it does to stock, money and the partner's balance.
 * Everything else is the same for all of them.
 */
export interface DocumentKind {
  /** Its number, out of `recordTypes.ts`. */
  type: number
  /** The controller of its actions, and what its ids are called: "Sale", "saleId". */
  name: string
  id: string
  code: string
  date: string
  /** The entry under which its rights are granted. */
  right: Menu
  partner?: { table: 'Custom' | 'Supplier'; id: string; name: string; missing: string }
  /** The fields that name its warehouses: where its goods are, or leave, and for two-sided kinds where they come in. */
  warehouses: [] | [string] | [string, string]
  /** How the goods come in anew, so that one can be made void though some of its own have left. */
  writtenAnew?: string
  /** It counts the goods of warehouses that are locked meanwhile for all other kinds. */
  counts?: true
  /** What it brings in is often on the shelf, and counted, before anybody types it. */
  comesBefore?: true
  /** Its goods go from the first of its warehouses to the second, so these differ. */
  isTransfer?: true
  /** Its goods or its money can go from store to store: both sides find it in their lists. */
  crossesStores?: true
  /** Which amounts the kind has, under their own names. */
  amounts: Partial<Record<Amount, string>>
  /**
   * Its prices are what the shop pays for goods, so only who may see purchase prices reads them: 8 for what sells at
   * 10.
   */
  isBought?: true
  /**
   * Its goods go back to where they came from, at the price and the tax of that day. This is the number of the kind by
   * which they came: a sale's for what customers bring back.
   */
  returns?: number
  /** The field that divides its documents: a sale's `saleType` says whether it was wholesale or retail. */
  subType?: string
  /** The number of the pre-orders that are turned into it: a sale's are 200. */
  preOrder?: number
  /** It can be turned from orders of the online shop, too. */
  shopOrders?: ShopOrders
  /** The company's own types for such documents: 1 for goods that come in, 2 for those that leave. */
  storageType?: 1 | 2
  /**
   * Goods may move later than it is saved. A sale says by `outStatus` whether they have left; if not, `BatchOutStorage`
   * sends them out, once: after that it answers `done`.
   */
  stocked?: { field: string; action: string; done: string }
  lines?: LineKind
  /** What its partner owes more by it, or we owe him, and what was paid: he buys for 100 and pays 60. */
  owes?: (doc: Doc) => { arrearsAmt: number; paidAmt: number; discountAmt?: number }
  /** Its goods were paid for before: nothing is due for them now. */
  isPrepaid?: (doc: Doc) => boolean
  /** What else happens when one is posted: a sale earns its customer points. */
  posted?: (call: Call, doc: Doc) => void
  /** What its account gains, or loses below 0. */
  earns?: (doc: Doc) => number
  /** What its header keeps beside what all kinds keep. */
  keeps?: (call: Call) => Row
  /** A saved one can be edited, unless this says why not: "单据已审核". Without it, none of the kind can. */
  replaced?: (doc: Doc, call: Call) => string | false
  /** Goods are sold in combos too, at the prices of these. */
  hasCombos?: true
  /** Somebody approves it, and finds it in his lists though a colleague wrote it. */
  isApproved?: true
  /** Its partner can get it on paper or by a link. There it says 销售单, 应收 100, 实收 60, 本单欠款 40. */
  paper?: { title: string; paid: string; due?: string; open?: string }
  /** What stands in its lists and details beside the fields of all kinds, and by what its lists are narrowed. */
  columns?: string
  asks?: (where: Where, body: Body, db: Database) => void
  /** What it can do beside, or otherwise than, documents of every kind. */
  actions?: Actions
}

/** The partner of a kind that is for customers, or for suppliers. */
export const customer = {
  table: 'Custom',
  id: 'customId',
  name: 'customName',
  missing: '请选择客户',
} as const
export const supplier = {
  table: 'Supplier',
  id: 'supplierId',
  name: 'supplierName',
  missing: '请选择供应商',
} as const
