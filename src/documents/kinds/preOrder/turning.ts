import { refuse } from '@/common/page/refuse'
import { sum, toNumber } from '@/common/values/numbers'
import { figures, type OpenDocument } from '@/documents/document'
import type { Check } from '@/documents/kind'
import { difference } from '@/documents/money'
import { isLast, type Source, type TurnedKind } from '@/documents/turning/turn'
import type { PreOrderSide, SavedPreOrder, SavedPreOrderLine } from './side'

/** Pre-orders as what bills are turned from. */
export const preOrders = ({
  kind,
  noun,
  urls,
  turned,
}: PreOrderSide): Source<SavedPreOrder, SavedPreOrderLine> => ({
  noun,
  url: urls.detail,
  names: kind.names,
  lineId: 'offerDetailId',
  turned,
  rest: order => ({
    ...order,
    discountAmt: difference(order.discountAmt, order.usedDiscountAmt),
    // An earlier part may have cost more on the way than was agreed on.
    otherFee: Math.max(difference(order.otherFee, order.usedOtherFee), 0),
  }),
  deposit: usableDeposit,
})

export const leftDeposit = ({ kind }: OpenDocument) => {
  const { order } = kind as Partial<TurnedKind<SavedPreOrder>>
  return difference(order?.depositAmt, order?.usedDepositAmt)
}

/** What is left of the pre-order's deposit, as far as the bill can use it up; the last bill pays the rest back. */
function usableDeposit(doc: OpenDocument): number {
  const left = leftDeposit(doc)
  if (isLast(doc)) return left
  const total = sum([figures(doc).discounted, doc.otherFee])
  return Math.max(Math.min(left, total), 0)
}

export const depositFits: Check = doc =>
  toNumber(doc.depositAmt) <= leftDeposit(doc) || refuse('depositAmt', '扣除定金超出剩余定金')
