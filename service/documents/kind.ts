import type { Actions, Call } from '../action.ts'
import type { Body } from '../body.ts'
import type { Database, Row } from '../database.ts'
import type { Menu } from '../people/menus.ts'
import type { Where } from '../query.ts'

/** The columns of Doc that hold money and are called otherwise in each kind. */
type Amount = 'goodsAmt' | 'otherFee' | 'discountRate' | 'discountAmt' | 'dueAmt' | 'paidAmt' | 'depositAmt'

/** One movement of a line's goods. */
export interface Move {
  way: 'in' | 'out'
  /** In the second of the document's warehouses. */
  there?: true
  /** The number of this side, in flows, where both sides of a kind have one. */
  type?: number
  /** The goods come in at what the line says they cost, not at the average. */
  priced?: true
  /** If it is not the line's, in the line's unit. */
  count?: number
}

export interface LineKind {
  list: string
  count: string
  /** Without a price the kind knows no money; without an amount of its own a line is worth count times price. */
  price?: string
  amt?: string
  taxed?: true
  /** There may be none. */
  isOptional?: boolean
  /** The field that tells the sides of a two-sided kind apart, 0 or 1. */
  side?: string
  /** Lines that nobody puts a price on, in a kind that has prices: the sources of an assembly. */
  unpriced?: (line: Row) => boolean
  /** Lines of that side count against the others: what comes back in an exchange. */
  counted?: (line: Row) => 1 | -1
  /** Where the batches of the lines stand, if not in `sysExpiryDetailList`; or on the line itself. */
  batches?: string[] | ((sent: Body) => Body | undefined)
  /** Where the serial numbers stand: ids of those that leave or come back, and numbers that are new. */
  serials?: { ids: string; numbers: string }
  /** What happens to the goods of a line; left out, the document moves none. */
  moves?: (line: Row) => Move[]
  /** Under what name its lines say how much of them was turned into bills. */
  turned?: string
  /** What the kind keeps of a line beside, or instead of, what all kinds keep. */
  keeps?: (sent: Body, call: Call, line: Row) => Row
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
  /** It counts the goods of warehouses that are locked meanwhile for all other kinds. */
  counts?: true
  /** Its goods go from the first of its warehouses to the second, so these differ. */
  isTransfer?: true
  /** Which amounts the kind has, under their own names. */
  amounts: Partial<Record<Amount, string>>
  /** What its goods cost is what the shop pays for them. */
  isBought?: true
  /** What the kind is divided by: `saleType`, `typeId`. */
  subType?: string
  /** The number of the pre-orders that it can be turned from; any other source is an online order. */
  preOrder?: number
  /** It can be turned from orders of the online shop, too. */
  shopOrders?: true
  /** The company's own types for such documents: 1 for goods that come in, 2 for those that leave. */
  storageType?: 1 | 2
  /** The flag that tells whether goods have moved; without one they move when the document is saved. */
  stocked?: { field: string; action: string; done: string }
  lines?: LineKind
  /** What the partner owes more (or we owe him), and what was paid with the document. */
  owes?: (doc: Row) => { arrearsAmt: number; paidAmt: number; discountAmt?: number }
  /** Its goods were paid for before: nothing is due for them now. */
  isPrepaid?: (doc: Row) => boolean
  /**
   * It can be settled against bills of the partner's: a return with what it left unpaid, money with all it is worth, others
   * with what was paid beyond their due.
   */
  settles?: true | 'money' | 'credit'
  /** What comes about with a new one, beside its own entries. */
  posted?: (call: Call, doc: Row) => void
  /** What the account gains. */
  earns?: (doc: Row) => number
  /** What its header keeps beside what all kinds keep. */
  keeps?: (call: Call) => Row
  /** A saved one may be written anew in its place, as long as this does not say why not. */
  replaced?: (doc: Row, call: Call) => string | false
  /** Goods are sold in combos too, at the prices of these. */
  hasCombos?: true
  /** Its lists show a user those that he has to approve as well. */
  isApproved?: true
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
