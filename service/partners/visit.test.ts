/*
 * Follows one visit from signing in to signing out, as two employees with the same role and the
 * main account see and change it. The clock is set by hand, so times can be compared exactly, and
 * the steps depend on each other: the visit must be open for the uploads and closed for the last
 * checks.
 */
import { randomUUID } from 'node:crypto'
import { expect, onTestFinished, test, vi } from 'vitest'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

test('a visit is signed in, gets its pictures and is signed out, by the visitor or the main account alone', () => {
  vi.useFakeTimers({ now: new Date('2026-05-20T09:30+08:00') })
  onTestFinished(() => void vi.useRealTimers())
  const { db, ask, as, userId } = testCompany()
  const { companyId, branchId } = db.one(sql`SELECT companyId, branchId FROM User WHERE userId = ${userId}`)!
  const roleId = randomUUID()
  db.insert('Role', { roleId, companyId, roleName: '外勤' })
  db.insert('RoleMenu', { roleId, menuCode: '10005', menuValue: '1000000000' })
  const [walker, other] = ['小李', '小王'].map(userName => {
    const id = randomUUID()
    db.insert('User', { userId: id, companyId, branchId, userName, userType: 2, createTime: '' })
    db.insert('UserRole', { userId: id, roleId })
    return as(id)
  }) as [typeof ask, typeof ask]
  const { customId } = ask('Custom/PageQuery', { isDefault: 1 }).list[0]
  // Asked as the main account, which sees the visits of its employees.
  const visits = (body = {}) => ask('CustomVisit/PageQuery', body).list

  walker('CustomVisit/SignIn', { customId, signInAddr: '江湾大道218号', remark: '' })
  const [open] = visits({ signStatus: 0, busiDateStart: '2026-05-20', busiDateEnd: '2026-05-20' })
  expect(open).toMatchObject({
    customId,
    userName: '小李',
    signStatus: 0,
    signInTime: '2026-05-20T09:30:00',
    signOutTime: null,
    imageUrl: null,
    remark: null,
  })
  const { visitId } = open
  // Were he somebody else's by now, the visit could be ended all the same.
  db.run(sql`UPDATE Custom SET isDefault = 0, isWalkIn = 0`)
  expect(walker('CustomVisit/PageQuery', { signStatus: 0 }).list).toMatchObject([{ visitId }])
  expect(other('CustomVisit/PageQuery').total).toBe(0)
  db.run(sql`UPDATE Custom SET isDefault = 1, isWalkIn = 1`)
  expect(() => walker('CustomVisit/SignIn', { customId })).toThrow('当前有未签退，不允许再次拜访！')
  expect(() => other('CustomVisit/SignOut', { visitId })).toThrow('只能修改自己的拜访记录')

  walker('CustomVisit/SignUpload', { visitId, imageUrl: 'a/1.jpg;a/2.jpg' })
  // An upload changes just what it names: the pictures sent before must survive a remark that
  // comes alone.
  walker('CustomVisit/SignUpload', { visitId, remark: '老板不在' })
  expect(visits()).toMatchObject([{ imageUrl: 'a/1.jpg;a/2.jpg', remark: '老板不在' }])
  vi.setSystemTime(new Date('2026-05-20T10:00+08:00'))
  // The main account may end an employee's visit, though a colleague may not. The new remark
  // replaces the old one, and the pictures stay.
  ask('CustomVisit/SignOut', { visitId, signOutAddr: null, remark: '要两箱水' })
  expect(visits({ signStatus: 0 })).toEqual([])
  expect(visits({ signStatus: '1' })).toMatchObject([
    { signStatus: 1, signOutTime: '2026-05-20T10:00:00', imageUrl: 'a/1.jpg;a/2.jpg', remark: '要两箱水' },
  ])
  expect(visits({ busiDateStart: '2026-05-21' })).toEqual([])
  expect(() => walker('CustomVisit/SignOut', { visitId })).toThrow('此次拜访已签退')

  const waiting = (visitTimeStart: string) => ask('Custom/PageQuery', { visitFlag: 0, visitTimeStart }).total
  // Counts the customers without a visit since the given day. The visit was on the 20th, so nobody
  // is waiting from that day on, but one is from the 21st.
  expect([waiting('2026-05-20'), waiting('2026-05-21')]).toEqual([0, 1])
})
