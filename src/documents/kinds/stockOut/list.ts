/*
 * Describes the history of goods that left without a sale, from query and filters to the card that
 * opens a document. Its type filter and the form share one picker. Rows carry no amount, so the
 * cards show none.
 */
import { byHandler, byMaker, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { kvoOutType } from '@/components/pickers'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument } from '@/common/trade/businessType'
import { states } from '@/documents/list'

/**
 * A row as the page query returns it; isWriteBack is 1 when it is void.
 */
interface StockOutRow {
  outstorageId: string
  outstorageCode: string
  outstorageDate: string
  typeName: string
  /** All its goods. */
  productName: string
  isWriteBack: number
}

export const stockOutList: ListKind<StockOutRow> = {
  title: '其他出库历史',
  noun: '出库单',
  url: $appUrl.URL_Outstorage_PageQuery,
  failed: '获取数据失败！请检查网络',
  id: 'outstorageId',
  date: 'outstorageDate',
  searchHint: '单号/商品/整单备注',
  forgetsPeriod: 'always',
  menus: [states()],
  filters: [
    byStore,
    { label: '出库类型', field: 'typeId', kind: kvoOutType },
    byWarehouse,
    byHandler,
    byMaker,
  ],
  // The type is the title and the goods are the note. A void row is marked by its tag and by
  // isVoid, both from the same test.
  card: doc => ({
    title: doc.typeName,
    label: doc.outstorageCode,
    tags: [doc.isWriteBack === 1 && ['已作废', 'danger']],
    notes: [doc.productName],
    isVoid: doc.isWriteBack === 1,
  }),
  // The row's id alone does not tell which kind to open, so the business type goes with it.
  open: doc => openDocument($businessType.OutStorage, doc.outstorageId),
  add: { right: 'stockOut.add', page: '/pages/stockModule/otherOut/Add' },
  flag: 'isDorefreshOutstorage',
}
