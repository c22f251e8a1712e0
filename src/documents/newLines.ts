import { watch } from 'vue'
import { toast } from '@/shell/feedback'
import { findLastPrices } from './cart/lastPrices'
import { asksLastPrice, type OpenDocument } from './document'
import type { Check } from './kind'
import { findLocations } from './locations'

/**
 * What a line begins with is found beside the document, whichever way its goods came in: what its customer paid, and
 * the place where they lie.
 */
export function useNewLines(doc: OpenDocument): void {
  const { returns } = doc.kind
  // What is given back for one piece depends on how many there are.
  const counts = () => (returns ? doc.lines.map(({ count }) => count) : [])
  watch(
    () => [doc.partner, ...doc.lines.map(({ id }) => id), ...counts()],
    () => {
      if (returns) for (const line of doc.lines) line.isPriced = false
      void linesBegun(doc)
    },
    { immediate: true },
  )
}

/** Another customer has paid other prices, and gifts that were agreed on wait for the one who was promised them. */
function followPartner(doc: OpenDocument): void {
  const { kind, partner, pricedFor, terms } = doc
  const id = kind.partner && partner?.[kind.partner.kind.id]
  if (!id || id === pricedFor) return
  doc.pricedFor = id
  if (kind.asSoldLast) doc.saleType = partner.lastSaleType ?? doc.saleType
  for (const line of doc.lines)
    Object.assign(line, { lastPrice: null, lastPriceTime: null, lastTaxRate: undefined, isPriced: false })
  if (!terms.isForAnother) {
    if (doc.lines.length) for (const { line, at } of doc.heldGifts) doc.lines.splice(at, 0, line)
    doc.heldGifts = []
    return
  }
  const gifts = doc.lines.flatMap((line, at) => (line.giftFlag && !line.combo ? [{ line, at }] : []))
  if (!gifts.length) return
  doc.heldGifts = gifts
  doc.lines = doc.lines.filter(line => !gifts.some(gift => gift.line === line))
  toast('赠品不随单复制给其他客户，已移除')
}

async function findPrices(doc: OpenDocument): Promise<boolean> {
  followPartner(doc)
  const lines = doc.lines.filter(line => !line.isPriced)
  if (!lines.length) return true
  if ((doc.kind.returns || asksLastPrice(doc)) && !(await findLastPrices(lines, doc))) return false
  for (const line of lines) line.isPriced = true
  return true
}

/** Nothing is saved before it is known what it costs: not by a quick thumb, nor without a network. */
export const linesBegun: Check = async doc => {
  const { swappedFor, kind } = doc
  const [isPriced, isOtherPriced] = await Promise.all([
    findPrices(doc),
    !swappedFor || findPrices(swappedFor),
    kind.warehouses.length && findLocations(doc),
  ])
  return isPriced && isOtherPriced
}

/** Finds all prices once more, as somebody may have changed them since. */
export async function renewPrices(doc: OpenDocument): Promise<void> {
  for (const line of doc.lines) line.isPriced = false
  await findPrices(doc)
}
