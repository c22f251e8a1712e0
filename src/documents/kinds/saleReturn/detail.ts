/*
 * Lays out the detail page of a saved customer return and decides what can still be done with it.
 * Stamp, owed mark and settlement facts come from one settling helper, so they follow the same
 * SaleWriteOff setting. Two fields steer the buttons: isWriteBack tells whether the return is
 * void, inStatus whether the goods have arrived.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { makeVoid, moveGoods, print } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { customWriteOffs, settling, type Settled } from '@/documents/detail/settled'
import { saleReturn } from '.'
import { saleReturnSlip } from './slip'

/**
 * Joins the common document and the settlement fields with those of a return; openAmt, read below,
 * comes in through the extended types.
 */
export interface SavedSaleReturn extends SavedDocument, Settled {
  returnId: string
  returnCode: string
  returnDate: string
  customId: string
  customName: string
  warehouseName: string
  accountName: string | null
  /** 0: the goods are still with the customer. */
  inStatus: number
  /**
   * The goods alone. With 100 here and an otherFee of 5, retireAmt is 105.
   */
  returnAmt: Numeric
  otherFee: Numeric
  retireAmt: Numeric
  /**
   * What was really paid back, which may differ from retireAmt.
   */
  realReturnAmt: Numeric
}

/**
 * Shared by the whole page, so the setting is named just once.
 */
const settled = settling<SavedSaleReturn>('SaleWriteOff')

export const saleReturnDetail: DetailKind<SavedSaleReturn> = {
  title: '销售退货详情',
  busiType: $businessType.SaleReturn,
  names: saleReturn.names,
  param: 'returnId',
  url: $appUrl.URL_SaleReturn_Detail,
  failed: '获取销售退货单详情失败！',
  flags: saleReturn.flags,

  head: doc => ['客户名称', doc.customName],
  stamp: settled.stamp,
  figures: doc => [
    ['应退', doc.retireAmt],
    ['实退', doc.realReturnAmt],
    ['本单应退欠款', doc.openAmt, settled.owes(doc)],
  ],
  // The last fact tells whether the goods are in; inStatus 1 counts as done.
  facts: doc => [
    ['单号', doc.returnCode],
    ['业务日期', time(doc.returnDate)],
    ['经手人', doc.busiUserName],
    ...settled.facts(doc),
    ['入库仓库', doc.warehouseName],
    settled.state(doc, doc.inStatus === 1, '入库'),
  ],
  writeOffs: {
    ...customWriteOffs,
    isUsed: settled.hasRecords,
    // Narrows the document to the two ids by which its write-offs are asked for.
    query: ({ customId, returnId }) => ({ customId, returnId }),
  },
  sections: [{ title: '退货商品', sheet: '退货信息', tax: 'SaleTax' }],
  settlement: doc => [
    ['退货总额', doc.returnAmt, 'amount'],
    ['其他费用', doc.otherFee, 'amount'],
    ['结算账户', doc.accountName],
    ['应退', doc.retireAmt, 'sum'],
    ['实退', doc.realReturnAmt, 'sum'],
  ],
  bar: [print(saleReturnSlip)],
  // A void return leaves false here instead of a button.
  actions: doc => [doc.isWriteBack === 0 && makeVoid('saleReturn.void', $appUrl.URL_SaleReturn_WriteBack)],
  // Taking the goods in is offered while the return is valid and inStatus is 0. Either voiding it
  // or taking them in ends that.
  next: doc =>
    doc.isWriteBack === 0 && doc.inStatus === 0 && moveGoods('入库', $appUrl.URL_SaleReturn_BatchInStorage),
}
