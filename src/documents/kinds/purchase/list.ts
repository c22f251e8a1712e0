/*
 * Describes the history of purchases: how it is queried, filtered, shown as cards, totalled and
 * opened. Each row becomes a card through a plain function of the row, with false standing in for
 * tags that don't apply. The invoicing of purchases is built on this same object, so a change to
 * the query or the card may show there too.
 */
import { byAccount, byHandler, byMaker, byOpen, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { bySupplier } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import { count } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { isOpen, states } from '@/documents/list'

export interface PurchaseRow {
  buyId: string
  buyCode: string
  buyDate: string
  supplierName: string
  busiUserName: string
  handleAmt: Numeric
  payAmt: Numeric
  openAmt: Numeric
  invoiceAmt: Numeric
  inStatus: number
  isWriteBack: number
  isInvoice: number
  remark: string | null
}

export const purchaseList: ListKind<PurchaseRow> = {
  title: '进货历史',
  noun: '进货单',
  url: $appUrl.URL_Buy_PageQuery,
  failed: '获取进货单失败！',
  id: 'buyId',
  date: 'buyDate',
  searchHint: '单号/供应商/商品/整单备注',
  menus: [states('入库', 'inStatus')],
  filters: [byStore, bySupplier, byWarehouse, byAccount, byOpen('BuyWriteOff'), byHandler, byMaker],
  // The first two tags exclude each other, since one needs isWriteBack 1 and the other 0: a void
  // purchase with inStatus 0 doesn't show as waiting for its goods. The tag for open debts is left
  // to isOpen and can stand beside the waiting one.
  card: buy => ({
    title: buy.supplierName,
    label: buy.buyCode,
    amount: buy.handleAmt,
    caption: '应付',
    tags: [
      buy.isWriteBack === 1 && ['已作废', 'danger'],
      buy.isWriteBack === 0 && buy.inStatus === 0 && ['待入库', 'warning'],
      isOpen('BuyWriteOff', buy) && ['未结清', 'warning'],
    ],
    figures: [
      ['实付', buy.payAmt],
      ['本单应付欠款', buy.openAmt],
    ],
    notes: [buy.remark],
    isVoid: buy.isWriteBack === 1,
  }),
  totals: {
    url: $appUrl.URL_Buy_DetailPageTotal,
    betweenDays: true,
    // The same realAmt comes back as the last row of the fuller totals, so both must keep reading
    // one field.
    bar: ({ realAmt }) => [['合计进货额', realAmt]],
    // The quantity is formatted by count and carries no 'amount' mark, which is for the rows that
    // hold money.
    more: ({ buyAmt, buyCount, taxAmt, realAmt }) => [
      ['进货额', buyAmt, 'amount'],
      ['进货量', count(buyCount)],
      ['税额', taxAmt, 'amount'],
      ['税后金额', realAmt, 'amount'],
    ],
  },
  open: buy => openDocument($businessType.Buy, buy.buyId),
  add: { right: 'buy.add', page: '/pages/stockModule/purchaseOrder/Add' },
  flag: 'isDorefreshPurchaseOrder',
}
