/*
 * Describes the printed slip of a payment, from the same saved document that the detail page
 * shows.
 */
import { $businessType } from '@/common/trade/businessType'
import type { SlipKind } from '@/print/slip/kind'
import { ruled } from '@/print/slip/sheets'
import { payment } from '.'
import type { SavedPayment } from './detail'

export const paymentSlip: SlipKind<SavedPayment> = {
  busiType: $businessType.SupplierPay,
  name: '付款单',
  title: '付款单',
  names: { code: payment.code, date: payment.date },
  partner: doc => ['供应商', doc.supplierName],
  // Each inner array is one row. A field that is switched off in shows yields false instead of its
  // pair; the amount paid cannot be switched off.
  money: (doc, shows) => [
    [shows.account && ['结算账户', doc.accountName]],
    [['实付', doc.payAmt, 'amount']],
    [shows.discountAmt && ['优惠', doc.discountAmt, 'amount']],
  ],
  sheets: ruled({ heads: '='.repeat(32), footer: '='.repeat(32) }),
  fields: { discountAmt: '优惠金额', account: '结算账户', remark: '整单备注' },
  footer: '合作愉快！',
}
