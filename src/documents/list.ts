import type { Menu } from '@/components/list/kind'
import { isOn } from '@/common/session/settings'
import { toNumber, type Numeric } from '@/common/values/numbers'

/**
 * Which documents a list shows: those that count or those that are void, and where goods leave or come in later, those
 * that have moved or still wait. `field` tells that, and `usual` is the caption of all that count.
 */
export function states(way?: '出库' | '入库', field = '', usual = '默认状态'): Menu {
  const all = way && { [field]: '' }
  const choices = [
    ...(way
      ? [
          { text: `已${way}`, asks: { [field]: 1, isWriteBack: 0 } },
          { text: `待${way}`, asks: { [field]: 0, isWriteBack: 0 } },
        ]
      : []),
    { text: '已作废', asks: { ...all, isWriteBack: 1 } },
    { text: usual, asks: { ...all, isWriteBack: 0 } },
  ]
  return { choices, standard: choices.length - 1 }
}

/** Where single bills are written off, lists mark those that are still open: "未结清". */
export const isOpen = (setting: 'SaleWriteOff' | 'BuyWriteOff', { openAmt }: { openAmt: Numeric }) =>
  isOn(setting) && !!toNumber(openAmt)
