import { addDays, addMonths, today } from './dates'

export type Days = [start: string, end: string]

/** Stretches of days that lists and reports offer, both ends included; empty ones set no limit. */
export const periods = {
  昨日: () => [addDays(null, -1), addDays(null, -1)],
  今日: () => [today(), today()],
  近一周: () => [addDays(null, -6), today()],
  本月: () => [addMonths(null, 0, 'first'), addMonths(null, 0, 'last')],
  上个月: () => [addMonths(null, -1, 'first'), addMonths(null, -1, 'last')],
  所有时间: () => ['', ''],
} satisfies Record<string, () => Days>

export type Period = keyof typeof periods

/** What somebody narrows a list to: a period, whose days move on with the calendar, or days that he picked. */
export type ChosenPeriod = Period | Days

export const daysOf = (chosen: ChosenPeriod): Days =>
  typeof chosen === 'string' ? periods[chosen]() : chosen
