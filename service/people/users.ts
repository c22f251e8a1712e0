/*
 * Lets the main account create, change, lock and unlock the accounts of its company and name who
 * approves a user's pre-orders, while signed-in users list accounts and read their own. Changes
 * start from the stored row, found with ownUser. Roles, warehouses and price flags go through
 * grant, for new and for changed sub-accounts alike. A person of type 3 gets no sign-in name,
 * password or rights here. Locking and new passwords also end sessions, through session.ts.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, withPassword, writing, type Actions, type Call } from '../action.ts'
import { branchOf } from '../branch.ts'
import { knownRecord, ownRecord } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { endOtherSessions, endSessions } from './session.ts'
import { now } from '../time.ts'

/**
 * Builds a subquery that joins one user's values into a text, empty when he has none. It is tied
 * to the outer row by User.userId, and its arguments become SQL as they stand, so pass only fixed
 * names.
 */
const joined = (column: string, table: string, separator: string, order = column) =>
  `(SELECT coalesce(group_concat(${column}, '${separator}' ORDER BY ${order}), '') FROM ${table} WHERE userId = User.userId)`

const forLists = raw`userId, userName, loginName, userType, isAdmin, branchAdmin, isLock, branchId, branchName, pricePerm,
  remark,
  ${joined('roleName', 'UserRole JOIN Role USING (roleId)', ' ')} AS roleNames,
  ${joined('roleId', 'UserRole', ',')} AS roleIds,
  ${joined('warehouseId', 'UserWarehouse', ',', 'sort')} AS warehousePerm`

const ownUser = (call: Call, userId: string) => ownRecord(call, 'User', userId, '账号不存在')

/** A sub-account's own sign-in name: unique over all companies, since signing in names no company. */
function signInName({ db, body }: Call, userId = ''): string {
  const loginName = body.required('loginName', '请输登录账号', 50)
  // Deleted accounts count too, as isDel is not asked for. A change passes the account's own id,
  // so that sending its present name again is no clash.
  const taken = db.one(sql`SELECT 1 FROM User WHERE loginName = ${loginName} AND userId != ${userId}`)
  refuseIf(taken, '登录账号已存在')
  return loginName
}

/** What a sub-account may do and see. What was taken away from it meanwhile does not come back with an older form. */
function grant(call: Call, userId: string, former = '000000000') {
  const { db, body } = call
  // Reads what is stored now, so it has to run before the DELETE on the same table; afterwards
  // ticked would be handed an empty list.
  const granted = (table: 'UserRole' | 'UserWarehouse', column: string, order = column) =>
    db
      .all(
        sql`SELECT ${raw(column)} AS id FROM ${raw(table)} WHERE userId = ${userId} ORDER BY ${raw(order)}`,
      )
      .map(({ id }) => id as string)
  if (body.has('roleIds')) {
    const roleIds = body.ticked('roleIds', granted('UserRole', 'roleId'))
    db.run(sql`DELETE FROM UserRole WHERE userId = ${userId}`)
    for (const roleId of roleIds) {
      knownRecord(call, 'Role', roleId, '角色不存在')
      db.insert('UserRole', { userId, roleId })
    }
  }
  if (body.has('warehousePerm')) {
    const warehouseIds = body.ticked('warehousePerm', granted('UserWarehouse', 'warehouseId', 'sort'))
    db.run(sql`DELETE FROM UserWarehouse WHERE userId = ${userId}`)
    // The position becomes sort: w2 and w1, sent in this order, are stored with 0 and 1, and
    // User.warehouses reads them back the same way.
    for (const [sort, warehouseId] of warehouseIds.entries()) {
      knownRecord(call, 'Warehouse', warehouseId, '仓库不存在')
      db.insert('UserWarehouse', { userId, warehouseId, sort })
    }
  }
  const pricePerm = body.has('pricePerm') ? body.flags('pricePerm', former) : undefined
  // Exactly nine flags, since User reads them by position, 0 to 8. The first five, for prices and
  // cost, permit with "0"; the last four switch something on with "1".
  refuseIf(pricePerm && !/^[01]{9}$/.test(pricePerm), '单据权限格式不正确')
  db.update('User', { pricePerm, branchAdmin: body.flagIfSent('branchAdmin') }, { userId })
}

const loginPassword = ({ body }: Call) => ({ password: body.secret('loginPassword') })

function setLock(call: Call, isLock: 0 | 1) {
  const { userId, isAdmin } = ownUser(call, call.body.text('userId'))
  refuseIf(isAdmin, '主账号不可停用')
  call.db.update('User', { isLock }, { userId })
  // The sessions are marked with the reason, which the phone then hears. Unlocking does not clear
  // the mark, so the user has to sign in anew.
  if (isLock) endSessions(call.db, userId, '账号已停用')
}

