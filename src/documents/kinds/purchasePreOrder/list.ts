/*
 * Describes the history of pre-orders at suppliers, with its states and tags taken from the shared
 * pre-order list. The two open states given to the menu make seven choices, so its standard is 4 +
 * 2 = 6, the index of the last one, which stands for all.
 */
import { byAccount, byHandler, byMaker, byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { bySupplier } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { offerScope } from '@/common/session/dataScope'
import { $businessType, openDocument } from '@/common/trade/businessType'
import { states, stateTags, type PreOrderRow } from '../preOrder/list'

export const purchasePreOrderList: ListKind<PreOrderRow & { supplierName: string }> = {
  title: '预购历史',
  noun: '预购单',
  url: $appUrl.URL_BuyOffer_PageQuery,
  failed: '获取预购单失败！',
  id: 'offerId',
  date: 'offerDate',
  // Goes by the same 'BuyApproval' setting that atSuppliers names as its approval; the two belong
  // together.
  scope: chosenBranch => offerScope('BuyApproval', chosenBranch),
  searchHint: '单号/供应商/商品/整单备注',
  forgetsPeriod: 'always',
  menus: [states(['待转', 0], ['部分转', 1])],
  filters: [byStore, bySupplier, byAccount, byHandler, byMaker],
  // A row that is approved and turned as a whole, with offerStatus 2, gets no tag text, as
  // stateTags words only 0 and 1.
  card: order => ({
    title: order.supplierName,
    label: order.offerCode,
    amount: order.handleAmt,
    caption: '应付',
    tags: stateTags(order, '进货'),
    figures: [['定金', order.depositAmt]],
    notes: [order.remark],
    isVoid: order.isWriteBack === 1,
  }),
  // Opened by its own business type, as the id is an offerId and not that of a purchase.
  open: order => openDocument($businessType.BuyOffer, order.offerId),
  add: { right: 'buyOffer.add', page: '/pages/stockModule/preOrder/Add' },
  flag: 'isPreOrderAdd',
}
