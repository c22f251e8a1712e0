import { choicePage } from '@/common/page/choice'

/** Pages on which something is chosen for the page below, with what they take along and what they hand over. */

/** Where a customer gets his goods. */
export interface Address {
  addressId: string
  recName: string
  recPhone: string
  recAddress: string
  remark?: string
  /** 1 = deliveries begin with it. */
  isDefault: number
}

declare module '@/common/request/answers' {
  interface Answers {
    URL__CustomAddress_List: Address[]
  }
}

export const selectAddress = choicePage<Address, { customId?: string }>('/pages/other/SelectAddress')

/** Which numbers one line of a document moves. */
export interface WantedSerials {
  skuId: string
  /** Left out, numbers of all warehouses are offered. */
  warehouseId?: string
  /** Ids that the line has already. */
  serialIdArray?: string[]
  /** 1 in stock; 3 for goods that come back. */
  status?: number
  /** Only numbers that went to customers. */
  isSold?: 1
  /** What the goods are known by. */
  codes?: (string | null | undefined)[]
}
/** Serial numbers out of stock, by their ids. */
export const selectSerials = choicePage<string[], { data: WantedSerials }>('/pages/other/sn/SelectSn')

/** Goods that come in on one line. */
export interface NumberedGoods {
  productName: string
  productCode: string
  specification: string | null
  relativePath?: string | null
  /** Numbers that the line has already. */
  serialNoArray?: string[]
  /** Those may all be taken back; a line of a document is taken out instead. */
  mayBeNone?: boolean
}
/** New serial numbers, written down or scanned. */
export const writeSerials = choicePage<string[], { data: NumberedGoods }>('/pages/other/sn/SetSn')

/** A bill on the receipt that settles it; whatever its kind, its fields are called as those of a sale. */
export interface ChosenBill {
  customName: string
  saleCode: string
  saleId: string
  /** What was open when the bill was chosen: the most that can be written off. */
  receive: number
  /** What the receipt writes off, changed there. */
  hxAmount: number
  saleDate: string
}
/** Whose open bills are offered, and those that were chosen before, with the amounts that were changed since. */
export interface WantedBills {
  customId: string
  bills: ChosenBill[]
}
export const selectBills = choicePage<ChosenBill[], { data: WantedBills }>('/pages/common/bill/SelectBill')
