/*
 * Lays out the detail page of goods that came in without a purchase, from the loaded document to
 * head, figures and facts. There is no partner, so the type of business stands at the head. The
 * only action is voiding, and it is gone once isWriteBack is 1.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { makeVoid } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { stockIn } from '.'

/**
 * Adds to the common document just what this page shows.
 */
interface SavedStockIn extends SavedDocument {
  instorageCode: string
  instorageDate: string
  typeName: string
  warehouseName: string
  inAmt: Numeric
}

export const stockInDetail: DetailKind<SavedStockIn> = {
  title: '其他入库详情',
  busiType: $businessType.InStorage,
  names: stockIn.names,
  param: 'returnId',
  url: $appUrl.URL_Instorage_Detail,
  failed: '获取入库单详情失败！',
  flags: stockIn.flags,

  head: doc => ['业务类型', doc.typeName],
  // A valid document has no stamp, hence undefined.
  stamp: doc => (doc.isWriteBack === 1 ? ['已作废', 'void'] : undefined),
  figures: doc => [['入库总额', doc.inAmt]],
  facts: doc => [
    ['单号', doc.instorageCode],
    ['业务日期', time(doc.instorageDate)],
    ['经手人', doc.busiUserName],
    ['入库仓库', doc.warehouseName],
  ],
  sections: [{ title: '入库商品', sheet: '商品信息' }],
  // Voiding is offered only at isWriteBack 0; otherwise false takes the button's place.
  actions: doc => [doc.isWriteBack === 0 && makeVoid('stockIn.void', $appUrl.URL_Instorage_WriteBack)],
}
