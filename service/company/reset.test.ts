/*
 * Runs a company reset from end to end on an in-memory database and a temporary folder. A wrong
 * password comes first, then a reset that keeps the goods, then one that removes them. The steps
 * share one database and build on each other, so their order matters. A second company lives
 * beside the first, and counts over both show that its records stay.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { answer } from '../answer.ts'
import { createCompany } from '../people/newCompany.ts'
import { Database } from '../database.ts'
import { checkBooks } from '../books.ts'
import { sampleCompany } from '../sample/company.ts'
import { openSession } from '../people/session.ts'
import { raw, sql } from '../sql.ts'

test('a company starts again with its people, places and, if it likes, its goods; its neighbour notices nothing', () => {
  const folder = mkdtempSync(join(tmpdir(), 'karvo-unit-'))
  const db = new Database(':memory:')
  onTestFinished(() => {
    db.close()
    rmSync(folder, { recursive: true })
  })
  const { password } = sampleCompany(db, folder)
  const companyId = db.value<string>(sql`SELECT companyId FROM Company`)
  const userId = db.value<string>(sql`SELECT userId FROM User WHERE isAdmin = 1`)
  // The neighbour comes after the two queries above, because they name no company and would then
  // have two to choose from.
  createCompany(db, { phone: '13900000000', password: 'secret' })
  const ask = (path: string, body = {}) => {
    // A successful reset ends the company's sessions, so each request opens a session of its own.
    // The function handed back reuses that same token, which is how the test sees that it was
    // ended.
    const { token } = openSession(db, userId)
    const run = (path: string, body = {}) => answer(db, folder, path, token, body)
    run(path, body)
    return () => run('Company/Detail')
  }
  const count = (table: string, owner = companyId) =>
    db.value(sql`SELECT count(*) FROM ${raw(table)} WHERE companyId = ${owner}`)
  const counts = (tables: string[]) => Object.fromEntries(tables.map(table => [table, count(table)]))
  const staying = ['User', 'Role', 'Branch', 'Warehouse', 'Account', 'AppParam', 'Product', 'ProductSku']
  const before = counts(staying)
  // A recursive listing names folders too; only names with a dot count as pictures.
  const pictures = () =>
    readdirSync(join(folder, 'files'), { recursive: true }).filter(name => String(name).includes('.')).length
  const drawn = pictures()
  const all = db.value(sql`SELECT count(*) FROM Custom`)

  expect(() => ask('SysReset/Reset', { passWord: 'wrong' })).toThrow('密码错误')
  expect(db.value(sql`SELECT count(*) FROM Custom`)).toBe(all)

  const after = ask('SysReset/Reset', { passWord: password, isRemoveProduct: 0 })
  expect(after).toThrow('系统已重置')
  expect(counts(staying)).toEqual(before)
  expect(counts(['Doc', 'StockMove', 'Stock', 'SerialNo', 'PartnerMove', 'Supplier', 'Custom'])).toEqual({
    Doc: 0,
    StockMove: 0,
    Stock: 0,
    SerialNo: 0,
    PartnerMove: 0,
    Supplier: 0,
    // The one for whom retail sales are written.
    Custom: 1,
  })
  expect(db.value(sql`SELECT count(*) FROM Annex WHERE busiType != 100`)).toBe(0)
  expect(db.value(sql`SELECT max(initAmt) FROM Account`)).toBe(0)
  expect(pictures()).toBeGreaterThan(0)
  expect(checkBooks(db)).toEqual([])

  ask('SysReset/Reset', { passWord: password, isRemoveProduct: 1 })
  expect(counts(['Product', 'ProductSku', 'Annex'])).toEqual({ Product: 0, ProductSku: 0, Annex: 0 })
  // Without pictures at the start, the zero at the end would prove nothing.
  expect([drawn > 0, pictures()]).toEqual([true, 0])
  expect(db.all(sql`PRAGMA foreign_key_check`)).toEqual([])
  // Counted over both companies: the walk-in customer made anew by the reset, and the neighbour's
  // own.
  expect(db.value(sql`SELECT count(*) FROM Custom`)).toBe(2)
})
