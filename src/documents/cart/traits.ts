import type { Line } from '../line'
import type { LineAmounts } from '../money'
import type { PriceName } from '../../../rules/lineCost'

/** A row of the line editor. One with a hint is typed in, the others only show what is computed. */
interface Field {
  label: string
  hint?: string
  /** The count is raised and lowered instead of typed. */
  steps?: boolean
}

export interface LineFields {
  price?: Field
  count?: Field
  amt?: Field
  taxRate?: Field
  realAmt?: Field
  remark: Field
}

/** The rows of a line with price and tax, under the names that a kind has for its price and its count. */
export const pricedFields = (price: string, count: string, priceHint = `请填写${price}`): LineFields => ({
  price: { label: price, hint: priceHint },
  count: { label: count },
  amt: { label: '商品金额' },
  taxRate: { label: '税率(%)', hint: '请填写税率' },
  realAmt: { label: '税后金额' },
  remark: { label: '商品备注', hint: '备注' },
})

/**
 * What can be done in the cart, as its button in the pickers says: prices alone, batches and serial numbers too, or
 * just a look.
 */
export type CartButton = 'prices' | 'tracking' | 'look'

/** What sets the cart of one kind apart; its rows of the line editor stand in the order in which they are drawn. */
export interface CartTraits {
  /** What a card says of a line: its name, and a note for each row, above its remark. Empty notes are left out. */
  name: (line: Line) => string
  notes: (line: Line, amounts: LineAmounts, hasLocations: boolean) => (string | false | null)[]
  /** What is wrong with its price: said in red beside it, which is the last note. */
  warns?: (line: Line) => string | false
  /** What the line editor says of it below its name. */
  facts: (line: Line) => (string | false | null)[]
  fields: LineFields
  /** Its keys for batch and serial numbers, where they say what is to be done. */
  keys?: (line: Line) => { batch: string; serials: string }
  /** What stands beside the stepper, in the place of an amount. */
  beside?: (line: Line) => string
  /** A line can be copied: as a gift, or once more. */
  copies?: 'gift' | 'line'
  /** Prices that can be taken over, for all lines or for one. */
  prices?: PriceName[]
  /** What the customer paid last is on offer, and never taken over by itself. */
  offersLastPrice?: true
  /** Lines have a discount of their own where the company wants it. */
  lineDiscount?: boolean
  /** Over the sheet in which a new batch is written down. */
  batchTitle?: string
  /** The production date names the batch, too: "20260501". */
  dateNamesBatch?: true
  /** What stands before the total. */
  total: string
  /** The way back to the document, if not "结算". */
  back?: string
}
