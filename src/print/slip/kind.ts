import type { Fact } from '@/components/facts/facts'
import type { BusinessType } from '@/common/trade/businessType'
import { isKnown } from '@/common/values/filters'
import { fixed, type Numeric } from '@/common/values/numbers'
import type { WireNames } from '@/documents/kind'
import type { PaperSize, Sheets } from './sheets'

/** What a company can leave out of its receipts. */
export const fields = [
  ...(['warehouse', 'account', 'otherAmt', 'discountRate', 'discountAmt', 'depositAmt'] as const),
  ...(['deliver', 'totalReceviceAmt', 'remark'] as const),
]
/** What it can add to the goods; `price` hides the prices. */
export const goodsFields = ['barCode', 'taxRate', 'madeData', 'price'] as const
export type Field = (typeof fields)[number]
export type GoodsField = (typeof goodsFields)[number]

/** How a company wants the receipts of one kind. */
export interface Choices {
  header: string
  footer: string
  /** Texts that are printed as QR codes. */
  codes: string[]
  shows: Record<Field | GoodsField, boolean>
}

/** All that sets the receipt of one kind of document apart. */
export interface SlipKind<Doc> {
  busiType: BusinessType
  /** What it is called in the settings. */
  name: string
  /** What stands under the header. */
  title?: string
  names: Pick<WireNames, 'code' | 'date'> & Partial<WireNames>
  partner: (doc: Doc) => [caption: '客户' | '供应商', name: string]
  warehouse?: '出库仓库' | '入库仓库'
  /** Goods are taxed on every receipt, or where the company wants to see it. */
  tax?: 'always' | 'chosen'
  /** Values that share a line on wide paper. A line of two stays, though empty, when both are left out. */
  money: (doc: Doc, shows: Choices['shows'], size: PaperSize) => (false | Fact)[][]
  sheets: Sheets
  /** Ends most captions on wide paper, if not the plain colon. */
  colon?: '：'
  /** What the company can switch off, and what it can add to the goods, as their switches say. */
  fields: Partial<Record<Field, string>>
  goodsFields?: Record<GoodsField, string>
  /** The footer that a company begins with. */
  footer: '谢谢惠顾！' | '合作愉快！'
}

/** A figure by the name that its kind has for it. */
export const figure = (record: object, name?: string) => (record as Record<string, Numeric>)[name!]

/** An amount as receipts tell it, "-￥49.68"; what the user may not see is "--", as hidden prices are. */
export const amountText = (value: Numeric, sign = '') =>
  isKnown(value) ? fixed(value).replace(/^-?/, minus => `${minus}${sign}`) : '--'