export const users: Actions = {
  /** Pickers of all users ask this too: whoever is not the main account learns names alone. */
  'User/PageQuery': signedIn(({ db, body, user }) => {
    const where = new Where(sql`User.companyId = ${user.companyId} AND User.isDel = ${body.flag('isDel')}`)
      .andIf(sql`isLock = ${body.text('isLock')}`)
      .andIf(sql`branchId = ${body.text('queryBranchId')}`)
    const types = body.texts('userType')
    if (types.length) where.in('userType', types)
    return pageOf(db, body, {
      where,
      select: user.isAdmin ? forLists : sql`userId, userName`,
      from: sql`User JOIN Branch USING (branchId)`,
      order: sql`userType, userName, userId`,
    })
  }),

  /** About oneself. */
  'User/Detail': signedIn(({ db, body, user }) =>
    db.one(
      sql`SELECT userId, userName, loginName, userPhone, branchId, branchName, remark
          ${raw(body.flag('isNeedInviteCode') ? ', inviteCode' : '')}
        FROM User JOIN Branch USING (branchId) WHERE userId = ${user.userId}`,
    ),
  ),

  'User/Save': withPassword(
    loginPassword,
    writing.mainOnly(call => {
      const { db, body, user, passwordHash } = call
      const userType = body.whole('type', 2)
      refuseIf(userType !== 2 && userType !== 3, '账号类型不正确')
      const userId = randomUUID()
      const person = {
        userId,
        companyId: user.companyId,
        branchId: branchOf(call),
        userName: body.required('userName', '请输员工名称', 50),
        userType,
        remark: body.text('remark', 200),
        createTime: now(),
      }
      if (userType === 3) db.insert('User', person)
      else {
        const loginName = signInName(call)
        refuseIf(!body.secret('loginPassword'), '请输密码')
        db.insert('User', { ...person, loginName, passwordHash })
        // This comes after the insert because grant ends with an update of the user's row.
        grant(call, userId)
      }
      return userId
    }),
  ),

  /** What kind of account it is never changes, nor the name with which the main account signs in. */
  'User/Update': withPassword(
    loginPassword,
    writing.mainOnly(call => {
      const { db, body, user, passwordHash } = call
      const { userId, userType, isAdmin, branchId, pricePerm } = ownUser(call, body.text('userId'))
      const isSubAccount = userType !== 3 && !isAdmin
      const person = body.said(false, {
        userName: () => body.required('userName', '请输员工名称', 50),
        remark: () => body.text('remark', 200),
        ...(isSubAccount && { loginName: () => signInName(call, userId) }),
      })
      const store = body.has('belongBranchId') ? branchOf(call, branchId) : undefined
      db.update('User', { ...person, branchId: store }, { userId })
      // Type 3 has neither rights nor a password to change, so the rest is for accounts that sign
      // in.
      if (userType === 3) return
      if (isSubAccount) grant(call, userId, pricePerm)
      // An empty field leaves the password as it is. The main account gets here too, though
      // without grant.
      if (!body.secret('loginPassword')) return
      db.update('User', { passwordHash }, { userId })
      // The kept session is the one that asks. If the main account changes its own password, it
      // stays signed in here; for a sub-account no session matches, so all of them end.
      endOtherSessions(db, userId, user.session)
    }),
  ),

  'User/Lock': writing.mainOnly(call => setLock(call, 1)),
  'User/UnLock': writing.mainOnly(call => setLock(call, 0)),

  /** Who may approve the pre-orders of a user; without anyone, the app asks for no approver. */
  'UserAudit/PageQuery': signedIn(({ db, body, user }) =>
    pageOf(db, body, {
      select: sql`auditUserId, userName AS auditUserName`,
      from: sql`UserAudit JOIN User ON User.userId = auditUserId`,
      where: new Where(sql`companyId = ${user.companyId} AND isDel = 0 AND isLock = 0`)
        .and(sql`UserAudit.userId = ${body.text('chooseUserId') || user.userId}`)
        .andIf(sql`branchId = ${body.text('queryBranchId')}`),
      order: sql`userName, auditUserId`,
    }),
  ),

  'UserAudit/Save': writing.mainOnly(call => {
    const { userId } = ownUser(call, call.body.text('chooseUserId'))
    const { userId: auditUserId } = ownUser(call, call.body.text('auditUserId'))
    // With OR IGNORE, a pair that breaks a unique key is passed over without an error.
    call.db.run(sql`INSERT OR IGNORE INTO UserAudit VALUES (${userId}, ${auditUserId})`)
  }),
}
