/*
 * Describes the page of one saved pre-order at a supplier. The stamp, the facts on the decision
 * and the section of goods come from the shared pre-order code, which is given atSuppliers to tell
 * this side from the customers'. Only the supplier, the amounts and their captions are set here.
 */
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { decidedFacts, orderedGoods, stamp, type PreOrderDetail } from '../preOrder/detail'
import type { SavedPreOrder } from '../preOrder/side'
import { purchasePreOrder } from '.'
import { atSuppliers } from './side'

/**
 * The shared page type knows nothing of these two fields, so head and settlement cast to this
 * type. The cast checks nothing at run time: the loaded document must really hold them.
 */
type Saved = SavedPreOrder & { supplierName: string; buyAmt: Numeric }

export const purchasePreOrderDetail: PreOrderDetail = {
  title: '预购单详情',
  busiType: $businessType.BuyOffer,
  names: purchasePreOrder.names,
  param: 'offerId',
  url: atSuppliers.urls.detail,
  failed: '获取预购单详情失败！',
  flags: purchasePreOrder.flags,

  head: doc => ['供应商名称', (doc as Saved).supplierName],
  stamp,
  figures: doc => [
    ['应付', doc.handleAmt],
    ['定金', doc.depositAmt],
  ],
  facts: doc => [
    ['单号', doc.offerCode],
    ['业务日期', time(doc.offerDate)],
    ['经手人', doc.busiUserName],
    ...decidedFacts(atSuppliers, doc),
  ],
  sections: [orderedGoods(atSuppliers)],
  settlement: doc => [
    ['预购总额', (doc as Saved).buyAmt, 'amount'],
    ['结算账户', doc.accountName],
    ['其他费用', doc.otherFee, 'amount'],
    ['应付', doc.handleAmt, 'sum'],
    ['定金', doc.depositAmt, 'sum'],
  ],
}
