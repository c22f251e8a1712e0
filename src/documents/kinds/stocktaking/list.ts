/*
 * Describes the history of stocktakings: what the service is asked for, how a row becomes a card,
 * and where a tap leads. The menu starts at its third choice, which leaves out void documents but,
 * with editStatus null, names no state of drafts.
 */
import { byHandler, byMaker, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'

interface StocktakingRow {
  invtakId: string
  invtakCode: string
  invtakDate: string
  warehouseName: string
  /**
   * 1 means void: it sets both the tag and isVoid on the card.
   */
  isWriteBack: number
  /** 0: a draft. */
  editStatus: number
  /** 1: something was lost or found. */
  invtakStatus: number
  surplusAmt: Numeric
  lostAmt: Numeric
}

export const stocktakingList: ListKind<StocktakingRow> = {
  title: '盘点历史',
  noun: '盘点单',
  url: $appUrl.URL_Invtak_PageQuery,
  failed: '获取数据失败！请检查网络',
  id: 'invtakId',
  date: 'invtakDate',
  searchHint: '单号/商品/整单备注',
  forgetsPeriod: 'always',
  menus: [
    {
      choices: [
        { text: '已作废', asks: { isWriteBack: 1, editStatus: null } },
        { text: '草稿', asks: { isWriteBack: 0, editStatus: 0 } },
        { text: '默认状态', asks: { isWriteBack: 0, editStatus: null } },
      ],
      standard: 2,
    },
  ],
  filters: [byStore, byWarehouse, byHandler, byMaker],
  // The tags are tested one by one, so a void stocktaking with a difference carries two; a
  // condition that fails leaves false in the list.
  card: doc => ({
    title: doc.warehouseName,
    label: doc.invtakCode,
    tags: [
      doc.isWriteBack === 1 && ['已作废', 'danger'],
      doc.invtakStatus === 1 && ['有盈亏', 'warning'],
      doc.editStatus === 0 && ['草稿', 'primary'],
    ],
    figures: [
      ['盘盈', doc.surplusAmt],
      ['盘亏', doc.lostAmt],
    ],
    isVoid: doc.isWriteBack === 1,
  }),
  open: doc => openDocument($businessType.Inventory, doc.invtakId),
  add: { right: 'stocktaking.add', page: '/pages/stockModule/inventory/Add' },
  flag: 'isDorefreshInventory',
}
