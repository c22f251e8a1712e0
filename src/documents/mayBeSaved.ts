import { notice } from '@/common/page/notice'
import { yuan } from '@/common/values/filters'
import { toNumber } from '@/common/values/numbers'
import {
  countsAreSet,
  creditAllows,
  discountIsMeant,
  figuresStand,
  hasAccount,
  hasLines,
  hasPaid,
  hasReceiver,
  hasType,
  hasWarehouses,
  paidIsMeant,
  pricesAreMeant,
  returnsAreMeant,
  serialsFit,
  stockMaySuffice,
  stockSuffices,
  trackingIsMeant,
} from './checks'
import { dueOf, type OpenDocument } from './document'
import type { Check } from './kind'
import { linesBegun } from './newLines'
import { isPaidFor } from './paidFor'
import { pricesAreRead } from './repriced'
import { isEveryCodeTaken } from './scan/codes'

/** A test, and what a document has that is tested by it. */
type Test = [has: (doc: OpenDocument) => unknown, check: Check]

/**
 * Which tests run before a document is saved follows from what it has, so that no kind can forget one. They speak in this
 * order; what a kind alone asks comes first (`asksFirst`), or once its goods and its money stand (`checks`). On a slow
 * network, what the first ones test may still be on its way.
 */
const awaited: Test[] = [
  [({ lock }) => lock, creditAllows],
  [() => true, hasLines],
  [() => true, hasWarehouses],
  // The last pieces may only come now, and are tested with the others.
  [({ uncounted }) => uncounted.length, isEveryCodeTaken],
  [({ paidFor }) => paidFor, isPaidFor],
  [() => true, pricesAreRead],
]
const refusals: Test[] = [
  [({ kind }) => kind.guardsStock, stockSuffices],
  [({ kind }) => kind.types, hasType],
  [({ kind, otherFee }) => kind.names.paid || toNumber(otherFee), hasAccount],
  [({ kind: { settlement } }) => settlement?.paid && !settlement.paidAs, hasPaid],
  [() => true, figuresStand],
]
const questions: Test[] = [
  [({ kind }) => kind.returns, returnsAreMeant],
  [({ kind }) => kind.settlement?.discount || kind.cart.lineDiscount, discountIsMeant],
  [({ kind: { settlement } }) => settlement?.paid && settlement.paidAs !== 'deposit', paidIsMeant],
  // In a count, none at all is what lies there.
  [({ kind }) => !kind.counts, countsAreSet],
  [({ kind }) => kind.names.price, pricesAreMeant],
  [({ kind }) => kind.delivers === true, hasReceiver],
]

/**
 * Whether an open document may be saved; whatever says no has told the user why. Of two sides, what comes back speaks
 * first. What was `due` when he pressed is what he has read, and maybe taken: the last pieces and prices come after it.
 */
export async function mayBeSaved(
  doc: OpenDocument,
  other?: OpenDocument,
  due = dueOf(doc, other),
): Promise<boolean> {
  const sides = other ? [other, doc] : [doc]
  const pass = async (tests: Test[]) => {
    for (const [has, check] of tests)
      for (const side of sides) if (has(side) && !(await check(side))) return false
    return true
  }
  const passOwn = async (checks: Check[] = []) => {
    for (const check of checks) if (!(await check(doc, other))) return false
    return true
  }
  const { asksFirst, checks, settlement } = doc.kind
  const isComplete = (await passOwn(asksFirst)) && (await pass(awaited))
  const dueNow = dueOf(doc, other)
  if (settlement?.due && dueNow !== due) {
    await notice({ title: `${settlement.due}${yuan(due)}变为${yuan(dueNow)}，请核对后再保存` })
    return false
  }
  return (
    isComplete &&
    (await pass(refusals)) &&
    (await passOwn(checks)) &&
    (await pass(questions)) &&
    trackingIsMeant(doc, other)
  )
}

/** Whether its goods are right so far, on the way back from where they are picked. */
export const goodsFit = async (doc: OpenDocument) =>
  (await isEveryCodeTaken(doc)) && (await linesBegun(doc)) && (!doc.kind.guardsStock || stockMaySuffice(doc))

/** In the cart batches and serial numbers are at hand, too. */
export const cartFits = async (doc: OpenDocument) =>
  // A cart that comes before the form decides whether there is one.
  (!doc.kind.routes.form || hasLines(doc)) && (await goodsFit(doc)) && serialsFit(doc)
