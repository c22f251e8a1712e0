import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { withPassword, writing, type Actions } from '../action.ts'
import { addDefaultCustom } from '../people/newCompany.ts'
import { shownPictures } from './pictures.ts'
import type { Database } from '../database.ts'
import type { User } from '../people/session.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { guess, isSameHash, refuseTried } from '../people/secrets.ts'
import { raw, sql } from '../sql.ts'

/** What a company keeps when it starts again: its people, places, accounts, classes, settings and word lists. */
const kept = [
  'Company',
  'Branch',
  'User',
  'Role',
  'ClassNode',
  'CustomGrade',
  'Dictionary',
  'AppParam',
  'PrintSetting',
  'CloudPrinter',
  'Billno',
  'StorageType',
  'Unit',
  'SysSpec',
  'Warehouse',
  'WarehouseArea',
  'WarehouseLocation',
  'Account',
]
/** What goes only when the goods go too. */
const goods = ['Product', 'ProductUnit', 'ProductSku', 'ProductSkuLocation', 'Annex', 'Combo']

/** Every table that says which company its records belong to. */
const companyTables = (db: Database) =>
  db
    .all<{ name: string }>(
      sql`SELECT name FROM sqlite_schema WHERE type = 'table'
        AND EXISTS (SELECT 1 FROM pragma_table_info(sqlite_schema.name) WHERE name = 'companyId')`,
    )
    .map(table => table.name)

const ownHash = (db: Database, { userId }: User) =>
  db.value<string | null>(sql`SELECT passwordHash FROM User WHERE userId = ${userId}`)
const triesOf = ({ userId }: User) => ({ [`reset ${userId}`]: 10 })

export const reset: Actions = {
  /** Documents, ledgers, customers and suppliers are gone for good; goods only when they are named. */
  'SysReset/Reset': withPassword(
    ({ db, user, body }) => {
      refuseTried(db, triesOf(user))
      return { password: body.secret('passWord'), known: ownHash(db, user) }
    },
    writing.mainOnly(({ db, folder, user, body, passwordHash }) => {
      const pictures = shownPictures(db, user.companyId)
      refuseIf(user.isDemo, '演示账号无法重置')
      guess(db, triesOf(user), isSameHash(passwordHash, ownHash(db, user)), '密码错误')
      const staying = new Set([...kept, ...(body.flag('isRemoveProduct') ? [] : goods)])
      // Records point at each other across the tables, so the references are checked when all of them are gone.
      db.run(sql`PRAGMA defer_foreign_keys = ON`)
      db.run(
        sql`DELETE FROM SkuCost WHERE skuId IN (SELECT skuId FROM StockMove WHERE companyId = ${user.companyId})`,
      )
      db.run(
        sql`DELETE FROM WriteOff WHERE payerDocId IN (SELECT docId FROM Doc WHERE companyId = ${user.companyId})`,
      )
      for (const table of companyTables(db))
        if (!staying.has(table)) db.run(sql`DELETE FROM ${raw(table)} WHERE companyId = ${user.companyId}`)
      // Accounts begin empty, and nobody counts what lies in the warehouses any more.
      db.run(sql`UPDATE Account SET initAmt = 0 WHERE companyId = ${user.companyId}`)
      db.run(sql`UPDATE Warehouse SET isLock = 0 WHERE companyId = ${user.companyId}`)
      // Of the pictures only those of goods can stay.
      db.run(sql`DELETE FROM Annex WHERE companyId = ${user.companyId} AND busiType != ${types.product}`)
      const stillShown = shownPictures(db)
      for (const key of pictures)
        if (!stillShown.has(key)) rmSync(join(folder, 'files', key), { force: true })
      addDefaultCustom(db, user.companyId)
      db.run(
        sql`UPDATE Session SET ended = '系统已重置，请重新登录'
          WHERE userId IN (SELECT userId FROM User WHERE companyId = ${user.companyId})`,
      )
    }),
  ),
}
