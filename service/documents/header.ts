import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { nextNumber } from '../company/billNumber.ts'
import type { Row } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'
import { now } from '../time.ts'
import type { DocumentKind } from './kind.ts'

/** A new document without its lines, as the body describes it and as far as the user may decide it. */
export function headerFrom({ db, user, body }: Call, kind: DocumentKind): Row {
  const own = (table: string, key: string, value: string, missing: string) => {
    const record = db.one(
      `SELECT 1 FROM ${table} WHERE ${key} = ? AND companyId = ? AND isDel = 0`,
      value,
      user.companyId,
    )
    refuseIf(!record, missing)
    return value
  }
  const warehouseId = own('Warehouse', 'warehouseId', body.text('warehouseId'), '请选择仓库')
  refuseIf(user.warehouses !== 'all' && !user.warehouses.includes(warehouseId), '无此仓库的使用权限')
  const subType = kind.subType ? body.text(kind.subType) : null
  if (kind.storageType) {
    const type =
      'SELECT 1 FROM StorageType WHERE typeId = ? AND companyId = ? AND storageType = ? AND isDel = 0'
    found(db.one(type, subType, user.companyId, kind.storageType), '请选择业务类型')
  }
  const partner = kind.partner
  const accountId = body.text('accountId')
  const handler = body.text('busiUserId')
  const amounts = Object.entries(kind.amounts).map(([column, field]) => [
    column,
    body.amount(field) ?? undefined,
  ])
  return {
    paidAmt: 0,
    depositAmt: 0,
    dueAmt: 0,
    ...Object.fromEntries(amounts.filter(([, amount]) => amount !== undefined)),
    docId: randomUUID(),
    companyId: user.companyId,
    type: kind.type,
    code: body.text(kind.code, 50) || nextNumber(db, user.companyId, kind.type),
    busiDate: businessDate(body.text(kind.date), user.keepsBusinessDate),
    branchId: user.branchId,
    busiUserId: handler && user.billsForOthers ? own('User', 'userId', handler, '请选择经手人') : user.userId,
    createUserId: user.userId,
    createTime: now(),
    partnerId: partner ? own(partner.table, partner.id, body.text(partner.id), partner.missing) : null,
    warehouseId,
    accountId: accountId ? own('Account', 'accountId', accountId, '请选择结算账户') : null,
    subType,
    isStocked: kind.stocked ? body.flag(kind.stocked.field) : 1,
    isInvoice: body.flag('isInvoice'),
    sendStatus: body.flag('sendStatus'),
    sendName: body.text('sendName') || null,
    sendLinkPhone: body.text('sendLinkPhone') || null,
    sendAddress: body.text('sendAddress') || null,
    sendDate: body.text('sendDate') || null,
    remark: body.text('remark', 2048),
  }
}

/** The date as picked, or the clock's where nothing readable came or the user may not choose one. */
function businessDate(date: string, keepsClock: boolean): string {
  const time = date.replace(' ', 'T')
  return !keepsClock && /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/.test(time) ? time : now()
}
