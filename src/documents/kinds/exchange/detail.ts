/*
 * Describes the detail page of an exchange, in which goods came back and others were issued. The
 * amounts go through exchangeSums, which picks the direction of the payment and thereby the
 * captions, while the state of settlement comes from the shared settling helper. The lines arrive
 * in one list and are split into two sections by exchaType. Status and isWriteBack decide which
 * buttons are offered.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import type { SavedLine } from '@/documents/copy'
import { makeVoid, moveGoods } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { customWriteOffs, settling, type Settled } from '@/documents/detail/settled'
import { issued } from '.'
import { exchangeSums, type ExchangeAmounts } from './sums'

interface ExchangedLine extends SavedLine {
  /** 0 came back, 1 was issued. */
  exchaType: number
}

interface SavedExchange extends SavedDocument, Settled, ExchangeAmounts {
  exchaId: string
  exchaCode: string
  exchaDate: string
  customId: string
  customName: string
  accountName: string | null
  otherFee: Numeric
  inWarehouseName: string
  outWarehouseName: string
  /** 0: the goods of both sides are still where they were. */
  status: number
}

const settled = settling<SavedExchange>('SaleWriteOff')

export const exchangeDetail: DetailKind<SavedExchange, ExchangedLine> = {
  title: '换售单详情',
  // Its pictures are kept with those of sales.
  busiType: $businessType.Sale,
  names: issued.names,
  param: 'exchaId',
  url: $appUrl.URL_Excha_Detail,
  failed: '获取销售单详情失败！',
  flags: issued.flags,

  head: doc => ['客户名称', doc.customName],
  stamp: settled.stamp,
  // Where both sides were worth the same there are no sums, and so no figures. With a receiveAmt
  // of 50 and a realReceiveAmt of 30 it shows 应收 50 and 实收 30, and openAmt as it was saved.
  figures: doc => {
    const sums = exchangeSums(doc)
    if (!sums) return []
    return [
      [sums.dueName, sums.due],
      [sums.paidName, sums.paid],
      ['欠款', doc.openAmt, settled.owes(doc)],
    ]
  },
  facts: doc => [
    ['单号', doc.exchaCode],
    ['业务日期', time(doc.exchaDate)],
    ['经手人', doc.busiUserName],
    ...settled.facts(doc),
    ['入库仓', doc.inWarehouseName],
    ['出库仓', doc.outWarehouseName],
    settled.state(doc, doc.status === 1, '出库'),
  ],
  writeOffs: {
    ...customWriteOffs,
    isUsed: settled.hasRecords,
    query: ({ customId, exchaId }) => ({ customId, exchaId }),
  },
  sections: [
    { title: '退回商品', holds: ({ exchaType }) => exchaType === 0, sheet: '销售信息', tax: 'SaleTax' },
    { title: '出售商品', holds: ({ exchaType }) => exchaType === 1, sheet: '销售信息', tax: 'SaleTax' },
  ],
  // otherFee goes through toNumber first, because an amount may be a text and "0.00" would count
  // as true. The account is listed even where nothing was due.
  settlement: doc => {
    const sums = exchangeSums(doc)
    return [
      ['结算账户', doc.accountName],
      !!toNumber(doc.otherFee) && ['其他费用', doc.otherFee, 'amount'],
      !!sums && [sums.dueName, sums.due, 'sum'],
      !!sums && [sums.paidName, sums.paid, 'sum'],
    ]
  },
  actions: doc => [doc.isWriteBack === 0 && makeVoid('exchange.void', $appUrl.URL_Excha_WriteBack)],
  // Goods can be moved out while status is 0 and the document is not void; after that no main
  // button is left.
  next: doc =>
    doc.isWriteBack === 0 && doc.status === 0 && moveGoods('出库', $appUrl.URL_Excha_BatchOutStorage),
}
