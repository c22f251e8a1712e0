import type { FilterCell } from '@/components/list/filters'
import type { Conditions, ListCard } from '@/components/list/kind'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import { $appUrl } from '@/common/request/appUrl'
import { count, isKnown, money, yuan } from '@/common/values/filters'
import { decimal, round, type Numeric } from '@/common/values/numbers'

/** What the documents mark that reports add up: who makes one void out of a report finds it without that bill. */
export const marks: RefreshFlag[] = [
  'isDorefreshReceivable',
  'isDorefreshPay',
  'isDayIncomeAdd',
  'isDayeExpensesAdd',
  'isDorefreshCustomCz',
  'isDorefreshAccountTrans',
  'isDorefreshTransfer',
]

/** What was added up for a day, a partner, goods or a seller. */
export type Sums = Record<string, Numeric>

declare module '@/common/request/answers' {
  interface Answers {
    URL_ReportBIForManage_BusiData: Sums
  }
}

/** A figure by its caption and the field that holds it, whose name tells what it is: an amount, a count or a rate. */
export type Term = [caption: string, figure: string]

/** All figures of a row, as its sheet shows them: those that lead, and the others in groups. */
export interface Sheet {
  lead: Term[]
  groups: Term[][]
}

/** Where the documents behind a report's figures are asked for. */
export const sources = {
  sale: {
    url: $appUrl.URL_ReportForSale_PageQueryForBill,
    total: $appUrl.URL_ReportForSale_PageQueryForBillTotal,
  },
  buy: {
    url: $appUrl.URL_ReportForBuy_PageQueryForBill,
    total: $appUrl.URL_ReportForBuy_PageQueryForBillTotal,
  },
  trade: {
    url: $appUrl.URL_ReportForBuyAndSale_PageQueryForBill,
    total: $appUrl.URL_ReportForBuyAndSale_PageQueryForBillTotal,
  },
  profit: {
    url: $appUrl.URL_ReportForProfit_PageQueryForBill,
    total: $appUrl.URL_ReportForProfit_PageQueryForBillTotal,
  },
  business: {
    url: $appUrl.URL_ReportBIForManage_PageQueryForBill,
    total: $appUrl.URL_ReportBIForManage_PageQueryForBillTotal,
  },
}
export type Source = keyof typeof sources

/** All that sets one report apart from the others that list what was added up. */
export interface ReportKind<Row extends object> {
  title: string
  url: string
  failed: string
  /** In which order, and what else it asks for always. */
  asks?: Conditions
  pageSize: number
  /** Its own rows of the filter panel; without any it has no panel, and a store is chosen by itself. */
  filters?: FilterCell[]
  /** The figures that follow from others. */
  prepare?: (row: Row) => Row
  /** What a row is about: its name, and what asks for its documents alone. */
  name: (row: Row) => string
  only: (row: Row) => Conditions
  card: (row: Row, place: number) => Omit<ListCard, 'title'>
  sheet: Sheet
  source: Source
  /** The rows are days: of one day alone all figures show at once. */
  isByDay?: true
  /** What its terms mean. */
  terms?: string[]
}

const isAmount = (figure: string) => figure.endsWith('Amt')

/** A figure as it is read; an amount with its sign only where it leads. */
export function figureText(sums: Sums, figure: string, { leads = false, unit = '' } = {}): string {
  const value = sums[figure]
  if (!isKnown(value)) return '–'
  if (isAmount(figure)) return leads ? yuan(value) : money(value)
  return figure.endsWith('Rate') ? `${money(decimal(value).times(100).toNumber())}%` : count(value) + unit
}

/** Documents make up amounts; what is nothing, or may not be seen, has none. */
export const hasDocuments = (sums: Sums, figure: string) => isAmount(figure) && round(sums[figure]) !== 0

/** Sales less what came back. */
export const withNet = <Row extends object>(row: Row): Row => {
  const { saleAmt, returnAmt, saleCount, returnCount } = row as Sums
  return {
    ...row,
    worthAmt: decimal(saleAmt).minus(decimal(returnAmt)).toNumber(),
    soldCount: decimal(saleCount).minus(decimal(returnCount)).toNumber(),
  }
}
