/*
 * Describes the page of one saved purchase: what it shows of the loaded document, and what can
 * still be done with it. The names of its fields and the flags come from the purchase kind, so a
 * change there reaches this page too. One settling helper, bound to 'BuyWriteOff', serves the
 * stamp, the mark on the debt, part of the facts and the test for write-offs. What the page offers
 * hangs on two fields: isWriteBack must be 0 for voiding, and inStatus must be 0 as well for
 * taking the goods in.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { time } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { makeVoid, moveGoods, print } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { supplierWriteOffs, settling, type Settled } from '@/documents/detail/settled'
import { navigateTo } from '@/shell/pages'
import { purchase } from '.'
import { purchaseSlip } from './slip'

export interface SavedPurchase extends SavedDocument, Settled {
  buyId: string
  buyCode: string
  buyDate: string
  supplierId: string
  supplierName: string
  warehouseId: string
  warehouseName: string
  accountName: string | null
  /** 0: the goods are still to come. */
  inStatus: number
  buyAmt: Numeric
  discountRate: Numeric
  discountAmt: Numeric
  depositAmt: Numeric
  otherFee: Numeric
  handleAmt: Numeric
  payAmt: Numeric
  offerId: string | null
  /**
   * Null where no pre-order stands behind the purchase. The link and the refusal to copy both
   * compare with null alone, so an empty text would count as a pre-order too.
   */
  offerCode: string | null
}

const settled = settling<SavedPurchase>('BuyWriteOff')

export const purchaseDetail: DetailKind<SavedPurchase> = {
  title: '进货单详情',
  busiType: $businessType.Buy,
  names: purchase.names,
  param: 'buyId',
  url: $appUrl.URL_Buy_Detail,
  failed: '获取进货单详情失败！',
  flags: purchase.flags,

  head: doc => ['供应商', doc.supplierName],
  stamp: settled.stamp,
  figures: doc => [
    ['应付', doc.handleAmt],
    ['实付', doc.payAmt],
    ['本单欠款', doc.openAmt, settled.owes(doc)],
  ],
  // The state of the goods comes last: inStatus 1 counts as arrived, any other value as not.
  facts: doc => [
    ['单号', doc.buyCode],
    ['业务日期', time(doc.buyDate)],
    ['经手人', doc.busiUserName],
    ...settled.facts(doc),
    ['入库仓库', doc.warehouseName],
    settled.state(doc, doc.inStatus === 1, '入库'),
  ],
  links: doc => [
    doc.offerCode !== null && {
      caption: '关联单据',
      text: doc.offerCode,
      page: '/pages/stockModule/preOrder/Detail',
      params: { offerId: doc.offerId },
    },
  ],
  writeOffs: {
    ...supplierWriteOffs,
    isUsed: settled.hasRecords,
    query: ({ supplierId, buyId }) => ({ supplierId, buyId }),
  },
  sections: [{ title: '进货商品', sheet: '进货信息', tax: 'BuyTax' }],
  // Rows that don't apply are false, hence the `!!` before the deposit: a plain 0 would stand in
  // the list instead. A deposit of 30 gives its row, one of 0 gives false.
  settlement: doc => [
    ['整单折扣', `${toNumber(doc.discountRate)}%`],
    ['整单优惠', doc.discountAmt, 'amount'],
    ['进货总额', doc.buyAmt, 'amount'],
    !!toNumber(doc.depositAmt) && ['扣除定金', doc.depositAmt, 'amount'],
    ['结算账户', doc.accountName],
    ['其他费用', doc.otherFee, 'amount'],
    ['应付', doc.handleAmt, 'sum'],
    ['实付', doc.payAmt, 'sum'],
  ],
  bar: [print(purchaseSlip)],
  // A void purchase can't be voided again but may still be copied, as the copy doesn't look at
  // isWriteBack.
  actions: doc => [
    doc.isWriteBack === 0 && makeVoid('buy.void', $appUrl.URL_Buy_WriteBack),
    {
      text: '复制',
      right: 'buy.add',
      // Gives the message to refuse with, or false where no pre-order is behind the purchase.
      refuses: ({ doc }) => doc.offerCode !== null && '此单据为预购单进货，不能复制',
      // The whole loaded document goes along, not just its id.
      run: ({ doc }) => navigateTo('/pages/stockModule/purchaseOrder/Copy', { data: doc }),
    },
  ],
  // Both tests are needed: a void purchase may still have inStatus 0, and its goods must not be
  // taken in.
  next: doc =>
    doc.isWriteBack === 0 && doc.inStatus === 0 && moveGoods('入库', $appUrl.URL_Buy_BatchInStorage),
}
