import { $appUrl } from '@/common/request/appUrl'
import { isOn } from '@/common/session/settings'
import { isKnown, money } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import type { Fact, Facts } from '@/components/facts/facts'
import type { WriteOffTraits } from './kind'

/** A bill or a return whose company settles single documents against each other. */
export interface Settled {
  isWriteBack: number
  /** 0 nothing written off, 1 a part, 2 all. */
  hxStatus: number
  hxAmount: Numeric
  /** What is still open of it; null for whoever may not see what it comes to. */
  openAmt: Numeric
}

const states = [
  ['未核销', 'warning'],
  ['部分核销', 'warning'],
  ['已全部核销', 'success'],
] as const

/** Whether the goods of a document have moved, in a word. */
function movedState(
  { isWriteBack }: Pick<Settled, 'isWriteBack'>,
  isMoved: boolean,
  way: '出库' | '入库',
): Fact {
  if (isWriteBack === 1) return ['单据状态', '已作废', 'danger']
  return isMoved ? ['单据状态', `已${way}`, 'success'] : ['单据状态', `待${way}`, 'warning']
}

/**
 * What a saved document tells of its settlement, on the side of customers or of suppliers: whether it is open, which is
 * stamped on it, and how much was written off since.
 */
export function settling<Doc extends Settled>(setting: 'SaleWriteOff' | 'BuyWriteOff') {
  const isUsed = () => isOn(setting)
  return {
    /** A void document settles nothing any more. */
    hasRecords: (doc: Doc) => isUsed() && !doc.isWriteBack && doc.hxStatus !== 0,
    state: movedState,
    owes: (doc: Doc) => !!toNumber(doc.openAmt),
    stamp(doc: Doc): [text: string, look?: 'done' | 'void'] | undefined {
      if (doc.isWriteBack === 1) return ['已作废', 'void']
      // Whoever may not see what a bill comes to learns nothing of its state either.
      if (isUsed() && isKnown(doc.openAmt)) return toNumber(doc.openAmt) ? ['未结清'] : ['已结清', 'done']
    },
    facts(doc: Doc): Facts {
      if (doc.isWriteBack === 1 || !isKnown(doc.openAmt)) return []
      // Nothing was left to pay.
      if (!toNumber(doc.openAmt) && doc.hxStatus === 0) return []
      return [
        // Without it, nobody could tell why less is open than was left to pay.
        (isUsed() || !!toNumber(doc.hxAmount)) && ['本单已核', money(doc.hxAmount)],
        isUsed() && ['核销状态', ...states[doc.hxStatus as 0 | 1 | 2]],
      ]
    },
  }
}

/** What settles a customer's bills, and what these are. Any of them can do either: an exchange, goods refunded too much. */
export const customWriteOffs = {
  url: $appUrl.URL_CustomReceive_PageQuerForHx,
  queryTypes: [0, 1],
  kinds: {
    receive: ['收款单', '/pages/financeModule/customReceive/Detail'],
    return: ['退货单', '/pages/saleModule/saleReturn/Detail'],
    excha: ['换售单', '/pages/saleModule/saleExcha/Detail'],
    sale: ['销售单', '/pages/saleModule/sale/Detail'],
  },
} satisfies Partial<WriteOffTraits<never>>

/** The same with suppliers. */
export const supplierWriteOffs = {
  url: $appUrl.URL_SupplierPay_PageQuerForHx,
  queryTypes: [0, 1],
  kinds: {
    pay: ['付款单', '/pages/financeModule/supplierPay/Detail'],
    return: ['退货单', '/pages/stockModule/purchaseReturnOrder/Detail'],
    buy: ['进货单', '/pages/stockModule/purchaseOrder/Detail'],
  },
} satisfies Partial<WriteOffTraits<never>>
