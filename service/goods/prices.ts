import type { Body } from '../body.ts'
import type { Row } from '../database.ts'
import type { PriceName, User } from '../people/session.ts'
import { refuseIf } from '../refusal.ts'
import { raw } from '../sql.ts'
import { priceFrom } from './pieces.ts'

/** Retail, wholesale, lowest selling and purchase price: of a unit, or of a SKU where a product has several. */
export const priceNames: readonly PriceName[] = ['salePrice', 'pfPrice', 'lowerPrice', 'buyPrice']

type Prices = Partial<Record<PriceName, number>>

/** The prices that a row names; the others stay as they are. */
export function pricesFrom(row: Body): Prices {
  const prices: Prices = {}
  for (const name of priceNames) if (row.has(name)) prices[name] = priceFrom(row, name, '价格')
  refuseIf(
    Object.values(prices).some(price => price < 0),
    '价格不能小于0',
  )
  return prices
}

/** The columns as they go out, from the table of that name. */
export const priceColumns = (table: string) =>
  raw(priceNames.map(name => `${table}.${name} / 1e4 AS ${name}`).join(', '))

/** Goods with the prices that the user may see; of their units, too. */
export function withSeenPrices(user: User, goods: Row): Row {
  const hidden = Object.fromEntries(
    priceNames.filter(name => !user.seesPrice(name)).map(name => [name, null]),
  )
  const units = goods.sysProductUnitList as Row[]
  return { ...goods, ...hidden, sysProductUnitList: units.map(unit => ({ ...unit, ...hidden })) }
}
