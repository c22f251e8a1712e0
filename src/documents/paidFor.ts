import { watch } from 'vue'
import { goodsTitle } from '@/common/trade/specifications'
import { toNumber } from '@/common/values/numbers'
import { paidAtFirst, type OpenDocument } from './document'
import type { Check } from './kind'
import type { Line } from './line'
import { linesBegun } from './newLines'
import { refuseRepriced } from './repriced'

const unitCost = ({ price, taxRate }: Line) => `${toNumber(price)} + ${toNumber(taxRate)}%`
const unitCosts = ({ lines }: OpenDocument) => new Map(lines.map(line => [line.id, unitCost(line)]))

const whose = ({ kind: { partner: choice }, partner }: OpenDocument) => choice && partner?.[choice.kind.id]

/** Somebody typed it, or took over what was due; what the company fills in by itself nobody has said. */
const isSaid = ({ kind, paid }: OpenDocument) => paid !== '' && paid !== paidAtFirst(kind)

/**
 * Money is taken for what the goods cost at that moment. Whoever is chosen as the customer after it may have other
 * prices: so it is kept what they cost until then, unless somebody says anew what was paid. Of a document with two
 * sides, `payer` is the one that has the money.
 */
export function usePaidFor(doc: OpenDocument, payer: OpenDocument): void {
  watch(
    () => ({ whose: whose(doc), paid: payer.paid, costs: unitCosts(doc) }),
    (now, before) => {
      if (now.paid !== before.paid) doc.paidFor = null
      else if (now.whose !== before.whose && isSaid(payer)) doc.paidFor ??= before.costs
    },
  )
}

/** Lines that cost whoever was chosen since something else than when it was paid; nobody asks twice. */
function repricedSince(doc: OpenDocument): Line[] {
  const { paidFor, lines, agreedWith, terms } = doc
  doc.paidFor = null
  // A copied bill is still its customer's: only its writer has changed what was agreed with him.
  if (whose(doc) === agreedWith && !terms.isForAnother) return []
  return lines.filter(line => (paidFor?.get(line.id) ?? unitCost(line)) !== unitCost(line))
}

/**
 * What was paid may not be enough, or too much, for what the goods cost the one who was chosen since: he is told once,
 * in an exchange of both sides together.
 */
export const isPaidFor: Check = async doc => {
  if (!(await linesBegun(doc))) return false
  const repriced = [doc, ...(doc.swappedFor ? [doc.swappedFor] : [])].flatMap(repricedSince)
  return !repriced.length || refuseRepriced(repriced.map(goodsTitle))
}
