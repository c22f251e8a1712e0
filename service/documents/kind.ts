import type { Row } from '../database.ts'

/** The columns of Doc that hold money and are called otherwise in each kind. */
type Amount = 'goodsAmt' | 'otherFee' | 'discountRate' | 'discountAmt' | 'dueAmt' | 'paidAmt' | 'depositAmt'

/**
 * A kind of document: how its fields are called outside, and what it does to stock, money and the partner's balance.
 * Everything else is the same for all of them.
 */
export interface DocumentKind {
  /** The number of the kind: 201 sale, 700 other stock-in … */
  type: number
  /** The controller of its actions, and what its ids are called: "Sale", "saleId". */
  name: string
  id: string
  code: string
  date: string
  /** The menu code before the action letter: "10002" + "A". */
  right: string
  partner?: { table: 'Custom' | 'Supplier'; id: string; name: string; missing: string }
  /** Which amounts the kind has, under their own names. */
  amounts: Partial<Record<Amount, string>>
  /** What the kind is divided by: `saleType`, `typeId`. */
  subType?: string
  /** The number of the pre-orders that it can be turned from; any other source is an online order. */
  preOrder?: number
  /** The company's own types for such documents: 1 for goods that come in, 2 for those that leave. */
  storageType?: 1 | 2
  /** The flag that tells whether goods have moved; without one they move when the document is saved. */
  stocked?: { field: string; action: string }
  lines: {
    list: string
    count: string
    price?: string
    amt?: string
    /** Goods leave stock or come in. */
    way: 'out' | 'in'
    taxed: boolean
  }
  /** What the partner owes more (or we owe him), and what was paid with the bill. */
  owes?: (doc: Row) => { arrearsAmt: number; paidAmt: number }
  /** What the account gains. */
  earns?: (doc: Row) => number
}

export const sale: DocumentKind = {
  type: 201,
  name: 'Sale',
  id: 'saleId',
  code: 'saleCode',
  date: 'saleDate',
  right: '10002',
  partner: { table: 'Custom', id: 'customId', name: 'customName', missing: '请选择客户' },
  amounts: {
    goodsAmt: 'saleAmt',
    otherFee: 'otherFee',
    discountRate: 'discountRate',
    discountAmt: 'discountAmt',
    dueAmt: 'handleAmt',
    paidAmt: 'receiveAmt',
    depositAmt: 'depositAmt',
  },
  subType: 'saleType',
  preOrder: 200,
  stocked: { field: 'outStatus', action: 'BatchOutStorage' },
  lines: {
    list: 'sysSaleDetailList',
    count: 'saleCount',
    price: 'salePrice',
    amt: 'saleAmt',
    way: 'out',
    taxed: true,
  },
  // A deposit was taken off the balance when it was paid; the sale that uses it up puts it back.
  owes: doc => ({ arrearsAmt: doc.dueAmt + doc.depositAmt, paidAmt: doc.paidAmt }),
  earns: doc => doc.paidAmt,
}

const otherStockIn: DocumentKind = {
  type: 700,
  name: 'Instorage',
  id: 'instorageId',
  code: 'instorageCode',
  date: 'instorageDate',
  right: '30010',
  amounts: { goodsAmt: 'inAmt' },
  subType: 'typeId',
  storageType: 1,
  lines: {
    list: 'sysInstorageDetailList',
    count: 'inCount',
    price: 'inPrice',
    amt: 'inAmt',
    way: 'in',
    taxed: false,
  },
}

export const kinds = [sale, otherStockIn]
