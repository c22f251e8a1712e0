import type { LineFields } from '../cart/traits'

/** What sets the scan pages of one kind apart. */
export interface ScanTraits {
  /** QR codes are read beside barcodes. */
  qr?: boolean
  /** On that page only SKUs with ticked values are listed, so that goods with many of them stay short. */
  ticksValues?: boolean
  /** The cart is one tap away; what is done there stands on its button. */
  cart?: 'prices' | 'tracking'
  /** The page on which one line is corrected. */
  line: { title: string; fields: LineFields }
}
