import type { Call } from '../action.ts'
import { scale, type Body } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { ownRecord } from '../masterRecords.ts'
import { refuseIf } from '../refusal.ts'
import { piecesFrom } from './pieces.ts'
import { priceColumns, priceNames, pricesFrom } from './prices.ts'
import type { PriceName } from '../people/session.ts'
import { among, sql } from '../sql.ts'

const mostUnits = 4

/** The units of these products, the main unit first. */
export const unitsOf = (db: Database, productIds: string[]) =>
  db.all(
    sql`SELECT productId, unitId, unitName, isDecimal, ratio / 1e4 AS ratio, isMain, barCode, ${priceColumns('u')}
      FROM ProductUnit u JOIN Unit USING (unitId) WHERE productId IN ${among(productIds)}
      ORDER BY isMain DESC, ratio`,
  )

/**
 * Documents name their unit, and say how many main units it held, in which stock is kept, too: such a unit can neither be
 * exchanged nor taken away.
 */
export function isUnitUsed(db: Database, productId: string, unitId: string): boolean {
  return !!db.one(
    sql`SELECT 1 FROM ProductSku s JOIN ProductUnit unit USING (productId)
      WHERE productId = ${productId} AND unit.unitId = ${unitId} AND (
      EXISTS (SELECT 1 FROM DocLine WHERE skuId = s.skuId AND (isMain OR unitId = ${unitId}))
      OR isMain AND EXISTS (SELECT 1 FROM StockMove WHERE skuId = s.skuId))`,
  )
}

/**
 * A unit as the goods have it. A price is that of so many pieces: who saw the box before a colleague has packed it anew, or
 * taken it away, or added one of his own, looks again.
 */
export function unitAsSeen(db: Database, productId: string, unit: Body): Row | undefined {
  const known = db.one(
    sql`SELECT isMain, ratio FROM ProductUnit WHERE productId = ${productId} AND unitId = ${unit.text('unitId')}`,
  )
  const seen = unit.before.texts('ratio').map(Number)
  refuseIf(seen.length && !seen.includes((known?.ratio ?? 0) / scale), '商品已变更，请重新打开')
  return known
}

/** What a unit costs unless told: as many times as much as the main unit. Who enters it may not see every price. */
const pricesByRatio = (main: Row | undefined, ratio: number, names: readonly PriceName[] = priceNames) =>
  Object.fromEntries(names.map(name => [name, Math.round(((main?.[name] ?? 0) * ratio) / scale)]))

/** Adds and changes the units that are sent and takes out those marked `isDel`; the others stay. The first one is the main unit. */
export function writeUnits(call: Call, productId: string): void {
  const { db, body, user } = call
  const { companyId } = user
  const units = body.rows('unitList').map(unit => ({ unit, unitId: unit.required('unitId', '请选择单位') }))
  refuseIf(new Set(units.map(({ unitId }) => unitId)).size < units.length, '多单位名称不可重复')
  const findMain = () => db.one(sql`SELECT * FROM ProductUnit WHERE productId = ${productId} AND isMain = 1`)
  const formerMain = findMain()
  const unseen = priceNames.filter(name => !user.seesPrice(name))
  for (const { unit, unitId } of units) {
    const key = { productId, unitId }
    const known = unitAsSeen(db, productId, unit)
    const isMain =
      unit.flagIfSent('isMain') ??
      known?.isMain ??
      Number(!db.one(sql`SELECT 1 FROM ProductUnit WHERE productId = ${productId} AND isMain = 1`))
    const isExchanged = known && (unit.flag('isDel') || isMain !== known.isMain)
    refuseIf(isExchanged && isUnitUsed(db, productId, unitId), '该商品单位已使用，不可修改')
    if (unit.flag('isDel')) {
      db.run(sql`DELETE FROM ProductUnit WHERE productId = ${productId} AND unitId = ${unitId}`)
      continue
    }
    const ratio = isMain
      ? scale
      : known && !unit.has('ratio')
        ? undefined
        : piecesFrom(unit, 'ratio', '换算率')
    refuseIf(ratio === null, '请输入多单位换算倍率')
    refuseIf(ratio! <= 0, '换算率必须大于0')
    const barCode = unit.has('barCode') ? unit.text('barCode', 50) || null : undefined
    const record = { isMain, ratio: ratio!, barCode, ...pricesFrom(unit) }
    // One that takes the place of the main unit costs what that one did.
    const main = findMain() ?? formerMain
    if (known) {
      const isResized = ratio !== undefined && ratio !== known.ratio
      db.update('ProductUnit', { ...(isResized && pricesByRatio(main, ratio!, unseen)), ...record }, key)
    } else {
      ownRecord(call, 'Unit', unitId, '单位不存在或已删除')
      db.insert('ProductUnit', { ...key, companyId, ...pricesByRatio(main, ratio!), ...record })
    }
  }
  checkUnits(db, productId)
}

/** What the units of a product have to be together, whoever changed which of them. */
function checkUnits(db: Database, productId: string): void {
  const { skuOpen, isSerial, units, mainUnits, isDecimal } = db.one(
    sql`SELECT skuOpen, isSerial, count(unitId) AS units, total(isMain) AS mainUnits,
      total(isMain AND isDecimal) AS isDecimal
      FROM Product LEFT JOIN ProductUnit USING (productId) LEFT JOIN Unit USING (unitId)
      WHERE productId = ${productId}`,
  )!
  refuseIf(!mainUnits, '请选择单位')
  refuseIf(mainUnits > 1, '主单位已变更，请重新打开商品')
  refuseIf(units > mostUnits, '最多添加3个副单位')
  refuseIf(units > 1 && skuOpen, '多单位商品不支持多规格！')
  refuseIf(units > 1 && isSerial, '多单位商品不支持序列号！')
  refuseIf(isSerial && isDecimal, '商品单位允许小数位，不允许开启序列号！')
}
