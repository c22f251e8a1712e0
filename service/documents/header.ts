import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { nextNumber } from '../company/billNumber.ts'
import type { Row } from '../database.ts'
import { warehouseLocked } from '../ledger/stock.ts'
import { ownRecord } from '../masterRecords.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { now } from '../time.ts'
import type { DocumentKind } from './kind.ts'

/**
 * A document without its lines, as the body describes it and as far as the user may decide it. What one that is written
 * anew names as before stays, whatever became of it since.
 */
export function headerFrom(call: Call, kind: DocumentKind, old?: Row): Row {
  const { db, user, body } = call
  const [warehouseId = null, inWarehouseId = null] = kind.warehouses.map(field =>
    warehouseFrom(call, kind, body.text(field)),
  )
  refuseIf(kind.isTransfer && warehouseId === inWarehouseId, '调出仓库和调入仓库不能相同')
  const accountId = body.text('accountId') || (old?.accountId ?? null)
  const partnerId = kind.partner ? body.text(kind.partner.id) : null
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
    busiUserId: handlerFrom(call, old?.busiUserId),
    createUserId: user.userId,
    createTime: now(),
    partnerId:
      kind.partner && partnerId !== old?.partnerId ? partnerFrom(call, kind.partner, !kind.lines) : partnerId,
    warehouseId,
    inWarehouseId,
    accountId: accountId && accountId !== old?.accountId ? accountFrom(call, accountId) : accountId,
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

/** The record is of the store that the document is written for: the money and the work of the others are not its own. */
function ofStore(call: Call, table: 'Account' | 'User', id: string, missing: string): string {
  refuseForeign(call, ownRecord(call, table, id, missing), missing)
  return id
}

/** An order may name an account that was deleted since: money that moves goes to another one. */
export function refuseDeletedAccount({ db, user }: Call, accountId: string | null): void {
  const isDeleted = db.one(
    sql`SELECT 1 FROM Account WHERE accountId = ${accountId} AND companyId = ${user.companyId} AND isDel = 1`,
  )
  if (isDeleted) throw new Refusal('结算账户已删除，请重新选择', '', 'accountId')
}

function accountFrom(call: Call, accountId: string): string {
  refuseDeletedAccount(call, accountId)
  return ofStore(call, 'Account', accountId, '请选择结算账户')
}

/** Who may not write documents for others handles his own, and leaves a colleague's to him. */
function handlerFrom(call: Call, former?: string): string {
  const { user, body } = call
  const handler = body.text('busiUserId')
  if (!handler || !user.billsForOthers) return former ?? user.userId
  return handler === former ? handler : ofStore(call, 'User', handler, '请选择经手人')
}

const refuseForeign = ({ user }: Call, { branchId }: Row, asks: string) =>
  refuseIf(user.isMultiStore && branchId !== user.branchId, `${asks}：所选属于其他门店`)

/** Goods go from store to store by a transfer of the main account, and in no other way. */
function warehouseFrom(call: Call, kind: DocumentKind, warehouseId: string): string {
  const { user } = call
  const warehouse = ownRecord(call, 'Warehouse', warehouseId, '请选择仓库')
  if (!(kind.isTransfer && user.isAdmin)) refuseForeign(call, warehouse, '请选择仓库')
  refuseIf(warehouse.status, '仓库已停用')
  if (warehouse.isLock && !kind.counts) throw warehouseLocked(warehouseId)
  refuseIf(user.warehouses !== 'all' && !user.warehouses.includes(warehouseId), '无此仓库的使用权限')
  return warehouseId
}

/** Nobody trades with a stopped partner, but what is owed can still be paid. */
function partnerFrom(
  call: Call,
  { table, id, missing }: NonNullable<DocumentKind['partner']>,
  isAboutMoney: boolean,
) {
  const { body } = call
  const partner = ownRecord(call, table, body.text(id), missing)
  refuseIf(partner.status && !isAboutMoney, table === 'Custom' ? '该客户已停用' : '该供应商已停用')
  return body.text(id)
}

function subTypeFrom(call: Call, { subType, storageType }: DocumentKind): string | null {
  const typeId = (subType && call.body.text(subType)) || null
  if (storageType) {
    const type = ownRecord(call, 'StorageType', typeId, '请选择业务类型')
    refuseIf(type.storageType !== storageType, '请选择业务类型')
  }
  return typeId
}

/** The date as picked, or the clock's where none came or the user may not choose one; the former one stays his choice. */
export function businessDate(date: string, keepsClock: boolean, former?: string): string {
  const time = date.replace(' ', 'T')
  if (!date || (keepsClock && time !== former)) return now()
  refuseIf(!isTime(time), '业务日期不正确')
  return time
}

/** A time that a calendar has: the 30th of February has none. */
const isTime = (time: string) =>
  /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/.test(time) &&
  !Number.isNaN(Date.parse(`${time}Z`)) &&
  new Date(`${time}Z`).toISOString().startsWith(time)
