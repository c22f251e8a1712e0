import { randomUUID } from 'node:crypto'
import type { Call } from '../action.ts'
import { keepAnnexList } from '../company/annexes.ts'
import type { Row } from '../database.ts'
import { changedColumns, knownRecord, type Named } from '../masterRecords.ts'
import { entriesOf, type Menu } from '../people/menus.ts'
import type { Where } from '../query.ts'
import { orRefuse, Refusal, refuseIf } from '../refusal.ts'
import { now } from '../time.ts'
import { nextNumber } from '../company/billNumber.ts'
import { classOf, classWithSubclasses } from '../goods/classTree.ts'
import { types } from '../recordTypes.ts'
import { raw, sql, type Value } from '../sql.ts'
import { isPhone } from '../../rules/phone.ts'

/** What sets customers and suppliers apart where the same is done with both. */
export interface Kind {
  table: 'Custom' | 'Supplier'
  /** How its columns begin: customId, customCode, customName. */
  stem: 'custom' | 'supplier'
  name: string
  busiType: number
  /** The menu entry whose rights count. */
  menu: 'custom' | 'supplier'
  /** The menu entries whose work needs them. */
  work: Menu[]
  /** Columns that everyone may change to whom the menu entry is open. */
  openColumns: string[]
}

const moneyEntries: Menu[] = ['income', 'expense', 'cashFlow']

export const customKind: Kind = {
  table: 'Custom',
  stem: 'custom',
  name: '客户',
  busiType: types.custom,
  menu: 'custom',
  work: [
    'shop',
    ...entriesOf('销售'),
    'receivable',
    'receipt',
    ...moneyEntries,
    ...entriesOf('报表'),
    ...entriesOf('营销'),
  ],
  openColumns: ['address', 'loti', 'lati', 'labelId'],
}

export const supplierKind: Kind = {
  table: 'Supplier',
  stem: 'supplier',
  name: '供应商',
  busiType: types.supplier,
  menu: 'supplier',
  work: [...entriesOf('进货'), 'payable', 'payment', ...moneyEntries, ...entriesOf('报表')],
  openColumns: [],
}

/** What partner `p` owes now (a supplier: is owed). */
export const balance = ({ stem }: Kind) => raw`coalesce((
  SELECT sum(arrearsAmt - paidAmt - discountAmt) FROM PartnerMove
  WHERE partnerId = p.${stem}Id AND isWriteBack = 0), 0)`

/** A store has done business with partner `p`; what was made void is none. */
export const tradesWith = ({ stem }: Kind, branchId: string) =>
  sql`EXISTS (SELECT 1 FROM Doc WHERE partnerId = p.${raw(stem)}Id AND branchId = ${branchId} AND isWriteBack = 0)`

/**
 * Narrows partners `p` by what every list and picker of them may ask for. The main account finds each with the store that
 * wrote him down, so that the stores add up; a store finds everyone it has done business with, or it would miss debts.
 */
export function narrow({ db, user, body }: Call, kind: Kind, where: Where): Where {
  const { stem } = kind
  const store = body.text('queryBranchId')
  const classId = body.text('classId')
  if (classId) where.in('p.classId', classWithSubclasses(db, classId))
  return where
    .and(sql`p.isDel = ${body.flag('isDel')}`)
    .andIf(
      user.isAdmin ? sql`p.branchId = ${store}` : sql`p.branchId = ${store} OR ${tradesWith(kind, store)}`,
    )
    .search(body.text('searchKey'), `${stem}Code`, `${stem}Name`, 'p.phone')
    .search(body.text('phone'), 'p.phone')
    .search(body.text('address'), 'p.address')
}

/** The id that a body names, of a record of the same company; null when it names none. */
export function idFrom(call: Call, field: string, table: Named, missing: string): string | null {
  const id = call.body.text(field)
  if (id) knownRecord(call, table, id, missing)
  return id || null
}

const defined = (changes: Changes) =>
  Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== undefined))

type Changes = Record<string, Value | undefined>

function refuseWrongPhone(phone: Changes[string]): void {
  if (phone && !isPhone(String(phone))) throw new Refusal('请输入正确的电话号码', '', 'phone')
}

/** What customers and suppliers have in common. */
function fieldsFrom(call: Call, { stem, name, table }: Kind, isNew: boolean): Changes {
  const { body } = call
  return body.said(isNew, {
    [`${stem}Name`]: () => body.required(`${stem}Name`, `请填写${name}名称`, 100),
    classId: () => classOf(call, [table], body.required('classId', '请选择分类')).classId,
    phone: () => body.text('phone', 50),
    address: () => body.text('address', 200),
    remark: () => body.text('remark'),
    initAmt: () => body.money('initAmt') ?? 0,
    prepaidAmt: () => body.money('prepaidAmt') ?? 0,
    status: () => body.flag('status'),
  })
}

