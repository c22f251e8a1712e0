/*
 * Describes the printed slip of a purchase, adding the supplier and the deductions to the slip
 * shared by settled documents. The detail page imports this slip, so only a type is imported back
 * from there, which leaves no cycle at run time.
 */
import { toNumber } from '@/common/values/numbers'
import type { Fact } from '@/components/facts/facts'
import type { SlipKind } from '@/print/slip/kind'
import { settledSlip } from '@/print/slip/settled'
import { purchase } from '.'
import type { SavedPurchase } from './detail'

const settled = settledSlip<SavedPurchase>(purchase)

/** Why less is to be paid than the goods are worth; most purchases have neither. */
function takenOff({ discountAmt, depositAmt }: SavedPurchase): Fact[] {
  // The declared type keeps the rows as facts; without it TypeScript would widen them to plain
  // arrays.
  const facts: Fact[] = [
    ['整单优惠', discountAmt, 'amount'],
    ['扣除定金', depositAmt, 'amount'],
  ]
  // A discount of 5 with a deposit of 0 leaves the discount row alone.
  return facts.filter(([, amount]) => toNumber(amount))
}

export const purchaseSlip: SlipKind<SavedPurchase> = {
  ...settled,
  name: '进货单',
  title: '进货单',
  partner: doc => ['供应商', doc.supplierName],
  // The deductions form a group of their own before the shared ones; the group stays in place,
  // empty, when nothing was taken off.
  money: (doc, shows) => [takenOff(doc), ...settled.money(doc, shows)],
  footer: '合作愉快！',
}
