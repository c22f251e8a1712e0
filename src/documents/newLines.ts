import { watch } from 'vue'
import { refuse } from '@/common/page/refuse'
import { goodsTitle } from '@/common/trade/specifications'
import { toast } from '@/shell/feedback'
import { findLastPrices } from './cart/lastPrices'
import { asksLastPrice, type OpenDocument } from './document'
import type { Check } from './kind'
import type { Line } from './line'
import { findLocations } from './locations'
import { lineAmounts } from './money'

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

/** Reads what the lines cost, and by which unit. Asked later, it names the goods of which that is something else by then. */
export function readCosts(doc: OpenDocument): () => string[] {
  const lines = () => [...doc.lines, ...(doc.swappedFor?.lines ?? [])]
  const costOf = (line: Line) => `${lineAmounts(line).realAmt} ${line.unitId}`
  const read = new Map(lines().map(line => [line.id, costOf(line)]))
  return () =>
    lines()
      .filter(line => costOf(line) !== read.get(line.id))
      .map(goodsTitle)
}

/** What is saved is what the user has read: he looks again when goods cost something else by now. */
export const refuseRepriced = (names: string[]) =>
  refuse('', `${[...new Set(names)].join('、')}：单价已更新，请核对后再保存`)

/** Asks for what may change them. False: that could not be had, or he has to look again. */
export async function keepCosts(doc: OpenDocument, ask: () => Promise<boolean>): Promise<boolean> {
  const repriced = readCosts(doc)
  if (!(await ask())) return false
  return !repriced().length || refuseRepriced(repriced())
}

/** On a slow network prices may still be on their way when he saves. */
export const pricesAreRead: Check = doc => keepCosts(doc, async () => linesBegun(doc))

/** Finds all prices once more, as somebody may have changed them since. */
export async function renewPrices(doc: OpenDocument): Promise<void> {
  for (const line of doc.lines) line.isPriced = false
  await findPrices(doc)
}
