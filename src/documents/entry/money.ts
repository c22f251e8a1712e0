import type { PartnerChoice } from '@/components/pickers/partners'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { BusinessType } from '@/common/trade/businessType'

/** What sets one kind of document about money apart while it is written. */
export interface MoneyKind {
  title: string
  busiType: BusinessType
  /** What its number and its date are called. */
  code: string
  date: string
  dateLabel: string
  save: string
  /** The lists that show it, or the balances that it changes. */
  flags: RefreshFlag[]
  /** Its number stands on the form. */
  showsCode?: true
  /** Nobody is named for it. */
  hasNoHandler?: true
}

/** Money between the company and a partner that lowers what one owes the other. */
export interface PaymentKind extends MoneyKind {
  partner: PartnerChoice
  /** What he owes, or is owed. */
  debt: string
  account: string
  paid: { field: string; label: string; hint: string; missing: string }
  discount: string
  sum: string
  /** What more than that is called. */
  ahead: string
}
