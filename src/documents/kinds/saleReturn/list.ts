/*
 * Describes the history of customer returns: the query with its filters, the card made of each
 * row, and totals that come from a request of their own. The period starts with the current month.
 * Sorting names the column return_date, while the row's field is returnDate, so the two spellings
 * are not interchangeable.
 */
import { byAccount, byHandler, byMaker, byOpen, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import { isOpen, states } from '@/documents/list'

/**
 * One row of the page query. It holds what the card needs, not the full document of the detail
 * page.
 */
export interface SaleReturnRow {
  returnId: string
  returnCode: string
  returnDate: string
  customName: string
  retireAmt: Numeric
  realReturnAmt: Numeric
  /** What he still gets; below 0 he got too much. */
  openAmt: Numeric
  /**
   * 0 as long as the goods have not been taken in.
   */
  inStatus: number
  /**
   * 1 once the return is void, 0 while it counts.
   */
  isWriteBack: number
  isAnnexs: number
}

export const saleReturnList: ListKind<SaleReturnRow> = {
  title: '销退历史',
  noun: '销售退货单',
  url: $appUrl.URL_SaleReturn_PageQuery,
  failed: '获取销售退货单失败！',
  id: 'returnId',
  date: 'returnDate',
  asks: { sortType: 'desc', sortOrder: 'return_date' },
  searchHint: '单号/客户/商品/整单备注',
  period: { begin: '本月' },
  menus: [states('入库', 'inStatus')],
  filters: [byStore, byCustom, byWarehouse, byAccount, byOpen('SaleWriteOff'), byHandler, byMaker],
  // Tags whose test fails stay behind as false. 已作废 and 待入库 exclude each other, as they need
  // isWriteBack 1 and 0: a valid row with inStatus 0 waits for its goods, and the same row once
  // void shows just the first. Whether it is unsettled is left to isOpen, under the same setting
  // as the filter.
  card: back => ({
    title: back.customName,
    label: back.returnCode,
    amount: back.retireAmt,
    caption: '应退',
    tags: [
      back.isWriteBack === 1 && ['已作废', 'danger'],
      back.isWriteBack === 0 && back.inStatus === 0 && ['待入库', 'warning'],
      isOpen('SaleWriteOff', back) && ['未结清', 'warning'],
      back.isAnnexs === 1 && ['附件'],
    ],
    figures: [
      ['实退', back.realReturnAmt],
      ['本单应退欠款', back.openAmt],
    ],
    isVoid: back.isWriteBack === 1,
  }),
  totals: {
    url: $appUrl.URL_SaleReturn_PageQueryTotal,
    bar: ({ returnAmt }) => [['合计应退', returnAmt]],
    // These sums are taken from the totals reply, not added up from the loaded rows, so they do
    // not depend on how far the list was scrolled.
    more: ({ returnAmt, realReturnAmt, otherFee, openAmt }) => [
      otherFee !== 0 && ['其他费用', otherFee, 'amount'],
      ['应退合计', returnAmt, 'amount'],
      ['实退合计', realReturnAmt, 'amount'],
      ['应退欠款', openAmt, 'amount'],
    ],
  },
  open: back => openDocument($businessType.SaleReturn, back.returnId),
  add: { right: 'saleReturn.add', page: '/pages/saleModule/saleReturn/Add' },
  flag: 'isDorefreshSaleReturn',
}
