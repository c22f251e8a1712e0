import { watch } from 'vue'
import { refuse } from '@/common/page/refuse'
import { getBranchInfo } from '@/common/session/scope'
import { isWalkIn } from '@/common/trade/partners'
import { goodsTitle } from '@/common/trade/specifications'
import { toast } from '@/shell/feedback'
import { findLastPrices, keepsSettled } from './cart/lastPrices'
import { firstTaxRate, keepTax, type OpenDocument } from './document'
import type { Check } from './kind'
import { findLocations } from './locations'
import { lineAmounts } from './money'
import { forgetCustomer, priceFor, takePrice } from './prices'

/**
 * What a line begins with is found beside the document, whichever way its goods came in: the price of its customer, and
 * the place where they lie.
 */
export function useNewLines(doc: OpenDocument): void {
  // What a customer gets back for one piece depends on how many there are.
  const counts = () => (keepsSettled(doc) ? doc.lines.map(({ count }) => count) : [])
  watch(
    () => [doc.partner, ...doc.lines.map(({ id }) => id), ...counts()],
    () => {
      if (keepsSettled(doc)) for (const line of doc.lines) line.isPriced = false
      void linesBegun(doc)
    },
    { immediate: true },
  )
}

/**
 * Another customer has prices of his own. Who may not change prices does not hand on to him what was agreed with the first
 * one, or given to him, by copying a bill: he gets what new lines begin with.
 */
function followPartner(doc: OpenDocument): void {
  const { kind, partner, pricedFor } = doc
  const id = kind.partner && partner?.[kind.partner.kind.id]
  if (!id || id === pricedFor) return
  doc.pricedFor = id
  if (getBranchInfo().isProhibitPrice) {
    const sold = doc.lines.filter(({ giftFlag, combo }) => combo || !giftFlag)
    if (sold.length < doc.lines.length) toast('赠品不随单复制给其他客户，已移除')
    doc.lines = sold
    for (const line of sold) line.follows ??= 'start'
  }
  for (const line of doc.lines) forgetCustomer(line)
}

/** Only sales ask what the customer paid, unless he is many people; what goes back asks how it came. */
const asksBefore = ({ kind, partner }: OpenDocument) =>
  !!kind.returns || (!!kind.cart.prices?.includes('lastPrice') && !isWalkIn(partner))

async function findPrices(doc: OpenDocument): Promise<boolean> {
  followPartner(doc)
  const { returns } = doc.kind
  const lines = doc.lines.filter(line => (line.follows || returns) && !line.isPriced)
  if (!lines.length) return true
  if (asksBefore(doc) && !(await findLastPrices(lines, doc))) return false
  for (const line of lines) {
    const name = priceFor(line, doc)
    if (name) takePrice(line, name, doc.partner)
    if (returns) line.taxRate = line.lastTaxRate ?? firstTaxRate(doc)
    line.isPriced = true
  }
  if (returns) keepTax(doc)
  return true
}

/** Nothing is saved before it is known what it costs: not by a quick thumb, nor without a network. */
export const linesBegun: Check = async doc => {
  const [isPriced] = await Promise.all([findPrices(doc), doc.kind.warehouses.length && findLocations(doc)])
  return isPriced
}

/** Reads what the lines cost. Asked later, it names the goods that cost something else by then. */
function readCosts(doc: OpenDocument): () => string[] {
  const costs = () => new Map(doc.lines.map(line => [line.id, lineAmounts(line, doc.taxOn).realAmt]))
  const read = costs()
  return () => {
    const now = costs()
    return doc.lines.filter(({ id }) => now.get(id) !== read.get(id)).map(goodsTitle)
  }
}

/** What is saved is what the user has read: he looks again when goods cost something else by now. */
export const refuseRepriced = (names: string[]) =>
  refuse('', `${names.join('、')}：单价已更新，请核对后再保存`)

/** On a slow network prices may still be on their way when he saves. */
export const pricesAreRead: Check = async doc => {
  const repriced = readCosts(doc)
  if (!(await linesBegun(doc))) return false
  return !repriced().length || refuseRepriced(repriced())
}

/** Finds all prices once more, as somebody may have changed them since. Answers with the goods that cost something else now. */
export async function renewPrices(doc: OpenDocument): Promise<string[]> {
  const repriced = readCosts(doc)
  for (const line of doc.lines) line.isPriced = false
  await findPrices(doc)
  return repriced()
}
