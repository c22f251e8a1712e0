import { watch } from 'vue'
import { getBranchInfo } from '@/common/session/scope'
import { goodsTitle } from '@/common/trade/specifications'
import { toNumber } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import { findLastPrices, refundsLastPrices } from './cart/lastPrices'
import { findLocations } from './cart/locations'
import { firstTaxRate, keepTax, type OpenDocument } from './document'
import type { Check } from './kind'
import { forgetCustomer, priceFor, takePrice } from './prices'

const partnerId = ({ kind, partner }: OpenDocument) => kind.partner && partner?.[kind.partner.kind.id]

/**
 * What a line begins with is found beside the document, whichever way its goods came in: the price of its customer, and
 * the place where they lie. Another customer has prices of his own.
 */
export function useNewLines(doc: OpenDocument): void {
  watch(
    () => [partnerId(doc), ...doc.lines.map(({ id }) => id)],
    ([partner], former) => {
      if (former && partner !== former[0]) changePartner(doc)
      void linesBegun(doc)
    },
    { immediate: true },
  )
}

/**
 * Who may not change prices does not hand on what was agreed with one customer, or given to him, by copying his bill for
 * another one: that one gets what new lines begin with.
 */
function changePartner(doc: OpenDocument): void {
  const isHandedOn = doc.agreedWith && partnerId(doc) !== doc.agreedWith && getBranchInfo().isProhibitPrice
  if (isHandedOn) {
    if (doc.lines.some(({ giftFlag }) => giftFlag)) toast('赠品不随单复制给其他客户，已移除')
    doc.lines = doc.lines.filter(({ giftFlag }) => !giftFlag)
    for (const line of doc.lines) line.follows = 'start'
  }
  for (const line of doc.lines) forgetCustomer(line)
}

/** Only sales and what comes back from them ask what the customer paid. */
const asksCustomer = (doc: OpenDocument) =>
  refundsLastPrices(doc) || !!doc.kind.cart.prices?.includes('lastPrice')

async function findPrices(doc: OpenDocument): Promise<boolean> {
  const lines = doc.lines.filter(line => line.follows && !line.isPriced)
  if (!lines.length) return true
  if (asksCustomer(doc) && !(await findLastPrices(lines, doc))) return false
  for (const line of lines) {
    const name = priceFor(line, doc)
    if (name) takePrice(line, name, doc.partner)
    if (refundsLastPrices(doc)) line.taxRate = line.lastTaxRate ?? firstTaxRate(doc)
    line.isPriced = true
  }
  if (doc.kind.refunds) keepTax(doc)
  return true
}

/** Nothing is saved before it is known what it costs: not by a quick thumb, nor without a network. */
export const linesBegun: Check = async doc => {
  const [isPriced] = await Promise.all([findPrices(doc), doc.kind.warehouses.length && findLocations(doc)])
  return isPriced
}

/** Finds all prices once more, as somebody may have changed them since. Answers with the goods that cost something else now. */
export async function renewPrices(doc: OpenDocument): Promise<string[]> {
  const former = new Map(doc.lines.map(({ id, price }) => [id, toNumber(price)]))
  for (const line of doc.lines) line.isPriced = false
  await findPrices(doc)
  return doc.lines.filter(({ id, price }) => toNumber(price) !== former.get(id)).map(goodsTitle)
}
