/*
 * Describes the history of goods that came in without a purchase: query, filters, and the card
 * that stands for a row and opens its document. The type filter uses the same picker as the form,
 * so both offer the same types.
 */
import { byHandler, byMaker, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { kvoInType } from '@/components/pickers'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import { states } from '@/documents/list'

/**
 * A row as the page query returns it; isWriteBack 1 means it is void.
 */
interface StockInRow {
  instorageId: string
  instorageCode: string
  instorageDate: string
  typeName: string
  inAmt: Numeric
  /** All its goods. */
  productName: string
  isWriteBack: number
}

export const stockInList: ListKind<StockInRow> = {
  title: '其他入库历史',
  noun: '入库单',
  url: $appUrl.URL_Instorage_PageQuery,
  failed: '获取数据失败！请检查网络',
  id: 'instorageId',
  date: 'instorageDate',
  searchHint: '单号/商品/整单备注',
  forgetsPeriod: 'always',
  menus: [states()],
  filters: [
    byStore,
    { label: '入库类型', field: 'typeId', kind: kvoInType },
    byWarehouse,
    byHandler,
    byMaker,
  ],
  // The type serves as title, as there is no partner to name. Being void shows twice, as a tag and
  // through isVoid.
  card: doc => ({
    title: doc.typeName,
    label: doc.instorageCode,
    amount: doc.inAmt,
    tags: [doc.isWriteBack === 1 && ['已作废', 'danger']],
    notes: [doc.productName],
    isVoid: doc.isWriteBack === 1,
  }),
  // Opening needs the business type along with the id, since openDocument serves several kinds.
  open: doc => openDocument($businessType.InStorage, doc.instorageId),
  add: { right: 'stockIn.add', page: '/pages/stockModule/otherGo/Add' },
  flag: 'isDorefreshInstorage',
}
