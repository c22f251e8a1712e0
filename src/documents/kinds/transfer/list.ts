/*
 * Describes the history of transfers: the query, the filters and the card of each row. The
 * warehouse filter is used twice, with its own label and field for either end, so goods can be
 * traced by where they left or where they went.
 */
import { byHandler, byMaker, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { mayDo } from '@/common/session/permission'
import { $businessType, openDocument } from '@/common/trade/businessType'
import { states } from '@/documents/list'

interface TransferRow {
  transId: string
  transCode: string
  transDate: string
  outWarehouseName: string
  inWarehouseName: string
  /** All its goods. */
  productName: string
  /**
   * 0 means that the goods have not been sent out.
   */
  outStatus: number
  isWriteBack: number
}

export const transferList: ListKind<TransferRow> = {
  title: '调拨历史',
  noun: '调拨单',
  url: $appUrl.URL_Trans_PageQuery,
  failed: '获取数据失败！请检查网络',
  id: 'transId',
  date: 'transDate',
  searchHint: '单号/商品/整单备注',
  forgetsPeriod: 'always',
  menus: [states()],
  filters: [
    byStore,
    { ...byWarehouse, label: '调出仓库', field: 'outWarehouseId' },
    { ...byWarehouse, label: '调入仓库', field: 'inWarehouseId' },
    byHandler,
    byMaker,
  ],
  // The tag for waiting goods also needs isWriteBack 0, so a void transfer never looks as if it
  // still had to be sent.
  card: doc => ({
    title: `${doc.outWarehouseName} → ${doc.inWarehouseName}`,
    label: doc.transCode,
    tags: [
      doc.isWriteBack === 1 && ['已作废', 'danger'],
      doc.isWriteBack === 0 && doc.outStatus === 0 && ['待出库', 'warning'],
    ],
    notes: [doc.productName],
    isVoid: doc.isWriteBack === 1,
  }),
  // Without the right the expression stops at false and no page opens.
  open: doc => mayDo('transfer.see') && openDocument($businessType.Transfer, doc.transId),
  add: { right: 'transfer.add', page: '/pages/stockModule/transfer/Add' },
  flag: 'isDorefreshTransfer',
}
