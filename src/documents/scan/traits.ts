import type { CartButton, LineFields } from '../cart/traits'

/** What sets the scan pages of one kind apart. */
export interface ScanTraits {
  /** On that page only SKUs with ticked values are listed, so that goods with many of them stay short. */
  ticksValues?: boolean
  /** The way to the cart, as in the goods list. */
  toCart?: CartButton
  back?: string
  /** The page on which one line is corrected. */
  line: { title: string; fields: LineFields }
}
