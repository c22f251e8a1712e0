/*
 * Describes the entry of a payment to a supplier as plain data. The detail page takes its flags
 * from here and the slip its names for code and date, so a change reaches them too.
 */
import { bySupplier } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import type { PaymentKind } from '@/documents/entry/money'

export const payment: PaymentKind = {
  title: '付款单',
  busiType: $businessType.SupplierPay,
  code: 'payCode',
  date: 'payDate',
  dateLabel: '付款日期',
  showsCode: true,
  save: $appUrl.URL_SupplierPay_Save,
  flags: ['isSupplierPayAdd', 'isDorefreshPay'],
  partner: bySupplier,
  debt: '应付欠款',
  account: '付款账户',
  paid: {
    field: 'payAmt',
    label: '本次实付',
    hint: '输入实付金额',
    missing: '请输入本次实付金额',
  },
  discount: '优惠金额',
  sum: '合计',
  ahead: '预付',
}
