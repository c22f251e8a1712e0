/*
 * Lays out the detail page of a customer's saved pre-order, mapping the loaded document to head,
 * figures, facts, settlement and delivery, and offers printing and sharing. Stamp, decided facts
 * and goods section come from the shared pre-order code, which is handed ofCustomers to learn the
 * customer's side. The callbacks are typed for the common pre-order, so customer fields are
 * reached by casting to SavedSalePreOrder.
 */
import { shareLink } from '@/common/phone/share'
import { $businessType } from '@/common/trade/businessType'
import { time, year } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { print } from '@/documents/detail/actions'
import { storage } from '@/shell/storage'
import { decidedFacts, orderedGoods, stamp, type PreOrderDetail } from '../preOrder/detail'
import type { SavedPreOrder } from '../preOrder/side'
import { salePreOrder } from '.'
import { ofCustomers } from './side'
import { salePreOrderSlip } from './slip'

/**
 * Adds the two fields the casts below rely on. A cast checks nothing at run time, so the detail
 * reply has to carry them.
 */
export type SavedSalePreOrder = SavedPreOrder & { customName: string; saleAmt: Numeric }

/**
 * Company id and name are read from storage when sharing starts, the rest from the document.
 */
const shareOffer = ({ offerId, offerCode, offerDate, customName }: SavedSalePreOrder) =>
  shareLink(
    'sPre.html',
    { offerId, companyId: storage.get('companyId') },
    {
      title: `${storage.get('companyName')}--预售(报价)单`,
      text: `${customName}-${time(offerDate)}-${offerCode}`,
    },
  )

export const salePreOrderDetail: PreOrderDetail = {
  title: '预售单详情',
  busiType: $businessType.SaleOffer,
  names: salePreOrder.names,
  param: 'offerId',
  url: ofCustomers.urls.detail,
  failed: '获取预售单详情失败！',
  flags: salePreOrder.flags,

  head: doc => ['客户', (doc as SavedSalePreOrder).customName],
  stamp,
  figures: doc => [
    ['应收', doc.handleAmt],
    ['定金', doc.depositAmt],
  ],
  facts: doc => [
    ['单号', doc.offerCode],
    ['日期', time(doc.offerDate)],
    ['经手人', doc.busiUserName],
    ...decidedFacts(ofCustomers, doc),
  ],
  sections: [orderedGoods(ofCustomers)],
  // The rate is shown as stored, without scaling: 95 reads 95%.
  settlement: doc => [
    ['整单折扣', `${toNumber(doc.discountRate)}%`],
    ['整单优惠', doc.discountAmt, 'amount'],
    ['预售总额', (doc as SavedSalePreOrder).saleAmt, 'amount'],
    ['结算账户', doc.accountName],
    ['其他费用', doc.otherFee, 'amount'],
    ['应收', doc.handleAmt, 'sum'],
    ['定金', doc.depositAmt, 'sum'],
  ],
  // The contact's name decides for the whole group: without it the list is empty, even if a phone
  // number or address was saved.
  groups: doc => ({
    送货信息: doc.sendName
      ? [
          ['联系人', doc.sendName],
          ['联系电话', doc.sendLinkPhone],
          ['送货地址', doc.sendAddress],
          ['送货时间', year(doc.sendDate)],
        ]
      : [],
  }),
  bar: [print(salePreOrderSlip), { text: '分享', run: ({ doc }) => shareOffer(doc as SavedSalePreOrder) }],
}
