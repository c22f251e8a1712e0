import { $businessType, type BusinessType } from '@/common/trade/businessType'
import { money } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'

/** What customers have here and fetch later: money that they paid ahead, or goods that they left. */
export interface StoredKind {
  noun: '储值' | '寄存'
  /** How lists are asked for the one or the other. */
  czType: 1 | 2
  busiType: BusinessType
  subject: 'storedValue' | 'deposit'
  /** Goods are counted, money has none. */
  unit?: '件'
  goods: '限定商品' | '寄存商品'
  /** What a sale took of it. */
  picked: '使用储值' | '提量'
}

export const storedValue: StoredKind = {
  noun: '储值',
  czType: 1,
  busiType: $businessType.CustomCZ,
  subject: 'storedValue',
  goods: '限定商品',
  picked: '使用储值',
}

export const deposit: StoredKind = {
  noun: '寄存',
  czType: 2,
  busiType: $businessType.CustomJC,
  subject: 'deposit',
  unit: '件',
  goods: '寄存商品',
  picked: '提量',
}

/** "￥120.00", or "12件". */
export const told = ({ unit }: StoredKind, amount: Numeric) =>
  unit ? `${toNumber(amount)}${unit}` : `￥${money(amount)}`
