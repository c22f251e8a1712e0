import { day } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import type { Combo } from './combo'

/** A combo as lists show it. */
export interface ComboRow {
  comboId: string
  code: string
  name: string
  imageUrl: string | null
  /** Gifts are earned 1 by the count of goods, 2 by their amount. */
  giftType: number
  /** 1: only the tier that gives most, 2: every one that is reached. */
  giftRule: number
  remark: string | null
}

/** A combo with all that was agreed on for it. */
export interface SavedCombo extends ComboRow, Omit<Combo, 'name' | 'giftList'> {
  /** 1: on sale. */
  giftStatus: number
  /** Sold in 0 the shop, 1 the online shop, 2 both. */
  channelType: number
  /** Without one it is sold for ever. */
  beginDate: string | null
  endDate: string | null
  busiUserName: string
  branchName: string
  isWriteBack: number
  giftList: { giftId: string; name: string; giftCount: Numeric; giftAmount: Numeric }[] | null
}

/** How its gifts are earned, in words. */
export const rulesOf = ({ giftType, giftRule }: Pick<ComboRow, 'giftType' | 'giftRule'>) => [
  giftType === 2 ? '按金额' : '按数量',
  giftRule === 2 ? '达标全赠' : '仅赠一种',
]

export const daysOf = ({ beginDate, endDate }: SavedCombo) =>
  beginDate ? `${day(beginDate)}~${day(endDate)}` : '永久'

export const channelOf = ({ channelType }: SavedCombo) => ['线下', '网店'][channelType] ?? '线下及网店'
