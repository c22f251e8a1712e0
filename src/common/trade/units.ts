import Big from 'big.js'
import { decimal, round, toNumber, type Numeric } from '@/common/values/numbers'

/** A unit in which a product is counted. */
export interface ProductUnit {
  unitName: string
  /** How many main units it holds. */
  ratio: Numeric
  isMain: number
}

/**
 * A quantity of the main unit, spread over all units from the largest down: 25 is "2箱1个" where a 箱 holds 12.
 * What is left below the smallest unit is not shown.
 */
export function unitFormat(quantity: Numeric, units: ProductUnit[]): string {
  if (!units.some(unit => unit.isMain === 1)) return ''
  let rest = decimal(quantity)
  return units
    .toSorted((a, b) => decimal(b.ratio).cmp(decimal(a.ratio)))
    .map(({ ratio, unitName }) => {
      const count = rest.div(decimal(ratio)).round(0, Big.roundDown)
      rest = rest.minus(count.times(decimal(ratio)))
      return `${count.toFixed(0)}${unitName}`
    })
    .join('')
}

/**
 * Stock as lists show it: "312/瓶", or "2箱1个" for goods with several units. What is left below the smallest unit must
 * not get lost: 12.5 stays "12.5/公斤".
 */
export const stockText = (
  count: Numeric,
  goods: { unitName: string; sysProductUnitList: ProductUnit[] },
): string =>
  goods.sysProductUnitList.length > 1 && Number.isInteger(toNumber(count))
    ? unitFormat(count, goods.sysProductUnitList)
    : `${round(count, 4)}/${goods.unitName}`
