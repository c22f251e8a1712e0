import { documentFrom } from '@/documents/copy'
import type { DocumentKind } from '@/documents/kind'
import { purchase } from '.'
import type { SavedPurchase } from './detail'

/** A new purchase that begins as a saved one: the same goods again, with batches of their own. */
const purchaseCopy: DocumentKind = {
  ...purchase,
  copies: purchase,
  warehouses: purchase.warehouses.map(warehouse => ({ ...warehouse, staysOpen: true })),
  settlement: { ...purchase.settlement!, paidAs: undefined },
}

export const copyPurchase = (saved: SavedPurchase) =>
  documentFrom(purchaseCopy, saved, { copiedId: saved.buyId })
