import type { Numeric } from '@/common/values/numbers'

/** A fact of a record: its caption, and an amount, a sum, a tag or a plain text. */
export type Fact = [
  caption: string,
  value: string | number | null | undefined,
  look?: 'amount' | 'sum' | 'warning' | 'success' | 'danger',
]
/** Facts in their order; what does not apply is false. */
export type Facts = (Fact | false)[]

/** A strong amount under its caption, or how many of a unit; an open one is in the colour of debts. */
export type Figure = [caption: string, amount: Numeric, isOpen?: boolean, unit?: string]
