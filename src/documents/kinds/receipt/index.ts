/*
 * Describes how a receipt is entered, under which names its fields are sent, and how the bills it
 * settles are made ready for saving. The detail page and the slip reuse its flags and field names.
 */
import { byCustom } from '@/components/pickers/partners'
import type { ChosenBill } from '@/components/pickers/pages'
import { notice } from '@/common/page/notice'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { sum, toNumber } from '@/common/values/numbers'
import type { PaymentKind } from '@/documents/entry/money'

export const receipt: PaymentKind = {
  title: '收款单',
  busiType: $businessType.CustomReceive,
  code: 'receiveCode',
  date: 'receiveDate',
  dateLabel: '收款日期',
  save: $appUrl.URL_CustomReceive_Save,
  flags: ['isCustomReceiveAdd', 'isDorefreshReceivable', 'isDorefreshSaleList'],
  partner: byCustom,
  debt: '欠款',
  account: '收款账户',
  paid: {
    field: 'receiveAmt',
    label: '本次收款',
    hint: '输入收款金额',
    missing: '请输入收款金额',
  },
  discount: '本次优惠',
  sum: '收款合计',
  ahead: '预收',
}

/** What is sent of the chosen bills; false when they come to more than the money there is, which `refusal` then says. */
export function writtenOff(bills: ChosenBill[], rest: number, refusal: string) {
  // Bills of 60 and 50 against a rest of 100 come to 110 and are refused; exactly 100 passes. The
  // notice is not waited for.
  if (sum(bills.map(bill => bill.hxAmount)) > rest) {
    void notice({ title: '核销金额，不匹配', content: refusal })
    return false
  }
  // Turned into numbers first, so that the filter below drops zero amounts. If none remain, the
  // result holds an empty list, which is not the refusal's false.
  const hxRecordList = bills.map(({ saleId, hxAmount }) => ({ saleId, hxAmount: toNumber(hxAmount) }))
  return { hxRecordList: hxRecordList.filter(({ hxAmount }) => hxAmount) }
}
