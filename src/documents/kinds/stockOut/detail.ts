/*
 * Lays out the detail page of goods that left without a sale. It shows type, warehouse and goods
 * but no amounts, since this kind saves none. Voiding is the only action.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import { makeVoid } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { stockOut } from '.'

/**
 * Holds no amount, unlike its counterpart for incoming goods.
 */
interface SavedStockOut extends SavedDocument {
  outstorageCode: string
  outstorageDate: string
  typeName: string
  warehouseName: string
}

export const stockOutDetail: DetailKind<SavedStockOut> = {
  title: '其他出库详情',
  busiType: $businessType.OutStorage,
  names: stockOut.names,
  param: 'returnId',
  url: $appUrl.URL_Outstorage_Detail,
  failed: '获取出库单详情失败！',
  flags: stockOut.flags,

  head: doc => ['业务类型', doc.typeName],
  // Only a void document is stamped.
  stamp: doc => (doc.isWriteBack === 1 ? ['已作废', 'void'] : undefined),
  facts: doc => [
    ['单号', doc.outstorageCode],
    ['业务日期', time(doc.outstorageDate)],
    ['经手人', doc.busiUserName],
    ['出库仓库', doc.warehouseName],
  ],
  sections: [{ title: '出库商品', countName: '出库' }],
  // Once the document is void, false replaces the button, so it cannot be voided twice from here.
  actions: doc => [doc.isWriteBack === 0 && makeVoid('stockOut.void', $appUrl.URL_Outstorage_WriteBack)],
}
