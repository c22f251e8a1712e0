/*
 * Describes the page of one saved receipt: its stamp, sums, facts, write-off records and actions,
 * each worked out from the loaded record. The entry kind lends its refresh flags and the slip its
 * print layout. The SaleWriteOff setting is read whenever one of the functions runs, so stamp,
 * facts and records follow it together.
 */
import { $appUrl } from '@/common/request/appUrl'
import { isOn } from '@/common/session/settings'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import { sum, type Numeric } from '@/common/values/numbers'
import { makeVoid, print } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { customWriteOffs } from '@/documents/detail/settled'
import { receipt } from '.'
import { receiptSlip } from './slip'

export interface SavedReceipt extends SavedDocument {
  receiveId: string
  receiveCode: string
  receiveDate: string
  customId: string
  customName: string
  accountName: string | null
  receiveAmt: Numeric
  discountAmt: Numeric
  hxAmount: Numeric
  /** What can still settle bills. */
  openAmt: Numeric
  /** 0 nothing written off, 1 a part, 2 all. */
  hxStatus: number
}

/**
 * A discount settles debt just as money does: 95 received and 5 let off make 100.
 */
const total = ({ receiveAmt, discountAmt }: SavedReceipt) => sum([receiveAmt, discountAmt])
/**
 * Looked up by hxStatus, so the order has to stay 0, 1, 2.
 */
const states = ['未核销', '部分核销', '已全部核销']

export const receiptDetail: DetailKind<SavedReceipt> = {
  title: '收款单详情',
  busiType: $businessType.CustomReceive,
  names: { id: 'receiveId' },
  param: 'receiveId',
  url: $appUrl.URL_CustomReceive_Detail,
  failed: '获取收款单详情失败！',
  flags: receipt.flags,

  head: doc => ['客户', doc.customName],
  // Void outranks the write-off state. With the setting off, a valid receipt falls through and
  // gets no stamp.
  stamp(doc) {
    if (doc.isWriteBack) return ['已作废', 'void']
    if (isOn('SaleWriteOff')) return [states[doc.hxStatus]!, doc.hxStatus === 2 ? 'done' : undefined]
  },
  figures: doc => [
    ['本次收款', doc.receiveAmt],
    ['本次优惠', doc.discountAmt],
    ['收款合计', total(doc)],
  ],
  // The open rest is told for a part only: at 0 nothing is written off yet, and at 2 all of it is.
  facts: doc => [
    ['单号', doc.receiveCode],
    ['收款账户', doc.accountName],
    ['收款日期', time(doc.receiveDate)],
    ['经手人', doc.busiUserName],
    isOn('SaleWriteOff') && !doc.isWriteBack && ['已核金额', doc.hxAmount, 'amount'],
    isOn('SaleWriteOff') && !doc.isWriteBack && doc.hxStatus === 1 && ['剩余可核', doc.openAmt, 'amount'],
  ],
  writeOffs: {
    ...customWriteOffs,
    isUsed: doc => isOn('SaleWriteOff') && !doc.isWriteBack && doc.hxStatus !== 0,
    query: ({ customId, receiveId }) => ({ customId, receiveId }),
    queryTypes: [0],
  },
  bar: [print(receiptSlip)],
  actions: doc => [doc.isWriteBack === 0 && makeVoid('receipt.void', $appUrl.URL_CustomReceive_WriteBack)],
}
