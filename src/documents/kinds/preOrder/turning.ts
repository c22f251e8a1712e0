import { refuse } from '@/common/page/refuse'
import { fixed, sum, toNumber } from '@/common/values/numbers'
import { figures, type OpenDocument } from '@/documents/document'
import type { Check } from '@/documents/kind'
import { billDiscount, difference, totals, type BillDiscount } from '@/documents/money'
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
  amounts: [usableDeposit, agreedDiscount, leftFee],
})

const orderOf = ({ kind }: OpenDocument) => (kind as TurnedKind<SavedPreOrder>).order

/** An earlier part may have cost more on the way than was agreed on. */
function leftFee(doc: OpenDocument) {
  const { otherFee, usedOtherFee } = orderOf(doc)
  return { otherFee: String(Math.max(difference(otherFee, usedOtherFee), 0) || '') }
}

/** What the bill knows of others out of its order: the service refuses it where a colleague has turned more since. */
export function takenBefore(doc: OpenDocument) {
  const { usedDiscountAmt, usedOtherFee } = orderOf(doc)
  return { usedDiscountAmt, usedOtherFee }
}

/**
 * A rate that was agreed on holds for each part of the order, an amount is used up by the first ones. In all they get what
 * was agreed on, to the cent: the last part takes the rest.
 */
function agreedDiscount(doc: OpenDocument): Partial<BillDiscount> {
  const order = orderOf(doc)
  const left = difference(order.discountAmt, order.usedDiscountAmt)
  const byRate = { typed: 'discountRate', discountRate: toNumber(order.discountRate) } as const
  const part = billDiscount(totals(doc.lines).realAmt, { ...byRate, discountAmt: 0 }).discountAmt
  const isPart = isLast(doc) ? toNumber(part) === left : toNumber(part) <= left
  return order.isRateAgreed && isPart ? byRate : { typed: 'discountAmt', discountAmt: left }
}

export const leftDeposit = ({ kind }: OpenDocument) => {
  const { order } = kind as Partial<TurnedKind<SavedPreOrder>>
  return difference(order?.depositAmt, order?.usedDepositAmt)
}

/** What is left of the pre-order's deposit, as far as the bill can use it up; the last bill pays the rest back. */
function usableDeposit(doc: OpenDocument) {
  const left = leftDeposit(doc)
  const total = sum([figures(doc).discounted, doc.otherFee])
  const usable = isLast(doc) ? left : Math.max(Math.min(left, total), 0)
  return { depositAmt: usable ? fixed(usable) : '' }
}

/** The last bill uses up what is left of the deposit, and pays back what it does not need: no later one could. */
export const depositFits: Check = doc => {
  const rest = difference(leftDeposit(doc), doc.depositAmt)
  if (rest < 0) return refuse('depositAmt', '扣除定金超出剩余定金')
  return !rest || !isLast(doc) || refuse('depositAmt', `这是最后一单，请扣完剩余定金${leftDeposit(doc)}`)
}