/**
 * Two partners of one name can be told apart by their phones; otherwise somebody is about to be written down twice, though
 * a colleague's he may not see: his debts and his limit would stand in two places.
 */
function refuseNamesake({ db, user }: Call, { table, stem, name }: Kind, visible: Where, partner: Row): void {
  const namesake = db.one(
    sql`SELECT status, ${visible} AS isVisible FROM ${raw(table)} p
      WHERE p.isDel = 0 AND p.phone = ${partner.phone ?? ''} AND ${raw(stem)}Name = ${partner[`${stem}Name`]}
        AND ${raw(stem)}Id <> ${partner[`${stem}Id`]} AND (p.branchId = ${user.branchId} OR ${visible})
      ORDER BY isVisible DESC`,
  )
  if (!namesake) return
  // Lists begin without those that were stopped.
  const known = `已有同名同电话的${name}${namesake.status ? '（已停用）' : ''}`
  throw new Refusal(namesake.isVisible ? known : `${known}，请主账号共享给您`, '', `${stem}Name`)
}

/** `visible` are the partners that the caller knows of. */
export function addPartner(call: Call, kind: Kind, visible: Where, own: Changes = {}): string {
  const { db, user, body } = call
  const { companyId, branchId } = user
  const { table, stem, busiType } = kind
  const id = randomUUID()
  const fields = fieldsFrom(call, kind, true)
  const code = body.text(`${stem}Code`, 50) || nextNumber(db, companyId, busiType)
  const taken = db.one(
    sql`SELECT 1 FROM ${raw(table)} WHERE companyId = ${companyId} AND ${raw(stem)}Code = ${code}`,
  )
  refuseIf(taken, '编号已存在')
  refuseWrongPhone(fields.phone)
  refuseNamesake(call, kind, visible, { ...fields, [`${stem}Id`]: id })
  db.insert(table, {
    [`${stem}Id`]: id,
    [`${stem}Code`]: code,
    companyId,
    branchId,
    createTime: now(),
    ...fields,
    ...own,
  })
  keepAnnexList(call, { busiId: id, busiType })
  return id
}

export function changePartner(call: Call, kind: Kind, visible: Where, own: Changes = {}): string {
  const { db, body } = call
  const { table, stem } = kind
  const id = body.text(`${stem}Id`)
  const old = orRefuse(
    db.one(
      sql`SELECT *, ${balance(kind)} AS balance FROM ${raw(table)} p
        WHERE ${raw(stem)}Id = ${id} AND p.isDel = 0 AND ${visible}`,
    ),
    `${kind.name}不存在或已删除`,
  )
  const changes: Changes = { ...fieldsFrom(call, kind, false), ...own, isDel: body.flagIfSent('isDel') }
  refuseIf(!mayChange(call, kind, old, changes), '无此操作权限')
  refuseIf(changes.isDel && old.balance, `${kind.name}还有未结清的欠款或预收预付款，不可删除，可以停用`)
  // Making one of his documents void would move a balance that nobody finds any more.
  refuseIf(
    changes.isDel && db.one(sql`SELECT 1 FROM Doc WHERE partnerId = ${id} AND isWriteBack = 0`),
    `${kind.name}已有单据，不可删除，可以停用`,
  )
  const renamed = { ...old, ...defined(changes) }
  if (renamed.phone !== old.phone) refuseWrongPhone(renamed.phone)
  if ([`${stem}Name`, 'phone'].some(field => renamed[field] !== old[field]))
    refuseNamesake(call, kind, visible, renamed)
  db.update(table, changes, { [`${stem}Id`]: id })
  keepAnnexList(call, { busiId: id, busiType: kind.busiType })
  return id
}

/** Pages send whole records back, so only what really changes asks for a right. */
function mayChange({ user }: Call, { menu, openColumns }: Kind, old: Row, changes: Changes): boolean {
  return changedColumns(old, changes).every(column => {
    if (column === 'isDel' || (column === 'status' && changes.status)) return user.may(`${menu}.void`)
    if (column === 'status') return user.may(`${menu}.change`, `${menu}.void`)
    return user.may(`${menu}.change`) || (openColumns.includes(column) && user.may(`${menu}.see`))
  })
}
