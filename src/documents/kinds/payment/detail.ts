/*
 * Describes the detail page of a payment to a supplier: what was paid and what was let off, the
 * facts, printing and voiding. Its flags come from the payment kind, so that voiding and adding
 * concern the same ones.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import { sum, type Numeric } from '@/common/values/numbers'
import { makeVoid, print } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { payment } from '.'
import { paymentSlip } from './slip'

/**
 * The slip reads this shape too, so a field renamed here changes what is printed.
 */
export interface SavedPayment extends SavedDocument {
  payId: string
  payCode: string
  payDate: string
  supplierName: string
  accountName: string | null
  payAmt: Numeric
  discountAmt: Numeric
}

export const paymentDetail: DetailKind<SavedPayment> = {
  title: '付款单详情',
  busiType: $businessType.SupplierPay,
  names: { id: 'payId' },
  param: 'payId',
  url: $appUrl.URL_SupplierPay_Detail,
  failed: '获取付款单详情失败！',
  flags: payment.flags,

  head: doc => ['供应商', doc.supplierName],
  stamp: doc => (doc.isWriteBack ? ['已作废', 'void'] : undefined),
  // The total is not saved but added up here: 90 paid with a discount of 10 shows 100.
  figures: doc => [
    ['本次实付', doc.payAmt],
    ['优惠金额', doc.discountAmt],
    ['合计', sum([doc.payAmt, doc.discountAmt])],
  ],
  facts: doc => [
    ['单号', doc.payCode],
    ['付款账户', doc.accountName],
    ['付款日期', time(doc.payDate)],
    ['经手人', doc.busiUserName],
  ],
  bar: [print(paymentSlip)],
  actions: doc => [doc.isWriteBack === 0 && makeVoid('payment.void', $appUrl.URL_SupplierPay_WriteBack)],
}
