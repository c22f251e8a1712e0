/*
 * Opens the listed edit forms one after another and saves each without typing anything. While a
 * form is open, one column is changed directly in the database behind its back. The tables,
 * Session excepted, are read before and after the save and must be equal, so a form that writes
 * back what it once loaded is found out.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { Database } from '../service/database.ts'
import { raw, sql } from '../service/sql.ts'
import type { Tables } from '../service/tables.ts'
import { aUser } from './user'

interface Form {
  /** The way to it. */
  opens: [tab: string, ...names: string[]]
  /** The field by which one sees that it is there, with the record's name in it. */
  field: string
  name: string
  /** What a colleague corrects meanwhile. */
  column: `${keyof Tables}.${string}`
}

const edit = (name: string) => [`更多：${name}`, '编辑']
const forms: Form[] = [
  { opens: ['我的', '账号管理', '李晓燕'], field: '输入员工姓名', name: '李晓燕', column: 'User.remark' },
  { opens: ['我的', '员工管理', '王大力'], field: '输入员工姓名', name: '王大力', column: 'User.remark' },
  {
    opens: ['我的', '角色权限', ...edit('销售员')],
    field: '角色名称',
    name: '销售员',
    column: 'Role.roleDesc',
  },
  {
    opens: ['我的', '江湾百货商行', '编辑'],
    field: '填写公司名称',
    name: '江湾百货商行',
    column: 'Company.companyPhone',
  },
  {
    opens: ['应用', '账户', ...edit('微信收款')],
    field: '例如:支付宝;微信;建设银行',
    name: '微信收款',
    column: 'Account.bankName',
  },
  {
    opens: ['应用', '仓库', ...edit('冷藏仓')],
    field: '输入名称',
    name: '冷藏仓',
    column: 'Warehouse.address',
  },
  {
    opens: ['应用', '会员价', ...edit('金卡会员')],
    field: '会员名称',
    name: '金卡会员',
    column: 'CustomGrade.precent',
  },
  {
    opens: ['应用', '客户', ...edit('江湾妈妈群')],
    field: '填写客户名称',
    name: '江湾妈妈群',
    column: 'Custom.remark',
  },
  {
    opens: ['应用', '我的网店', '编辑'],
    field: '请输入网店名称',
    name: '江湾百货网上店',
    column: 'StoreInfo.storeInfo',
  },
]

test('a form that is saved as it was opened changes nothing, not even what a colleague corrected meanwhile', async () => {
  const user = await aUser()
  const db = new Database(join(user.service.folder, 'karvo.db'))
  // Rows of Session may change during the run without failing the comparison.
  const tables = db
    .all<{ name: string }>(sql`SELECT name FROM sqlite_schema WHERE type = 'table' AND name != 'Session'`)
    .map(({ name }) => name)
  const books = () => Object.fromEntries(tables.map(name => [name, db.all(sql`SELECT * FROM ${raw(name)}`)]))
  for (const { opens, field, name, column } of forms) {
    await user.opens(...opens)
    await expect.poll(() => user.reads(field)).toBe(name)
    const [table, corrected] = column.split('.')
    // Without a WHERE every row of the table gets the 8, the opened record among them;
    // 'Role.roleDesc' is split into table and column for it. This has to follow the wait for the
    // name, so that the form was filled before the change.
    db.run(sql`UPDATE ${raw(table!)} SET ${raw(corrected!)} = 8`)
    const before = books()
    await user.saves()
    // The joined way is the message that tells which form failed.
    expect(books(), opens.join()).toEqual(before)
    await user.page.reload()
  }
  db.close()
})
