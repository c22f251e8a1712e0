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
  return spread(quantity, units)
    .map(([count, unitName]) => `${count}${unitName}`)
    .join('')
}

type Part = [count: number, unitName: string]

function spread(quantity: Numeric, units: ProductUnit[]): Part[] {
  let rest = decimal(quantity)
  return [...units]
    .sort((a, b) => decimal(b.ratio).cmp(decimal(a.ratio)))
    .map(({ ratio, unitName }) => {
      const count = rest.div(decimal(ratio)).round(0, Big.roundDown)
      rest = rest.minus(count.times(decimal(ratio)))
      return [count.toNumber() + 0, unitName]
    })
}

/** Goods whose stock is told; without further units only the main one counts. */
export interface Counted {
  unitName: string
  sysProductUnitList?: ProductUnit[]
}

/** Whether whole counts of the units tell a quantity to the full: not 4公斤 of what comes in 袋 of 2.5. */
export const isSpread = (count: Numeric, units: ProductUnit[] = []) =>
  units.length > 1 && [count, ...units.map(({ ratio }) => ratio)].every(n => Number.isInteger(toNumber(n)))

/** How many as figures with their units, nothing of 0 but the last: 312箱 and 14瓶. */
export function countParts(count: Numeric, goods: Counted): Part[] {
  const { sysProductUnitList: units } = goods
  const parts = isSpread(count, units) ? spread(count, units!).filter(([n]) => n) : []
  return parts.length ? parts : [[round(count, 4), goods.unitName]]
}

/**
 * Stock as lists show it: "312瓶", or "2箱1个" for goods with several units. What is left below the smallest unit must
 * not get lost: 12.5 stays "12.5公斤".
 */
export const stockText = (count: Numeric, goods: Counted): string =>
  isSpread(count, goods.sysProductUnitList)
    ? unitFormat(count, goods.sysProductUnitList!)
    : `${round(count, 4)}${goods.unitName}`
