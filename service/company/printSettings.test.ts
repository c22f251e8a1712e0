/*
 * Checks print settings through the actions, as the owner and as a clerk with a single role: who
 * may save which type, that a later save replaces an earlier one, and when the header of a receipt
 * is swapped for the company's name.
 */
import { expect, test } from 'vitest'
import { flagsOf } from '../people/menus.ts'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

test('a setting is kept once for each kind; whoever adds goods sets up their labels, but no receipts', () => {
  const { ask, as, db } = testCompany()
  ask('Role/Save', { roleName: '录入员' })
  const { roleId } = ask('Role/PageQuery').list[0]
  ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '20002', menuValue: flagsOf('A') }] })
  ask('User/Save', { type: 2, userName: '李', loginName: 'li', loginPassword: '123456', roleIds: roleId })
  const clerk = as(db.value(sql`SELECT userId FROM User WHERE loginName = 'li'`))

  const save = (run: typeof ask, type: number, value: string) =>
    run('PrintSetting/SaveOrUpdate', { type, busiType: 1000, settingList: [{ code: 'size', value }] })
  save(ask, 1, '80mm')
  save(ask, 2, '60*40')
  // The clerk's labels take the place of the owner's 60*40, since settings belong to the company
  // and not to the user who saved them.
  save(clerk, 2, '40*30')
  expect(() => save(clerk, 1, '58mm')).toThrow('无此操作权限')
  const sizes = [1, 2].map(type => ask('PrintSetting/List', { type, busiType: 1000 }))
  expect(sizes).toMatchObject([[{ value: '80mm' }], [{ value: '40*30' }]])
})

test("a receipt headed by nothing but the owner's phone gets the company's name once there is one", () => {
  const { ask, db } = testCompany()
  const phone = db.value<string>(sql`SELECT loginName FROM User WHERE isAdmin = 1`)
  const header = (value: string, companyName: string) => {
    ask('Company/Update', { companyName })
    ask('PrintSetting/SaveOrUpdate', { type: 1, busiType: 201, settingList: [{ code: 'header', value }] })
    return ask('PrintSetting/List', { type: 1, busiType: 201 })[0].value
  }
  // The calls run in order, each setting the name before the header. The phone stays while the
  // name is blank, gives way to 老周粮油 once there is one, and stays again where other text stands
  // beside it.
  expect([header(phone, ''), header(phone, '老周粮油'), header(`电话${phone}`, '老周粮油')]).toEqual([
    phone,
    '老周粮油',
    `电话${phone}`,
  ])
})
