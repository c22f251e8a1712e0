/*
 * Describes the list of saved receipts: how it is queried and filtered, what a card shows of each
 * row, and where opening or adding leads. Cards and the write-off filter both heed the
 * SaleWriteOff setting, so that nothing is offered for writing off where the business does not do
 * so. The flag is one of those that the receipt's entry kind names too.
 */
import { byAccount, byHandler, byMaker, byOpen, byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { isOn } from '@/common/session/settings'
import { $businessType, openDocument } from '@/common/trade/businessType'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { states } from '@/documents/list'

/**
 * One row of the page query, leaner than the record that the detail page loads by receiveId.
 */
export interface ReceiptRow {
  receiveId: string
  receiveCode: string
  receiveDate: string
  customName: string
  receiveAmt: Numeric
  discountAmt: Numeric
  /** What of the money has not settled any bill yet. */
  openAmt: Numeric
  isWriteBack: number
  remark: string | null
}

/**
 * Without the setting this is 0 whatever the service sent, which also keeps the "可核" tag off the
 * card.
 */
const rest = ({ openAmt }: ReceiptRow) => (isOn('SaleWriteOff') ? toNumber(openAmt) : 0)

export const receiptList: ListKind<ReceiptRow> = {
  title: '收款记录',
  noun: '收款单',
  url: $appUrl.URL_CustomReceive_PageQuery,
  failed: '获取收款单信息失败！',
  id: 'receiveId',
  date: 'receiveDate',
  searchHint: '单号/客户/整单备注',
  period: { begin: '本月' },
  menus: [states()],
  filters: [
    byStore,
    byCustom,
    { ...byAccount, label: '收款账户' },
    {
      label: '核销状态',
      field: 'isNeedHx',
      choices: [
        { text: '全部', value: '' },
        { text: '可核销', value: '1' },
      ],
      isShown: byOpen('SaleWriteOff').isShown,
    },
    byHandler,
    byMaker,
  ],
  // A receipt of 100 with 40 still open gets the tag and the figure 40; once the rest is 0 the tag
  // goes, while the figure stays.
  card: receipt => ({
    title: receipt.customName,
    label: receipt.receiveCode,
    amount: receipt.receiveAmt,
    caption: '实收',
    tags: [receipt.isWriteBack === 1 && ['已作废', 'danger'], rest(receipt) > 0 && ['可核', 'warning']],
    figures: [
      ['优惠', receipt.discountAmt],
      ['剩余可核', rest(receipt)],
    ],
    notes: [receipt.remark],
    isVoid: receipt.isWriteBack === 1,
  }),
  totals: {
    url: $appUrl.URL_CustomReceive_PageQueryTotal,
    bar: ({ receiveAmt, discountAmt }) => [
      ['实收', receiveAmt],
      ['优惠', discountAmt],
    ],
  },
  // Only the id is handed on, since a row lacks fields that the detail page needs.
  open: ({ receiveId }) => openDocument($businessType.CustomReceive, receiveId),
  add: { right: 'receipt.add', page: '/pages/financeModule/customReceive/Add' },
  flag: 'isCustomReceiveAdd',
  leavesTo: '/pages/home/invoice/invoice',
}
