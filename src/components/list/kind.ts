import type { Facts } from '@/components/facts/facts'
import type { Action } from '@/common/page/action'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { Right } from '@/common/session/permission'
import type { Numeric } from '@/common/values/numbers'
import type { Period } from '@/common/values/periods'
import type { FilterCell } from './filters'

/** Fields of a query; an empty one narrows nothing. */
export type Conditions = Record<string, string | number | null | undefined>

/** An entry of the drop-down bar: its choices, each with what it asks for. */
export interface Menu {
  choices: { text: string; asks: Conditions }[]
  /** The choice that a list begins with, by its place in `choices`, unless it was opened for another; "查询" returns to it. */
  standard: number
  /** A keyword looks through the standard choice, or through this one where that hides some; or the choice holds. */
  onSearch?: number
  holdsOnSearch?: true
  /** "查询" in the panel leaves what is chosen. */
  holdsOnFilter?: true
}

type Amounts = (false | [caption: string, amount: Numeric])[]

/** What a list shows of a record. */
export interface ListCard {
  title: string
  label?: string | null
  tags?: (false | [text: string, type?: 'primary' | 'success' | 'warning' | 'danger'])[]
  /** The figure that matters most; null where it is not known. */
  amount?: Numeric
  /** Or how many, where that matters most: pieces, points. */
  count?: string | number
  /** It came in. */
  isIn?: boolean
  /** Under the amount: what is still open of it ("未结清"), or else what it is. */
  open?: string | false
  caption?: string
  /** Further amounts; those of 0 are left out. */
  figures?: Amounts
  notes?: (string | false | null)[]
  /** Void, or stopped: it stands back. */
  isVoid?: boolean
}

/** The sums over everything that a list finds. A reply that is one bare number is called `sum`. */
export interface Totals {
  url: string
  /** They are asked for only between two days: over all years they would say little. */
  betweenDays?: true
  /** The sums in the foot, which goes when they are 0. */
  bar: (sums: Record<string, number>) => [caption: string, amount: Numeric][]
  /** Behind "更多": further sums in a sheet, or a page of their own. */
  more?: (sums: Record<string, number>) => Facts
  open?: (sums: Record<string, number>) => unknown
}

/**
 * All that sets one list apart: documents, partners, flows, visits. What it does not name, the list does not have.
 * `documents/kinds/stockIn/list.ts` is a whole one.
 */
export interface ListKind<Row extends object> {
  title: string
  /** What a row is: "销售单", "客户". */
  noun: string
  /** Said when there are none, if otherwise than "还没有…". */
  empty?: string
  url: string
  failed: string
  /** The field of a row that holds its id, and the one with its day: without days all rows stand in one card. */
  id: keyof Row
  date?: keyof Row
  /** What it asks for always. */
  asks?: Conditions
  /** What the signed-in user may see of the chosen store, if otherwise than with documents. */
  scope?: (chosenBranch?: string) => object
  /** Without one there is no search field. */
  searchHint?: string
  /** Under what name the keyword is sent, if otherwise than most. */
  searchAs?: string
  /** The days that it begins with, all unless told, and captions of two periods, if otherwise. False: it has no days to choose. */
  period?: false | { begin?: Period; week?: string; all?: string }
  /** A keyword looks through all days again; "always": "查询" does, too. */
  forgetsPeriod?: 'onSearch' | 'always'
  menus?: Menu[]
  /** The rows of its filter panel, in their order. */
  filters?: FilterCell[]
  card: (row: Row) => ListCard
  /** A tap on a row; without it rows cannot be tapped. */
  open?: (row: Row) => unknown
  /** Where several are chosen: a tap ticks the row, and opens it only on the arrow at its right edge. */
  tick?: (row: Row) => { name: string; isOn: boolean; press: () => unknown }
  /** What else can be done with a row: in a button that stands on it, or several in a sheet behind "⋯". */
  action?: (row: Row) => Action<Row>
  actions?: (row: Row) => (false | Action<Row>)[]
  totals?: Totals
  /** How many there are, in the foot: "客户总数：12". */
  count?: (total: number) => string
  /** How a new one is begun, or why that cannot be done here. */
  add?: { right?: Right; page: string } | { refusal: string }
  /** What its records are for, told behind a question mark in the bar. */
  help?: string[]
  flag?: RefreshFlag | RefreshFlag[]
  /** Where the way back leads: to the page below, or to a tab. Otherwise to the tab from which the user came. */
  leavesTo?: 'below' | `/pages/home/${string}`
}
