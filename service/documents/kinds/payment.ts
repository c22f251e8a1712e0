/*
 * Describes the payment to a supplier: which amounts it carries, how they settle what is owed, and
 * what it does to earnings.
 */
import { allowed } from '../../action.ts'
import { types } from '../../recordTypes.ts'
import { supplier, type DocumentKind } from '../kind.ts'
import { documentTotals } from '../list.ts'

/** We pay a supplier; what he lets us off lowers our debt without money. */
export const payment: DocumentKind = {
  type: types.payment,
  name: 'SupplierPay',
  id: 'payId',
  code: 'payCode',
  date: 'payDate',
  right: 'payment',
  partner: supplier,
  warehouses: [],
  amounts: { paidAmt: 'payAmt', discountAmt: 'discountAmt' },
  // Paying 90 with 10 let off passes both amounts on and adds no arrears.
  owes: ({ paidAmt, discountAmt }) => ({ arrearsAmt: 0, paidAmt, discountAmt }),
  paper: { title: '付款单', paid: '实付' },
  // Only the money counts here: the same payment earns -90, not -100.
  earns: doc => -doc.paidAmt,
  actions: {
    'SupplierPay/PageQueryTotal': allowed(['payment.see', 'payment.add'], call =>
      documentTotals(call, payment),
    ),
  },
}
