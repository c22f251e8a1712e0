import Big from 'big.js'

/** What a field, a reply or a stored record may hold where a number is meant. */
export type Numeric = number | string | null | undefined

/** The number at the beginning of a value; nothing, an empty text or another text is 0. */
export function toNumber(value: Numeric): number {
  const number = typeof value === 'number' ? value : parseFloat(value ?? '')
  return Number.isFinite(number) ? number : 0
}

/**
 * Exact arithmetic on decimals. All money and all counts are computed with it: 0.1 + 0.2 is 0.3,
 * and 1.005 rounds to 1.01.
 */
export const decimal = (value: Numeric | Big) => (value instanceof Big ? value : new Big(toNumber(value)))

/** Rounded at the decimal, an exact half going up. */
export function round(value: Numeric | Big, decimals = 2): number {
  return rounded(value, decimals).toNumber()
}

/** A text with exactly that many decimals. */
export function fixed(value: Numeric | Big, decimals = 2): string {
  return rounded(value, decimals).toFixed(decimals)
}

const scale = 10_000

/** The value in whole parts of 1/10000, which add and multiply exactly; NaN where it has more decimals. */
function parts(value: Numeric): number {
  const number = toNumber(value)
  const whole = Math.round(number * scale)
  return whole / scale === number ? whole : NaN
}

// A document of hundreds of lines is added up at every stroke: whole numbers do that where they can.

export function sum(values: Numeric[]): number {
  const total = values.reduce<number>((total, value) => total + parts(value), 0)
  if (Number.isSafeInteger(total)) return total / scale
  return values.reduce<Big>((total, value) => total.plus(decimal(value)), new Big(0)).toNumber()
}

/** What is left of a count when some of it was taken. Weighed goods have more decimals than money, and none is dropped. */
export const left = (count: Numeric, taken: Numeric) => sum([count, -toNumber(taken)])

/** a × b, or that many percent of a, rounded like all money. */
export function product(a: Numeric, b: Numeric, unit: 1 | '%' = 1): number {
  const divisor = unit === 1 ? 1 : 100
  const cent = 1e6 * divisor
  const shifted = parts(a) * parts(b) + cent / 2
  if (!Number.isSafeInteger(shifted)) return round(decimal(a).times(decimal(b)).div(divisor))
  const rest = shifted % cent
  return (shifted - rest - (rest < 0 ? cent : 0)) / cent / 100
}

/** "Up" is toward plus infinity: -2.5 becomes -2. */
function rounded(value: Numeric | Big, decimals: number): Big {
  const shifted = decimal(value)
    .times(10 ** decimals)
    .plus(0.5)
  const whole = shifted.round(0, Big.roundDown)
  const floor = whole.gt(shifted) ? whole.minus(1) : whole
  return floor.eq(0) ? new Big(0) : floor.div(10 ** decimals)
}
