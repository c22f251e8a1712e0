import { flagsIn } from '@/common/session/settings'

/** The optional fields of the sale form, in the order in which the company's setting "Sale" holds their flags. */
export const saleFields = {
  saleType: '销售类型',
  discountRate: '整单折扣',
  discountAmt: '整单优惠',
  otherFee: '其他费用',
  orderAmt: '本单欠款',
  grandTotalAmt: '累计欠款',
  saleDate: '业务日期',
  busiUserName: '经手人',
  isInvoice: '开票',
  send: '送货',
  annexList: '附件',
  remark: '备注',
}
type SaleField = keyof typeof saleFields

/** Fields that a form can do without: the optional ones, and the goods total after the discount. */
export type FormField = SaleField | 'discounted'

/** Which of them the company wants to see: all that it did not hide. A hidden field keeps its value. */
export function shownSaleFields() {
  const hidden = flagsIn('Sale')
  return Object.fromEntries(
    Object.keys(saleFields).map((field, position) => [field, hidden[position] !== '1']),
  ) as Record<SaleField, boolean>
}
