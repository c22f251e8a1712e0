import { refuse } from '@/common/page/refuse'
import type { AnyPartner } from '@/common/trade/partners'
import { money } from '@/common/values/filters'
import { sum, toNumber } from '@/common/values/numbers'
import { documentFrom } from '@/documents/copy'
import { figures, type OpenDocument } from '@/documents/document'
import type { Check, DocumentKind } from '@/documents/kind'
import type { Line } from '@/documents/line'
import { difference } from '@/documents/money'
import type { PreOrderSide, SavedPreOrder, SavedPreOrderLine } from './side'

/** A bill that is turned from this pre-order. */
export interface TurnedKind extends DocumentKind {
  order?: SavedPreOrder
}

/** What a bill can still take over of a pre-order: all lines that are not turned yet, and the rest of its amounts. */
export function turn(side: PreOrderSide, bill: DocumentKind, order: SavedPreOrder): OpenDocument {
  const ordered = (order as unknown as Record<string, SavedPreOrderLine[]>)[side.kind.names.lines]!
  const open = ordered
    .map(line => ({ line, left: difference(line.offerCount, side.turned(line)) }))
    .filter(({ left }) => left > 0)
  const ofLine = new Map<Line['id'], SavedPreOrderLine>()
  const kind: TurnedKind = { ...bill, order, cart: tellsOrdered(bill, line => ofLine.get(line.id), side) }
  const { names, partner } = kind

  const doc = documentFrom(
    kind,
    {
      ...order,
      discountAmt: difference(order.discountAmt, order.usedDiscountAmt),
      // An earlier part may have cost more on the way than was agreed on.
      otherFee: Math.max(difference(order.otherFee, order.usedOtherFee), 0),
      [names.lines]: open.map(({ line, left }) => ({
        ...line,
        [names.count]: left,
        [names.price!]: line.offerPrice,
      })),
    },
    { offerId: order.offerId },
  )
  doc.lines.forEach((line, i) => {
    const { left, line: source } = open[i]!
    Object.assign(line, { most: left, sends: { offerDetailId: source.detailId } })
    ofLine.set(line.id, source)
  })
  const { id, name } = partner!.kind
  const fields = order as unknown as Record<string, string>
  doc.partner = { [id]: fields[id], [name]: fields[name] } as unknown as AnyPartner
  const { accountId, accountName } = order
  // An amount was agreed on for all of it, whatever the rate that it made.
  return Object.assign(doc, { accountId, accountName, typed: 'discountAmt', paid: '' })
}

/** A line tells what was agreed on, and how much of it is turned by now. */
function tellsOrdered(
  { cart }: DocumentKind,
  sourceOf: (line: Line) => SavedPreOrderLine | undefined,
  { turned }: PreOrderSide,
): DocumentKind['cart'] {
  const progress = (line: Line) => {
    const done = toNumber(turned(sourceOf(line)!))
    return [done !== 0 && `已转 ${done}`, `未转 ${line.most}`].filter(Boolean).join('　')
  }
  return {
    ...cart,
    notes: (line, ...more) => [progress(line), ...cart.notes(line, ...more)],
    facts: (line, doc) => [
      `原单报价 ￥${money(sourceOf(line)!.offerPrice)}/${line.unitName}`,
      progress(line),
      ...cart.facts(line, doc),
    ],
  }
}

export const leftDeposit = ({ kind }: OpenDocument) => {
  const { order } = kind as TurnedKind
  return difference(order?.depositAmt, order?.usedDepositAmt)
}

/** What is left of the pre-order's deposit, as far as the bill can use it up. */
export function usableDeposit(doc: OpenDocument): number {
  const left = leftDeposit(doc)
  const total = sum([figures(doc).discounted, doc.otherFee])
  return Math.max(Math.min(left, total), 0)
}

export const depositFits: Check = doc => {
  const deposit = toNumber(doc.depositAmt)
  if (deposit > leftDeposit(doc)) return refuse('depositAmt', '扣除定金超出剩余定金')
  return deposit <= usableDeposit(doc) || refuse('depositAmt', '扣除定金不能大于单据金额')
}
