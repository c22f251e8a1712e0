import { choicePage } from '@/common/page/choice'
import { listPrices } from '@/common/trade/prices'
import { decimal, fixed } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import { isNumber } from './checks'
import { newUnit, type PriceName, type Unit } from './product'

export const mostUnits = 4

interface ChosenUnit {
  unitId: string
  unitName: string
  isDecimal: number
}
export const selectUnit = choicePage<ChosenUnit>('/pages/productModule/info/Unit')

/** Lets the user choose another unit for a row, or one more for the goods. */
export async function pickUnit(units: Unit[], row?: Unit): Promise<void> {
  const { unitId, unitName, isDecimal } = await selectUnit.open({ selectUnit: true, unitId: row?.unitId })
  if (units.some(unit => unit !== row && unit.unitId === unitId)) return toast('单位不可重复选择！')
  const unit = { unitId, unitName, isDecimal: Number(isDecimal) === 1 }
  if (row) Object.assign(row, unit)
  else units.push({ ...newUnit(), ...unit })
}

/** A larger unit costs its ratio times the main unit, until another price is typed. */
function follow(unit: Unit, main: Unit, name: PriceName): void {
  const price = main[name]
  if (unit.ratio && isNumber(unit.ratio) && isNumber(price))
    unit[name] = price && fixed(decimal(unit.ratio).times(decimal(price)))
}

/** After a price was typed: those of the other units follow the main unit's. */
export function priceChanged([main, ...others]: Unit[], unit: Unit, name: PriceName): void {
  if (unit === main) for (const other of others) follow(other, main, name)
}

export function ratioChanged([main]: Unit[], unit: Unit): void {
  for (const { name } of listPrices) follow(unit, main!, name)
}
