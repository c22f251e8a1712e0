/*
 * Describes the history list of payments to suppliers, with its filters, cards and totals. The
 * address for the totals is a separate one, and its answer is read by the same names as the
 * amounts of a row.
 */
import { byAccount, byHandler, byMaker, byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { bySupplier } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import { states } from '@/documents/list'

export interface PaymentRow {
  payId: string
  payCode: string
  payDate: string
  supplierName: string
  busiUserName: string
  payAmt: Numeric
  discountAmt: Numeric
  isWriteBack: number
  remark: string | null
}

export const paymentList: ListKind<PaymentRow> = {
  title: '付款记录',
  noun: '付款单',
  url: $appUrl.URL_SupplierPay_PageQuery,
  failed: '获取付款单信息失败！',
  id: 'payId',
  date: 'payDate',
  searchHint: '单号/整单备注',
  period: { begin: '本月' },
  menus: [states()],
  filters: [byStore, bySupplier, { ...byAccount, label: '付款账户' }, byHandler, byMaker],
  // The amount is what was actually paid. The discount stands apart as a figure and is not added
  // in, unlike on the detail page, where a total of both is shown.
  card: payment => ({
    title: payment.supplierName,
    label: payment.payCode,
    amount: payment.payAmt,
    caption: '实付',
    tags: [payment.isWriteBack === 1 && ['已作废', 'danger']],
    figures: [['优惠', payment.discountAmt]],
    notes: [payment.busiUserName, payment.remark],
    isVoid: payment.isWriteBack === 1,
  }),
  totals: {
    url: $appUrl.URL_SupplierPay_PageQueryTotal,
    // Both totals are taken as the server gives them; nothing is added up from the rows that
    // happen to be loaded.
    bar: ({ payAmt, discountAmt }) => [
      ['合计付款', payAmt],
      ['优惠', discountAmt],
    ],
  },
  open: ({ payId }) => openDocument($businessType.SupplierPay, payId),
  add: { right: 'payment.add', page: '/pages/financeModule/supplierPay/Add' },
  flag: 'isSupplierPayAdd',
  leavesTo: '/pages/home/invoice/invoice',
}
