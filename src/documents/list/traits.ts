import type { Right } from '@/common/session/permission'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { BusinessType } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import type { PartnerChoice } from '../partner'
import type { FilterCell } from './filters'

/** Fields of a query; an empty one narrows nothing. */
export type Conditions = Record<string, string | number | null>

/** An entry of the drop-down bar: its choices, each with what it asks for. */
export interface Menu {
  choices: { text: string; asks: Conditions }[]
  /** The position that a page opened with `statusVal` leaves, and to which "查询" returns. */
  standard: number
  /** A keyword looks through every choice of it, unless this is set. */
  holdsOnSearch?: true
}

/** What a list shows of a document. */
interface ListCard {
  title: string
  label?: string
  tags?: (false | [text: string, type?: 'warning' | 'danger'])[]
  amount?: Numeric
  /** Under the amount: what is still open of it ("未结清"), or else what it is. */
  open?: string | false
  caption?: string
  notes?: (string | null)[]
  isVoid?: boolean
}

/** The sums over everything that a list finds. */
export interface Totals {
  url: string
  /** They are asked for only between two days: over all years they would say little. */
  betweenDays?: true
  /** The sum on the foot bar, shown unless it is 0; "更多" opens the others. */
  main: [caption: string, field: string]
  more: (sums: Record<string, number>) => (false | [caption: string, amount: Numeric])[]
}

/** All that sets the list of one kind of document apart. */
export interface ListKind<Row extends object> {
  title: string
  busiType: BusinessType
  url: string
  failed: string
  /** The fields of a row that hold its id and its business date. */
  id: keyof Row
  date: keyof Row
  /** What it asks for always. */
  asks?: Conditions
  searchHint: string
  /** Captions of two periods, if otherwise. */
  period?: { week: string; all: string }
  /** A keyword and "查询" look through all days again. */
  forgetsPeriod?: true
  menus: Menu[]
  /** What its filter panel has beside store, handler and maker. */
  partner?: PartnerChoice
  filters: FilterCell[]
  /** The flag of "setFinance" under which bills are written off, and the panel can ask for the open ones. */
  writeOff?: 'SaleWriteOff' | 'BuyWriteOff'
  card: (row: Row) => ListCard
  /** What else can be done with a row, in a button of its own. */
  action?: { text: (row: Row) => string; run: (row: Row) => unknown }
  totals?: Totals
  /** How a new document is begun. */
  add: { right: Right; page: string }
  flag: RefreshFlag
  /** The tab to which the way back leads, if not to the one from which the user came. */
  leavesTo?: string
}
