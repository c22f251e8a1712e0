import type { Call } from './action.ts'
import type { Database, Row } from './database.ts'
import { orRefuse, refuseIf } from './refusal.ts'
import { among, raw, sql } from './sql.ts'
import type { Tables } from './tables.ts'

/** Records that others name, by the ids that they are named by. */
const idOf = {
  Account: 'accountId',
  Annex: 'annexId',
  AppParam: 'paramId',
  Branch: 'branchId',
  ClassNode: 'classId',
  Custom: 'customId',
  CustomAddress: 'addressId',
  CustomGrade: 'gradeId',
  CustomVisit: 'visitId',
  Dictionary: 'dictId',
  ExpiryNo: 'expiryId',
  Product: 'productId',
  ProductSku: 'skuId',
  Role: 'roleId',
  SerialNo: 'serialId',
  StorageType: 'typeId',
  StoreInfo: 'storeId',
  Supplier: 'supplierId',
  SysSpec: 'specTemplateId',
  Unit: 'unitId',
  User: 'userId',
  Warehouse: 'warehouseId',
  WarehouseArea: 'areaId',
  WarehouseLocation: 'locationId',
} as const satisfies { [Table in keyof Tables]?: keyof Tables[Table] }
export type Named = keyof typeof idOf
type Deletable = { [Table in Named]: Tables[Table] extends { isDel: number } ? Table : never }[Named]

interface Asker {
  db: Database
  user: { companyId: string }
}

/** A record of the company's own. It may have been deleted since: forms send back what they were given. */
export const knownRecord = <Table extends Named>(
  { db, user }: Asker,
  table: Table,
  id: string | null,
  missing?: string,
): Tables[Table] =>
  orRefuse(
    db.one<Tables[Table]>(
      sql`SELECT * FROM ${raw(table)} WHERE ${raw(idOf[table])} = ${id} AND companyId = ${user.companyId}`,
    ),
    missing,
  )

/** One that is there still. */
export function ownRecord<Table extends Deletable>(
  asker: Asker,
  table: Table,
  id: string | null,
  missing: string,
): Tables[Table] {
  const record = knownRecord(asker, table, id, missing)
  refuseIf(record.isDel, missing)
  return record
}

/** The number or name of a record stands for it alone in the company; `ownId` is the record that is being changed. */
export function refuseTaken(
  { db, user }: Call,
  table: 'Account' | 'Branch' | 'Unit' | 'Warehouse',
  column: string,
  value: string,
  ownId: string,
  message: string,
): void {
  const taken = db.one(
    sql`SELECT 1 FROM ${raw(table)}
      WHERE companyId = ${user.companyId} AND ${raw(column)} = ${value} AND ${raw(idOf[table])} != ${ownId}
        AND isDel = 0`,
  )
  refuseIf(taken, message)
}

/** The columns that are different then, each of which may ask for a right of its own: forms may send what stands there. */
export const changedColumns = (old: Row, written: Row): string[] =>
  Object.keys(written).filter(column => written[column] !== undefined && written[column] !== old[column])

/**
 * New documents of a store begin with one account and one warehouse, which have to be in use: a new default takes the mark
 * from the former one.
 */
export function settleDefault(call: Call, table: 'Account' | 'Warehouse', id: string): void {
  const isStopped = call.db.one(
    sql`SELECT 1 FROM ${raw(table)} WHERE ${raw(idOf[table])} = ${id} AND isDefault = 1 AND status = 1`,
  )
  refuseIf(isStopped, `停用的${table === 'Account' ? '账户' : '仓库'}不能是默认的，请先另设默认`)
  keepOneDefault(call, table, id)
}

/** A new default of a store, a customer for one, takes the mark from the former one. */
export function keepOneDefault({ db }: Call, table: 'Account' | 'Custom' | 'Warehouse', id: string): void {
  const [records, key] = [raw(table), raw(idOf[table])]
  db.run(
    sql`UPDATE ${records} SET isDefault = 0 WHERE isDefault = 1 AND ${key} != ${id}
      AND branchId = (SELECT branchId FROM ${records} WHERE ${key} = ${id} AND isDefault = 1)`,
  )
}

/**
 * What a void document gives back has to be found again, though its account or warehouse was deleted meanwhile. A number
 * that was given to another one since stays there.
 */
export function bringBack(db: Database, table: 'Account' | 'Warehouse', ids: string[]): void {
  const [records, key, number] = [raw(table), raw(idOf[table]), raw`${table.toLowerCase()}Code`]
  const deleted = db.all(
    sql`SELECT ${key} AS id, companyId, ${number} AS code FROM ${records}
      WHERE isDel = 1 AND ${key} IN ${among(ids)}`,
  )
  for (const { id, companyId, code } of deleted) {
    const isTaken = (code: string) =>
      db.one(
        sql`SELECT 1 FROM ${records} WHERE companyId = ${companyId} AND ${number} = ${code} AND isDel = 0`,
      )
    let free = code
    for (let next = 2; isTaken(free); next++) free = `${code}-${next}`
    db.run(sql`UPDATE ${records} SET isDel = 0, ${number} = ${free} WHERE ${key} = ${id}`)
  }
}
