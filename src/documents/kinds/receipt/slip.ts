/*
 * Lays out the printed slip of a receipt, taking the code and date fields from the entry kind so
 * that both name them alike.
 */
import { $businessType } from '@/common/trade/businessType'
import type { SlipKind } from '@/print/slip/kind'
import { ruled } from '@/print/slip/sheets'
import { receipt } from '.'
import type { SavedReceipt } from './detail'

export const receiptSlip: SlipKind<SavedReceipt> = {
  busiType: $businessType.CustomReceive,
  name: '收款单',
  title: '收款单',
  names: { code: receipt.code, date: receipt.date },
  partner: doc => ['客户', doc.customName],
  // Each inner list is one row. The money received is printed whatever the user chose; account and
  // discount only when chosen.
  money: (doc, shows) => [
    [shows.account && ['结算账户', doc.accountName]],
    [['实收', doc.receiveAmt, 'amount']],
    [shows.discountAmt && ['优惠', doc.discountAmt, 'amount']],
  ],
  sheets: ruled({ heads: '='.repeat(32), footer: '='.repeat(32) }),
  fields: { discountAmt: '优惠金额', account: '结算账户', remark: '整单备注' },
  footer: '合作愉快！',
}
