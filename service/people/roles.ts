import { randomUUID } from 'node:crypto'
import { mainOnly, writing, type Actions, type Call } from '../action.ts'
import { knownRecord } from '../masterRecords.ts'
import { flagsOf, menuModules } from './menus.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** A role of the caller's own company, by the id in the body. */
const ownRole = (call: Call): string =>
  knownRecord(call, 'Role', call.body.text('roleId'), '角色不存在').roleId

/** Lists name an account's roles: each name is there once. */
function roleName({ db, user, body }: Call, roleId = ''): string {
  const name = body.required('roleName', '请输入角色名称', 50)
  const taken = db.one(
    sql`SELECT 1 FROM Role WHERE companyId = ${user.companyId} AND roleName = ${name} AND roleId != ${roleId}`,
  )
  refuseIf(taken, '角色名称已存在')
  return name
}

const nothing = flagsOf('')

/** What a role may do, by menu entry. */
const grantedTo = ({ db }: Call, roleId: string) =>
  new Map(
    db
      .all<{ menuCode: string; menuValue: string }>(
        sql`SELECT menuCode, menuValue FROM RoleMenu WHERE roleId = ${roleId}`,
      )
      .map(({ menuCode, menuValue }) => [menuCode, menuValue]),
  )

export const roles: Actions = {
  'Role/PageQuery': mainOnly(({ db, body, user }) =>
    pageOf(db, body, {
      select: sql`roleId, roleName, roleDesc`,
      from: sql`Role`,
      where: new Where(sql`companyId = ${user.companyId}`),
      order: sql`roleName, roleId`,
    }),
  ),

  'Role/Save': writing.mainOnly(call => {
    const { db, user, body } = call
    const role = { roleId: randomUUID(), roleName: roleName(call), roleDesc: body.text('roleDesc') }
    db.insert('Role', { ...role, companyId: user.companyId })
    return role.roleId
  }),

  'Role/Update': writing.mainOnly(call => {
    const roleId = ownRole(call)
    const { db, body } = call
    const role = body.said(false, {
      roleName: () => roleName(call, roleId),
      roleDesc: () => body.text('roleDesc'),
    })
    db.update('Role', role, { roleId })
  }),

  'Role/Remove': writing.mainOnly(call => {
    const roleId = ownRole(call)
    refuseIf(
      call.db.one(sql`SELECT 1 FROM UserRole WHERE roleId = ${roleId}`),
      '已有账号使用此角色，不可删除',
    )
    call.db.run(sql`DELETE FROM Role WHERE roleId = ${roleId}`)
  }),

  /** Everything that can be granted, with what the role holds of it. */
  'Menu/RoleMenuList': mainOnly(call => {
    const granted = grantedTo(call, ownRole(call))
    return menuModules.map(({ menuDesc, entries }) => ({
      menuDesc,
      subMenuList: entries.map(entry => ({
        ...entry,
        authValue: granted.get(entry.menuId) ?? nothing,
        subMenuList: [],
      })),
    }))
  }),

  /**
   * Replaces the whole grant: an entry that is not sent is not allowed any more. Of one that comes with its flags as they
   * were when the page was opened, only what was turned since counts.
   */
  'RoleMenu/Save': writing.mainOnly(call => {
    const { db, body } = call
    const roleId = ownRole(call)
    const entries = menuModules.flatMap(module => module.entries)
    const sent = new Map(body.rows('menuList').map(row => [row.text('menuId'), row]))
    const known = entries.filter(({ menuId }) => sent.has(menuId))
    refuseIf(known.length < sent.size, '权限不存在')
    const granted = grantedTo(call, roleId)
    for (const { menuId: menuCode, authStr } of entries) {
      const former = granted.get(menuCode) ?? nothing
      const wanted = sent.get(menuCode)?.flags('menuValue', former) ?? nothing
      refuseIf(!/^[01]{10}$/.test(wanted), '权限格式不正确')
      const menuValue = [...wanted].map((flag, position) => (authStr[position] === '1' ? flag : '0')).join('')
      if (menuValue === former) continue
      db.run(sql`DELETE FROM RoleMenu WHERE roleId = ${roleId} AND menuCode = ${menuCode}`)
      if (menuValue !== nothing) db.insert('RoleMenu', { roleId, menuCode, menuValue })
    }
  }),
}
