import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { branchOf } from '../branch.ts'
import type { Row } from '../database.ts'
import { holdsStock } from '../goods/stockScope.ts'
import { refuseTaken, settleDefault } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { found, refuseIf } from '../refusal.ts'
import { isOfOtherStore } from '../scope.ts'

/** A warehouse that a body names. */
export const ownWarehouse = ({ db, user }: Call, warehouseId: string): Row =>
  found(
    db.one(
      'SELECT * FROM Warehouse WHERE companyId = ? AND warehouseId = ? AND isDel = 0',
      user.companyId,
      warehouseId,
    ),
    '仓库不存在',
  )

const refuseTakenCode = (call: Call, code: string, warehouseId = '') =>
  refuseTaken(call, 'Warehouse', 'warehouseCode', code, warehouseId, '编号已存在')

export const warehouses: Actions = {
  /** All of the company: pickers narrow them to the user's own, in his order. */
  'Warehouse/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: `warehouseId, warehouseCode, warehouseName, address, remark, w.isDefault, isLock, w.status, w.isDel,
        branchId, branchName`,
      from: 'Warehouse w JOIN Branch USING (branchId)',
      where: new Where('w.companyId = ?', user.companyId)
        .and('w.isDel = ?', body.flag('isDel'))
        .andIf(body.text('status'), 'w.status = ?')
        .andIf(body.text('isLock'), 'isLock = ?')
        .andIf(body.text('queryBranchId'), 'branchId = ?'),
      order: 'warehouseCode, warehouseId',
    }),
  ),

  'Warehouse/Save': writing.allowed('warehouse.add', call => {
    const { db, user, body } = call
    const warehouse = {
      warehouseId: randomUUID(),
      companyId: user.companyId,
      branchId: branchOf(call),
      warehouseCode: body.required('warehouseCode', '请输入编号', 50),
      warehouseName: body.required('warehouseName', '请输入仓库名称', 100),
      address: body.text('address'),
      remark: body.text('remark'),
      isDefault: body.flag('isDefault'),
    }
    refuseTakenCode(call, warehouse.warehouseCode)
    db.insert('Warehouse', warehouse)
    settleDefault(call, 'Warehouse', warehouse.warehouseId)
  }),

  /**
   * Without a name it only turns the lock, which whoever works with the warehouse may do: every document offers it.
   */
  'Warehouse/Update': writing.signedIn(call => {
    const { db, user, body } = call
    const warehouse = ownWarehouse(call, body.text('warehouseId'))
    const { warehouseId, branchId } = warehouse
    refuseIf(isOfOtherStore(user, warehouse), '此仓库属于其他门店，不可修改')
    const key = { warehouseId }
    const isLock = body.flagIfSent('isLock')
    if (!body.has('warehouseName')) {
      const mayUse = user.warehouses === 'all' || user.warehouses.includes(warehouseId)
      refuseIf(!mayUse && !user.may('warehouse.change'), '无此仓库的权限')
      return void db.update('Warehouse', { isLock }, key)
    }

    const isDel = body.flag('isDel')
    refuseIf(!user.may(isDel ? 'warehouse.void' : 'warehouse.change'), '无此操作权限')
    if (isDel) {
      const holdsGoods = db.one(
        `SELECT 1 FROM Stock WHERE warehouseId = ? GROUP BY skuId HAVING ${holdsStock}`,
        warehouseId,
      )
      refuseIf(holdsGoods, '仓库中还有库存，不可删除')
      return void db.update('Warehouse', { isDel, isDefault: 0 }, key)
    }
    const written = {
      warehouseCode: body.required('warehouseCode', '请输入编号', 50),
      warehouseName: body.required('warehouseName', '请输入仓库名称', 100),
      address: body.textIfSent('address'),
      remark: body.textIfSent('remark'),
      isDefault: body.flagIfSent('isDefault'),
      status: body.flagIfSent('status'),
      branchId: branchOf(call, branchId),
      isLock,
    }
    refuseTakenCode(call, written.warehouseCode, warehouseId)
    db.update('Warehouse', written, key)
    settleDefault(call, 'Warehouse', warehouseId)
  }),
}
