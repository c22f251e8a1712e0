import type { Call } from './action.ts'
import type { Database, Row } from './database.ts'
import { refuseIf } from './refusal.ts'

type Table = 'Account' | 'Branch' | 'Unit' | 'Warehouse'

const keyOf = (table: string) => `${table.toLowerCase()}Id`

/** The number or name of a record stands for it alone in the company; `ownId` is the record that is being changed. */
export function refuseTaken(
  { db, user }: Call,
  table: Table,
  column: string,
  value: string,
  ownId: string,
  message: string,
): void {
  const taken = db.one(
    `SELECT 1 FROM ${table} WHERE companyId = ? AND ${column} = ? AND ${keyOf(table)} != ? AND isDel = 0`,
    user.companyId,
    value,
    ownId,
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
  const key = keyOf(table)
  const isStopped = call.db.one(
    `SELECT 1 FROM ${table} WHERE ${key} = ? AND isDefault = 1 AND status = 1`,
    id,
  )
  refuseIf(isStopped, `停用的${table === 'Account' ? '账户' : '仓库'}不能是默认的，请先另设默认`)
  keepOneDefault(call, table, id)
}

/** A new default of a store, a customer for one, takes the mark from the former one. */
export function keepOneDefault({ db }: Call, table: 'Account' | 'Custom' | 'Warehouse', id: string): void {
  const key = keyOf(table)
  db.run(
    `UPDATE ${table} SET isDefault = 0 WHERE isDefault = 1 AND ${key} != ?1
       AND branchId = (SELECT branchId FROM ${table} WHERE ${key} = ?1 AND isDefault = 1)`,
    id,
  )
}

/**
 * What a void document gives back has to be found again, though its account or warehouse was deleted meanwhile. A number
 * that was given to another one since stays there.
 */
export function bringBack(db: Database, table: 'Account' | 'Warehouse', ids: string[]): void {
  const [key, number] = [keyOf(table), `${table.toLowerCase()}Code`]
  const deleted = db.all(
    `SELECT ${key} AS id, companyId, ${number} AS code FROM ${table}
     WHERE isDel = 1 AND ${key} IN (SELECT value FROM json_each(?))`,
    JSON.stringify(ids),
  )
  for (const { id, companyId, code } of deleted) {
    const taken = `SELECT 1 FROM ${table} WHERE companyId = ? AND ${number} = ? AND isDel = 0`
    let free = code
    for (let next = 2; db.one(taken, companyId, free); next++) free = `${code}-${next}`
    db.run(`UPDATE ${table} SET isDel = 0, ${number} = ? WHERE ${key} = ?`, free, id)
  }
}
