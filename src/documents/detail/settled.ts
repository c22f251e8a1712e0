import { isOn } from '@/common/session/settings'
import { money } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import type { Fact, Facts } from '@/components/facts/facts'
import { difference, stillOpen } from '../money'

/** A bill or a return whose company settles single documents against each other. */
export interface Settled {
  isWriteBack: number
  /** 0 nothing written off, 1 a part, 2 all. */
  hxStatus: number
  hxAmount: Numeric
}

const states = [
  ['未核销', 'warning'],
  ['部分核销', 'warning'],
  ['已全部核销', 'success'],
] as const

/** Whether the goods of a document have moved, in a word. */
export function movedState(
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
export function settling<Doc extends Settled>(
  setting: 'SaleWriteOff' | 'BuyWriteOff',
  amounts: (doc: Doc) => [due: Numeric, paid: Numeric],
) {
  const isUsed = () => isOn(setting)
  const owed = (doc: Doc) => stillOpen(doc, ...amounts(doc))
  return {
    owed,
    /** A void document settles nothing any more. */
    hasRecords: (doc: Doc) => isUsed() && !doc.isWriteBack && doc.hxStatus !== 0,
    state: movedState,
    owes: (doc: Doc) => !!owed(doc),
    stamp(doc: Doc): [text: string, look?: 'done' | 'void'] | undefined {
      if (doc.isWriteBack === 1) return ['已作废', 'void']
      // Whoever may not see what a bill comes to learns nothing of its state either.
      if (isUsed() && owed(doc) !== null) return owed(doc) ? ['未结清'] : ['已结清', 'done']
    },
    facts(doc: Doc): Facts {
      if (doc.isWriteBack === 1 || difference(...amounts(doc)) <= 0) return []
      return [
        // Without it, nobody could tell why less is open than was left to pay.
        (isUsed() || !!toNumber(doc.hxAmount)) && ['本单已核', money(doc.hxAmount)],
        isUsed() && ['核销状态', ...states[doc.hxStatus as 0 | 1 | 2]],
      ]
    },
  }
}
