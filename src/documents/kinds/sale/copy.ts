import { documentFrom } from '@/documents/copy'
import { paidAtFirst } from '@/documents/document'
import type { DocumentKind } from '@/documents/kind'
import { sale } from '.'
import type { SavedSale } from './detail'
import { isPickUp } from './list'
import { isAtCounter, retail } from './retail'

/**
 * A new sale that begins as a saved one: what the customer had before, out of the same warehouse unless somebody picks
 * another.
 */
export const saleCopy: DocumentKind = {
  ...sale,
  presetsPartner: false,
  credit: undefined,
  delivers: 'copied',
  warehouses: sale.warehouses.map(warehouse => ({ ...warehouse, staysOpen: true })),
}

/**
 * Its prices count as agreed on, also for a user who may not change prices. Whoever puts a bill right at the counter sells
 * on there; its goods have left with the customer, unless they waited.
 */
export function copySale(saved: SavedSale) {
  const { routes } = isAtCounter() ? retail : sale
  const hasLeft = isAtCounter() && saved.saleType === 1 && saved.outStatus === 1
  const saves = hasLeft ? sale.saves.slice(-1) : sale.saves
  const kind = { ...saleCopy, copies: { ...sale, routes, saves }, routes, saves }
  const doc = documentFrom(kind, saved, { copiedId: saved.saleId })
  // What he fetched was paid for ahead; the same goods are not, once more.
  if (isPickUp(saved)) doc.paid = paidAtFirst(saleCopy)
  return doc
}
