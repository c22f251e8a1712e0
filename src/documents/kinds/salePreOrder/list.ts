/*
 * Describes the history of customers' pre-orders: what is queried, how it can be narrowed, and how
 * a row becomes a card that opens its document. State menu and state tags are shared with the
 * other pre-order code. The refresh flag is also listed in salePreOrder.flags, and both spellings
 * have to agree.
 */
import { byAccount, byHandler, byMaker, byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { offerScope } from '@/common/session/dataScope'
import { $businessType, openDocument } from '@/common/trade/businessType'
import { states, stateTags, type PreOrderRow } from '../preOrder/list'

export const salePreOrderList: ListKind<PreOrderRow & { customName: string }> = {
  title: '预售历史',
  noun: '预售单',
  url: $appUrl.URL_SaleOffer_PageQuery,
  failed: '获取预售单失败！',
  id: 'offerId',
  date: 'offerDate',
  asks: { sortOrder: 'offer_date', sortType: 'desc' },
  // Names the same approval setting as ofCustomers.approval; change them together.
  scope: chosenBranch => offerScope('SaleApproval', chosenBranch),
  searchHint: '单号/客户/商品/整单备注',
  forgetsPeriod: 'always',
  menus: [states(['待转及部分转', 3])],
  filters: [byStore, byCustom, byAccount, byHandler, byMaker],
  // The assertion on stateTags matters, since spreading undefined into an array throws. A row
  // without attachments leaves false among its tags.
  card: order => ({
    title: order.customName,
    label: order.offerCode,
    amount: order.handleAmt,
    caption: '应收',
    tags: [...stateTags(order, '销售')!, order.isAnnexs === 1 && ['有附件']],
    figures: [['定金', order.depositAmt]],
    isVoid: order.isWriteBack === 1,
  }),
  open: order => openDocument($businessType.SaleOffer, order.offerId),
  add: { right: 'saleOffer.add', page: '/pages/saleModule/salePre/Add' },
  flag: 'isDorefreshSalePer',
}
