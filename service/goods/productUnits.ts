import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import type { Database } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'
import { priceColumns, pricesFrom } from './prices.ts'

const mostUnits = 4

/** The units of the products in a JSON list of ids, the main unit first. */
export const unitsOf = (db: Database, productIds: string) =>
  db.all(
    `SELECT productId, unitId, unitName, isDecimal, ratio / 1e4 AS ratio, isMain, barCode, ${priceColumns('u')}
     FROM ProductUnit u JOIN Unit USING (unitId) WHERE productId IN (SELECT value FROM json_each(?))
     ORDER BY isMain DESC, ratio`,
    productIds,
  )

/** Stock is kept in the main unit and documents name theirs: such a unit can neither be exchanged nor taken away. */
export function isUnitUsed(db: Database, productId: string, unitId: string): boolean {
  return !!db.one(
    `SELECT 1 FROM ProductSku s WHERE productId = ?1 AND (
       EXISTS (SELECT 1 FROM DocLine WHERE skuId = s.skuId AND unitId = ?2)
       OR EXISTS (SELECT 1 FROM StockMove WHERE skuId = s.skuId)
         AND EXISTS (SELECT 1 FROM ProductUnit WHERE productId = ?1 AND unitId = ?2 AND isMain = 1))`,
    productId,
    unitId,
  )
}

/** The units as entered replace those the product had; the first one is the main unit. */
export function writeUnits({ db, body, user }: Call, productId: string, skuOpen: number): void {
  const { companyId } = user
  const units = body.rows('unitList')
  refuseIf(!units.length, '请选择单位')
  refuseIf(units.length > mostUnits, '最多添加3个副单位')
  refuseIf(units.length > 1 && skuOpen, '多单位商品不支持多规格！')
  refuseIf(units.length > 1 && body.flag('isSerial'), '多单位商品不支持序列号！')
  const records = units.map((unit, index) => {
    const isMain = index === 0 ? 1 : 0
    const unitId = unit.required('unitId', '请选择单位')
    const { isDecimal } = found(
      db.one(
        'SELECT isDecimal FROM Unit WHERE unitId = ? AND companyId = ? AND isDel = 0',
        unitId,
        companyId,
      ),
      '单位不存在或已删除',
    )
    refuseIf(isMain && isDecimal && body.flag('isSerial'), '商品单位允许小数位，不允许开启序列号！')
    const ratio = isMain ? scale : unit.amount('ratio')
    refuseIf(ratio === null, '请输入多单位换算倍率')
    refuseIf(ratio! <= 0, '换算率必须大于0')
    const barCode = unit.text('barCode', 50) || null
    return { productId, unitId, companyId, isMain, ratio: ratio!, barCode, ...pricesFrom(unit) }
  })
  refuseIf(new Set(records.map(unit => unit.unitId)).size < records.length, '多单位名称不可重复')
  const old = db.all('SELECT unitId, isMain FROM ProductUnit WHERE productId = ?', productId)
  for (const { unitId, isMain } of old) {
    const kept = records.some(unit => unit.unitId === unitId && unit.isMain === isMain)
    refuseIf(!kept && isUnitUsed(db, productId, unitId), '该商品单位已使用，不可修改')
  }
  db.run('DELETE FROM ProductUnit WHERE productId = ?', productId)
  for (const unit of records) db.insert('ProductUnit', unit)
}
