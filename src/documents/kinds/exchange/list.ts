/*
 * Describes the history list of exchanges: its query, filters, cards and the way to a document. A
 * row carries two pairs of amounts, and exchangeSums reduces them to the pair that applies, with
 * its captions. Each card is built around that result, which is missing where both sides were
 * worth the same.
 */
import { byAccount, byHandler, byMaker, byOpen, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import { isOpen, states } from '@/documents/list'
import { exchangeSums, type ExchangeAmounts } from './sums'

interface ExchangeRow extends ExchangeAmounts {
  exchaId: string
  exchaCode: string
  exchaDate: string
  customName: string
  /** What is still open of it, for the customer or for us. */
  openAmt: Numeric
  isWriteBack: number
  /** 0: the goods of both sides are still where they were. */
  status: number
  isAnnexs: number
  remark: string | null
}

export const exchangeList: ListKind<ExchangeRow> = {
  title: '换售历史',
  noun: '换售单',
  url: $appUrl.URL_Excha_PageQuery,
  failed: '获取销售单失败！',
  id: 'exchaId',
  date: 'exchaDate',
  searchHint: '单号/客户/商品/整单备注',
  period: { week: '近7天', all: '所有' },
  menus: [states('出库', 'status', '默认')],
  filters: [
    byStore,
    byCustom,
    { ...byWarehouse, label: '退回仓库', field: 'inWarehouseId' },
    { ...byWarehouse, label: '出售仓库', field: 'outWarehouseId' },
    byAccount,
    byOpen('SaleWriteOff'),
    byHandler,
    byMaker,
  ],
  // Without sums the card has no amount, no caption and no figures, and is never marked as open.
  // With a payAmt of 20 and a realPayAmt of 5 it shows 应退 20 above 实退 5. The tag for goods still
  // to be moved out needs isWriteBack to be 0 as well, so a void exchange does not ask for work.
  card: doc => {
    const sums = exchangeSums(doc)
    return {
      title: doc.customName,
      label: doc.exchaCode,
      ...(sums && { amount: sums.due, caption: sums.dueName }),
      // Who owes it to whom still has to be told.
      open: !!sums && isOpen('SaleWriteOff', doc) && `${sums.dueName}　未结清`,
      tags: [
        doc.isWriteBack === 1 && ['已作废', 'danger'],
        doc.isWriteBack === 0 && doc.status === 0 && ['待出库', 'warning'],
        doc.isAnnexs === 1 && ['附件'],
      ],
      figures: sums && [
        [sums.paidName, sums.paid],
        ['欠款', doc.openAmt],
      ],
      notes: [doc.remark],
      isVoid: doc.isWriteBack === 1,
    }
  },
  open: doc => openDocument($businessType.saleExcha, doc.exchaId),
  add: { right: 'exchange.add', page: '/pages/saleModule/saleExcha/Add' },
  flag: 'isDorefreshExchaList',
}
