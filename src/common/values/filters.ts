import { dateText, type Time } from './dates'
import { fixed, round, type Numeric } from './numbers'

/** What is not known, or may not be seen, is "–" on every page, never 0. */
export const isKnown = (value: Numeric) => value !== null && value !== undefined && value !== ''

/** Nothing at all, as a number or as it is told: "0", "0.00", "0件". Such figures are quiet beside others. */
export const isNothing = (value: Numeric) => Number.parseFloat(String(value)) === 0

/** "-1,234.50" */
export function money(value: Numeric, decimals = 2): string {
  const [whole = '', rest] = fixed(value, decimals).split('.')
  const groups = whole.replace(/\B(?=(\d{3})+$)/g, ',')
  return rest === undefined ? groups : `${groups}.${rest}`
}

/** "−￥1,234.50": money with its sign where it stands in a text; on its own `KvoYuan` shows it. */
export const yuan = (value: Numeric) => money(value).replace(/^(-?)/, minus => `${minus && '−'}￥`)

/** "1,235" */
export const number = (value: Numeric) => money(value, 0)

/** "10,857.5": a count with the decimals that it has. */
export const count = (value: Numeric) => {
  const [, decimals = ''] = String(round(value, 4)).split('.')
  return money(value, decimals.length)
}

export const time = (value: Time) => dateText(value)
export const year = (value: Time) => dateText(value, 'yyyy-MM-dd')
export const day = (value: Time) => dateText(value, 'yyyy年MM月dd日')
export const sun = (value: Time) => dateText(value, 'dd日')

/** Digits in groups of four, counted from the end: "622 2020 1234 5678", "021-5555 0126". */
export function formatBankcard(value: string | number | null | undefined): string {
  return String(value ?? '')
    .replaceAll(',', '')
    .replace(/\d+/g, digits => digits.replace(/(?!^)(?=(?:.{4})+$)/g, ' '))
}
