/*
 * Describes the page of one saved purchase return, with what it shows and what can still be done.
 * It is built like the page of a purchase, but goods leave instead of arrive, so outStatus takes
 * the part of inStatus. Voiding needs a return that isn't void yet; sending the goods out also
 * needs outStatus 0.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { makeVoid, moveGoods, print } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { supplierWriteOffs, settling, type Settled } from '@/documents/detail/settled'
import { purchaseReturn } from '.'
import { purchaseReturnSlip } from './slip'

export interface SavedPurchaseReturn extends SavedDocument, Settled {
  returnId: string
  returnCode: string
  returnDate: string
  supplierId: string
  supplierName: string
  warehouseName: string
  accountName: string | null
  /** 0: the goods still lie here. */
  outStatus: number
  returnAmt: Numeric
  otherFee: Numeric
  retireAmt: Numeric
  /**
   * What was really paid back, beside retireAmt, which is what is due.
   */
  realReturnAmt: Numeric
}

/**
 * Bound to the same 'BuyWriteOff' as purchases, so returns and purchases settle under one setting.
 */
const settled = settling<SavedPurchaseReturn>('BuyWriteOff')

export const purchaseReturnDetail: DetailKind<SavedPurchaseReturn> = {
  title: '进货退货详情',
  busiType: $businessType.BuyReturn,
  names: purchaseReturn.names,
  param: 'returnId',
  url: $appUrl.URL_BuyReturn_Detail,
  failed: '获取进货退货单详情失败！',
  flags: purchaseReturn.flags,

  head: doc => ['供应商', doc.supplierName],
  stamp: settled.stamp,
  figures: doc => [
    ['应退', doc.retireAmt],
    ['实退', doc.realReturnAmt],
    ['本单欠款', doc.openAmt, settled.owes(doc)],
  ],
  // As with a purchase, the state of the goods closes the list; here outStatus 1 counts as gone
  // out.
  facts: doc => [
    ['单号', doc.returnCode],
    ['业务日期', time(doc.returnDate)],
    ['经手人', doc.busiUserName],
    ...settled.facts(doc),
    ['出库仓库', doc.warehouseName],
    settled.state(doc, doc.outStatus === 1, '出库'),
  ],
  writeOffs: {
    ...supplierWriteOffs,
    isUsed: settled.hasRecords,
    // The supplier alone would not tell which return is meant, so its id goes along.
    query: ({ supplierId, returnId }) => ({ supplierId, returnId }),
  },
  sections: [{ title: '退货商品', sheet: '退货信息', tax: 'BuyTax' }],
  settlement: doc => [
    ['退货总额', doc.returnAmt, 'amount'],
    ['其他费用', doc.otherFee, 'amount'],
    ['结算账户', doc.accountName],
    ['应退金额', doc.retireAmt, 'sum'],
    ['实退金额', doc.realReturnAmt, 'sum'],
  ],
  bar: [print(purchaseReturnSlip)],
  // The list holds false instead of an action once the return is void.
  actions: doc => [doc.isWriteBack === 0 && makeVoid('buyReturn.void', $appUrl.URL_BuyReturn_WriteBack)],
  // With isWriteBack 0 and outStatus 0 the goods can go out; a 1 in either leaves no next step.
  next: doc =>
    doc.isWriteBack === 0 && doc.outStatus === 0 && moveGoods('出库', $appUrl.URL_BuyReturn_BatchOutStorage),
}
