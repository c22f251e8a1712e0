/*
 * Lists, adds and changes a company's warehouses. Both writes run their checks first, then store
 * the row, and finally let `settleDefault` sort out the default mark for it. Removal is an update
 * that sets `isDel`, so it passes through the same steps with a stricter right and a check for
 * remaining goods.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { branchOf } from '../branch.ts'
import { holdsStock } from '../goods/stockScope.ts'
import { changedColumns, ownRecord, refuseTaken, settleDefault } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { isOfOtherStore } from '../scope.ts'
import { sql } from '../sql.ts'

/** A warehouse that a body names, to be changed: by its own store alone. */
export function warehouseToChange(call: Call, warehouseId: string) {
  // The company is checked before the store, so a foreign id is answered as not existing and never
  // reaches the second message.
  const warehouse = ownRecord(call, 'Warehouse', warehouseId, '仓库不存在')
  refuseIf(isOfOtherStore(call.user, warehouse), '此仓库属于其他门店，不可修改')
  return warehouse
}

/**
 * A change passes its own id, so that a warehouse can be saved again with the code it has; a new
 * one has none to pass.
 */
const refuseTakenCode = (call: Call, code: string, warehouseId = '') =>
  refuseTaken(call, 'Warehouse', 'warehouseCode', code, warehouseId, '编号已存在')

export const warehouses: Actions = {
  /** All of the company: pickers narrow them to the user's own, in his order. */
  'Warehouse/PageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`warehouseId, warehouseCode, warehouseName, address, remark, w.isDefault, isLock, w.status,
        w.isDel, branchId, branchName`,
      from: sql`Warehouse w JOIN Branch USING (branchId)`,
      where: new Where(sql`w.companyId = ${user.companyId}`)
        .and(sql`w.isDel = ${body.flag('isDel')}`)
        .andIf(sql`w.status = ${body.text('status')}`)
        .andIf(sql`isLock = ${body.text('isLock')}`)
        .andIf(sql`branchId = ${body.text('queryBranchId')}`),
      order: sql`warehouseCode, warehouseId`,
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
    return warehouse.warehouseId
  }),

  /** Whoever works with a warehouse may turn its lock: every document offers it. All else asks for a right. */
  'Warehouse/Update': writing.signedIn(call => {
    const { db, user, body } = call
    const warehouse = warehouseToChange(call, body.text('warehouseId'))
    const { warehouseId, branchId } = warehouse
    // The branch is always part of what is written, starting from the stored one, whereas the
    // other columns depend on the body.
    const written = {
      ...body.said(false, {
        warehouseCode: () => body.required('warehouseCode', '请输入编号', 50),
        warehouseName: () => body.required('warehouseName', '请输入仓库名称', 100),
        address: () => body.text('address'),
        remark: () => body.text('remark'),
        isDefault: () => body.flag('isDefault'),
        status: () => body.flag('status'),
        isLock: () => body.flag('isLock'),
        isDel: () => body.flag('isDel'),
      }),
      branchId: branchOf(call, branchId),
    }
    // Compared with the stored row, so a page may send the whole record and needs rights only for
    // what differs.
    const changed = changedColumns(warehouse, written)
    // If nothing differs, `some` is false and the request is treated like a turn of the lock.
    // Setting `isDel` asks for the right to void instead of the right to change.
    if (changed.some(column => column !== 'isLock'))
      refuseIf(!user.may(written.isDel ? 'warehouse.void' : 'warehouse.change'), '无此操作权限')
    else {
      const mayUse = user.warehouses === 'all' || user.warehouses.includes(warehouseId)
      // Either is enough: having the warehouse among one's own, or the right to change warehouses.
      refuseIf(!mayUse && !user.may('warehouse.change'), '无此仓库的权限')
    }
    if (written.isDel) {
      // Grouped by SKU, so the stock is judged for each one separately; a single SKU that holds
      // stock prevents the removal.
      const holdsGoods = db.one(
        sql`SELECT 1 FROM Stock WHERE warehouseId = ${warehouseId} GROUP BY skuId HAVING ${holdsStock}`,
      )
      refuseIf(holdsGoods, '仓库中还有库存，不可删除')
      // Nobody goes on counting there; what a void document brings back is free to leave.
      Object.assign(written, { isDefault: 0, isLock: 0 })
    }
    // Only a code that was sent is checked, with the warehouse's own id so that it does not clash
    // with itself.
    if (written.warehouseCode) refuseTakenCode(call, written.warehouseCode, warehouseId)
    db.update('Warehouse', written, { warehouseId })
    settleDefault(call, 'Warehouse', warehouseId)
  }),
}
