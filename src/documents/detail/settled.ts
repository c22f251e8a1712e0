import { isOn } from '@/common/session/settings'
import { isKnown, money } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import type { Fact, Facts } from '@/components/facts/facts'
import { difference, openAmount } from '../money'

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
  /** Whoever may not see what a bill comes to learns nothing of its state either. */
  const isSeen = (doc: Doc) => isKnown(amounts(doc)[0])
  const left = (doc: Doc) => difference(...amounts(doc))
  const open = (doc: Doc) => openAmount(...amounts(doc), doc.hxAmount)
  return {
    isUsed,
    owed: (doc: Doc) => (isSeen(doc) ? left(doc) : null),
    open,
    /** A void document settles nothing any more. */
    hasRecords: (doc: Doc) => isUsed() && !doc.isWriteBack && doc.hxStatus !== 0,
    state: movedState,
    /** A document that was settled since is no open debt any more, whatever was left to pay at first. */
    owes: (doc: Doc) => doc.isWriteBack === 0 && (isUsed() ? open(doc) : left(doc)) > 0,
    stamp(doc: Doc): [text: string, look?: 'done' | 'void'] | undefined {
      if (doc.isWriteBack === 1) return ['已作废', 'void']
      if (isUsed() && isSeen(doc)) return open(doc) > 0 ? ['未结清'] : ['已结清', 'done']
    },
    facts(doc: Doc): Facts {
      if (doc.isWriteBack === 1 || !isUsed() || left(doc) <= 0) return []
      return [
        ['本单已核', money(doc.hxAmount)],
        ['核销状态', ...states[doc.hxStatus as 0 | 1 | 2]],
      ]
    },
  }
}
