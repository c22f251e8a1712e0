import type { Body } from '../body.ts'
import { refuseIf } from '../refusal.ts'

/** Retail, wholesale, lowest selling and purchase price: of a unit, or of a SKU where a product has several. */
export const priceNames = ['salePrice', 'pfPrice', 'lowerPrice', 'buyPrice'] as const

type Prices = Record<(typeof priceNames)[number], number>

export function pricesFrom(row: Body): Prices {
  const prices = Object.fromEntries(priceNames.map(name => [name, row.amount(name) ?? 0])) as Prices
  refuseIf(
    Object.values(prices).some(price => price < 0),
    '价格不能小于0',
  )
  return prices
}

/** The columns as they go out, from the table of that name. */
export const priceColumns = (table: string) =>
  priceNames.map(name => `${table}.${name} / 1e4 AS ${name}`).join(', ')
