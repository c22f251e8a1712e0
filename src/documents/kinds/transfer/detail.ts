/*
 * Describes the detail page of a transfer between two warehouses. It borrows names and flags from
 * the transfer kind, so saving and viewing agree on them. outStatus drives the stamp and the next
 * step, and isOpen guards both things that can be done to the document.
 */
import { $appUrl } from '@/common/request/appUrl'
import { isOfOtherStore } from '@/common/session/scope'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { makeVoid, moveGoods } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { transfer } from '.'

interface SavedTransfer extends SavedDocument {
  transCode: string
  transDate: string
  branchId: string
  isBetweenStores: number
  outWarehouseName: string
  inWarehouseName: string
  accountName: string | null
  otherFee: Numeric
  /** 0: the goods still lie where they were. */
  outStatus: number
  sendName: string | null
  sendLinkPhone: string | null
  sendAddress: string | null
}

/**
 * A transfer that belongs to another store can be read here, but neither made void nor sent out.
 */
const isOpen = (doc: SavedTransfer) => doc.isWriteBack === 0 && !isOfOtherStore(doc)

export const transferDetail: DetailKind<SavedTransfer> = {
  title: '调拨详情',
  busiType: $businessType.Transfer,
  names: transfer.names,
  param: 'returnId',
  url: $appUrl.URL_Trans_Detail,
  failed: '获取调拨单详情失败！',
  flags: transfer.flags,

  head: doc => ['调出仓库', doc.outWarehouseName],
  stamp(doc) {
    // Tested first, so a transfer that was sent out and then made void shows as void.
    if (doc.isWriteBack === 1) return ['已作废', 'void']
    return doc.outStatus === 1 ? ['已出库', 'done'] : ['待出库']
  },
  facts: doc => [
    ['单号', doc.transCode],
    ['业务日期', time(doc.transDate)],
    ['经手人', doc.busiUserName],
    ['调入仓库', doc.inWarehouseName],
    !!toNumber(doc.otherFee) && ['其他费用', doc.otherFee, 'amount'],
    !!toNumber(doc.otherFee) && ['结算账户', doc.accountName],
    !!doc.sendName && ['收货人', doc.sendName],
    !!doc.sendLinkPhone && ['收货电话', doc.sendLinkPhone],
    !!doc.sendAddress && ['收货地址', doc.sendAddress],
  ],
  sections: [{ title: '出库商品', countName: '调出' }],
  actions: doc => [isOpen(doc) && makeVoid('transfer.void', $appUrl.URL_Trans_WriteBack)],
  // Sending out is offered only at outStatus 0; a transfer saved with outStatus 1 has that step
  // behind it.
  next: doc => isOpen(doc) && doc.outStatus === 0 && moveGoods('出库', $appUrl.URL_Trans_BatchOutStorage),
}
