import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { nextNumber } from '../company/billNumber.ts'
import type { Row } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'
import { now } from '../time.ts'
import type { DocumentKind } from './kind.ts'

/** A new document without its lines, as the body describes it and as far as the user may decide it. */
export function headerFrom(call: Call, kind: DocumentKind): Row {
  const { db, user, body } = call
  const [warehouseId = null, inWarehouseId = null] = kind.warehouses.map(field =>
    warehouseFrom(call, kind, body.text(field)),
  )
  refuseIf(kind.isTransfer && warehouseId === inWarehouseId, '调出仓库和调入仓库不能相同')
  const accountId = body.text('accountId')
  const handler = body.text('busiUserId')
  const amounts = Object.entries(kind.amounts).map(([column, field]) => [
    column,
    column === 'discountRate' ? body.amount(field) : body.money(field),
  ])
  return {
    otherFee: 0,
    discountAmt: 0,
    paidAmt: 0,
    depositAmt: 0,
    ...Object.fromEntries(amounts.filter(([, amount]) => amount !== null)),
    docId: randomUUID(),
    companyId: user.companyId,
    type: kind.type,
    code: body.text(kind.code, 50) || nextNumber(db, user.companyId, kind.type),
    branchId: user.branchId,
    busiUserId:
      handler && user.billsForOthers ? own(call, 'User', 'userId', handler, '请选择经手人') : user.userId,
    createUserId: user.userId,
    createTime: now(),
    partnerId: kind.partner ? partnerFrom(call, kind.partner, !kind.lines) : null,
    warehouseId,
    inWarehouseId,
    accountId: accountId ? own(call, 'Account', 'accountId', accountId, '请选择结算账户') : null,
    subType: subTypeFrom(call, kind),
    isStocked: kind.stocked ? body.flag(kind.stocked.field) : 1,
    isDraft: 0,
    isInvoice: body.flag('isInvoice'),
    isRateAgreed: body.flag('isRateAgreed'),
    sendStatus: body.flag('sendStatus'),
    sendName: body.text('sendName') || null,
    sendLinkPhone: body.text('sendLinkPhone') || null,
    sendAddress: body.text('sendAddress') || null,
    sendDate: body.text('sendDate') || null,
    remark: body.text('remark', 2048),
    ...kind.keeps?.(call),
  }
}

/** A record of the company's own that a document names. */
export function own({ db, user }: Call, table: string, key: string, value: string, missing: string): string {
  const record = db.one(
    `SELECT 1 FROM ${table} WHERE ${key} = ? AND companyId = ? AND isDel = 0`,
    value,
    user.companyId,
  )
  refuseIf(!record, missing)
  return value
}

function warehouseFrom({ db, user }: Call, kind: DocumentKind, warehouseId: string): string {
  const warehouse = found(
    db.one(
      'SELECT isLock, status FROM Warehouse WHERE warehouseId = ? AND companyId = ? AND isDel = 0',
      warehouseId,
      user.companyId,
    ),
    '请选择仓库',
  )
  refuseIf(warehouse.status, '仓库已停用')
  refuseIf(warehouse.isLock && !kind.counts, '仓库已锁定盘点中，请先解锁')
  refuseIf(user.warehouses !== 'all' && !user.warehouses.includes(warehouseId), '无此仓库的使用权限')
  return warehouseId
}

/** Nobody trades with a stopped partner, but what is owed can still be paid. */
function partnerFrom(
  { db, user, body }: Call,
  { table, id, missing }: NonNullable<DocumentKind['partner']>,
  isAboutMoney: boolean,
) {
  const partner = db.one(
    `SELECT status FROM ${table} WHERE ${id} = ? AND companyId = ? AND isDel = 0`,
    body.text(id),
    user.companyId,
  )
  refuseIf(
    found(partner, missing).status && !isAboutMoney,
    table === 'Custom' ? '该客户已停用' : '该供应商已停用',
  )
  return body.text(id)
}

function subTypeFrom({ db, user, body }: Call, { subType, storageType }: DocumentKind): string | null {
  const typeId = subType ? body.text(subType) : null
  if (storageType) {
    const type =
      'SELECT 1 FROM StorageType WHERE typeId = ? AND companyId = ? AND storageType = ? AND isDel = 0'
    found(db.one(type, typeId, user.companyId, storageType), '请选择业务类型')
  }
  return typeId
}

/** The date as picked, or the clock's where none came or the user may not choose one. */
export function businessDate(date: string, keepsClock: boolean): string {
  if (!date || keepsClock) return now()
  const time = date.replace(' ', 'T')
  refuseIf(!isTime(time), '业务日期不正确')
  return time
}

/** A time that a calendar has: the 30th of February has none. */
const isTime = (time: string) =>
  /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/.test(time) &&
  !Number.isNaN(Date.parse(`${time}Z`)) &&
  new Date(`${time}Z`).toISOString().startsWith(time)
