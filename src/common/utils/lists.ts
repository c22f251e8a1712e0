import { toNumber, type Numeric } from './numbers'

/** Of the records that share a value, only the first. */
export function unique<T>(list: T[], key: keyof T): T[] {
  const seen = new Set<unknown>()
  return list.filter(record => !seen.has(record[key]) && seen.add(record[key]))
}

/** The records in groups that share a value, each group where its first record stood: a list's rows by day. */
export function groupBy<T>(list: T[], valueOf: (record: T) => string): Record<string, T[]> {
  const groups: Record<string, T[]> = {}
  for (const record of list) (groups[valueOf(record)] ??= []).push(record)
  return groups
}

/** Takes the first record with that value out of the list; a number and its text are the same value. */
export function removeByValue<T>(list: T[], key: keyof T, value: unknown): void {
  const index = list.findIndex(record => String(record[key]) === String(value))
  if (index >= 0) list.splice(index, 1)
}

/** For sorting records by a field that holds numbers, as text or not. */
export const compare =
  <Key extends string>(key: Key) =>
  (a: { [name in Key]?: Numeric }, b: { [name in Key]?: Numeric }) =>
    toNumber(a[key]) - toNumber(b[key])

interface GoodsLine {
  productId: string
  setCount: Numeric
}

/** A document's lines after one product was picked anew: its new lines first, then those of all other products. */
export function mergeArrays<Line extends GoodsLine>(
  picked: Line[],
  lines: Line[],
  productId: string,
): Line[] {
  const others = lines.filter(line => line.productId !== productId)
  return [...new Set([...picked, ...others])].filter(line => toNumber(line.setCount) !== 0)
}
