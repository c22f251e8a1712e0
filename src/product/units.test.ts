// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { newUnit, type Unit } from './product'
import { priceChanged, ratioChanged } from './units'

const prices = (units: Unit[]) => units.map(({ salePrice }) => salePrice)

test('larger units cost their ratio times the main unit until a price of their own is typed', () => {
  const units = [newUnit(), newUnit(), newUnit()]
  const [bottle, pack, box] = units as [Unit, Unit, Unit]
  const type = (unit: Unit, salePrice: string) => {
    unit.salePrice = salePrice
    priceChanged(units, unit, 'salePrice')
  }
  type(bottle, '2.5')
  pack.ratio = '6'
  ratioChanged(units, pack)
  box.ratio = '12'
  ratioChanged(units, box)
  expect(prices(units)).toEqual(['2.5', '15.00', '30.00'])

  // Prices typed for larger units stay, since only the main unit's price is passed on.
  type(pack, '14')
  type(box, '26')
  expect(prices(units)).toEqual(['2.5', '14', '26'])

  // A price that is no number leaves the other units as they were.
  type(bottle, '1.2.3')
  expect(prices(units)).toEqual(['1.2.3', '14', '26'])
  // A valid main price replaces even prices typed by hand: 6×3 = 18.00 and 12×3 = 36.00.
  type(bottle, '3')
  expect(prices(units)).toEqual(['3', '18.00', '36.00'])
})
