/*
 * Describes the history of purchase returns: its query, menu, filters and cards. It follows the
 * list of purchases, with outStatus in place of inStatus, but has no totals and no remark on its
 * cards. Debts go by 'BuyWriteOff' in the filter and in the tag, so the two must name the same
 * setting.
 */
import { byAccount, byHandler, byMaker, byOpen, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { bySupplier } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import { isOpen, states } from '@/documents/list'

interface PurchaseReturnRow {
  returnId: string
  returnCode: string
  returnDate: string
  supplierName: string
  retireAmt: Numeric
  realReturnAmt: Numeric
  openAmt: Numeric
  /**
   * 0 while the goods are still to go out; the card and the menu both go by this field.
   */
  outStatus: number
  isWriteBack: number
}

export const purchaseReturnList: ListKind<PurchaseReturnRow> = {
  title: '进退历史',
  noun: '进货退货单',
  url: $appUrl.URL_BuyReturn_PageQuery,
  failed: '获取进货退货单失败！',
  id: 'returnId',
  date: 'returnDate',
  searchHint: '单号/供应商/商品/整单备注',
  forgetsPeriod: 'always',
  menus: [states('出库', 'outStatus')],
  filters: [byStore, bySupplier, byWarehouse, byAccount, byOpen('BuyWriteOff'), byHandler, byMaker],
  // Void and waiting can't show together, as they need different values of isWriteBack: a void
  // return with outStatus 0 is tagged void but not waiting. Being void is also passed on as
  // isVoid, apart from the tag.
  card: back => ({
    title: back.supplierName,
    label: back.returnCode,
    amount: back.retireAmt,
    caption: '应退',
    tags: [
      back.isWriteBack === 1 && ['已作废', 'danger'],
      back.isWriteBack === 0 && back.outStatus === 0 && ['待出库', 'warning'],
      isOpen('BuyWriteOff', back) && ['未结清', 'warning'],
    ],
    figures: [
      ['实退', back.realReturnAmt],
      ['本单应退欠款', back.openAmt],
    ],
    isVoid: back.isWriteBack === 1,
  }),
  // The business type must fit the id: a returnId belongs to BuyReturn, not to Buy.
  open: back => openDocument($businessType.BuyReturn, back.returnId),
  add: { right: 'buyReturn.add', page: '/pages/stockModule/purchaseReturnOrder/Add' },
  flag: 'isPurchaseReturnOrderAdd',
}
