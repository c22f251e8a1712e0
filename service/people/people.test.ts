/*
 * Tests accounts, roles, sessions and stores through the same actions that the app calls. Most
 * tests start from a fresh company with its main account signed in, add staff by name, and then
 * act either as the main account or through a session opened for somebody else. What is checked is
 * the combined effect of several actions, such as a password change on a session opened before it,
 * so the steps within a test cannot be reordered.
 */
import { expect, test } from 'vitest'
import type { Row } from '../database.ts'
import { testCompany } from '../testing.ts'

const account = (loginName: string, more = {}) => ({
  type: 2,
  userName: loginName,
  loginName,
  loginPassword: 'secret',
  ...more,
})

interface Users {
  list: { userId: string; userName: string; roleNames?: string }[]
}

/**
 * The saving calls are not relied on for an id: role and person save or look up by name and take
 * the id from the list. Names must therefore be unique within a test, and person fails for an
 * account that was not saved before.
 */
function staffed() {
  const company = testCompany()
  const { ask } = company
  const role = (roleName: string) => {
    ask('Role/Save', { roleName })
    const { list } = ask<{ list: { roleId: string; roleName: string }[] }>('Role/PageQuery')
    return list.find(role => role.roleName === roleName)!.roleId
  }
  const person = (name: string) =>
    ask<Users>('User/PageQuery').list.find(user => user.userName === name)!.userId
  const signIn = (loginName: string, passWord = 'secret') => ask('Login/Login', { loginName, passWord })
  return { ...company, role, person, signIn }
}

test('an account may do what one of its roles allows, and no more than the menu entry offers', () => {
  const { ask, as, role, person, signIn } = staffed()
  const [seller, keeper] = [role('销售员'), role('仓管')]
  ask('RoleMenu/Save', { roleId: seller, menuList: [{ menuId: '10002', menuValue: '1100000000' }] })
  // Grants all ten flags on an entry that offers only viewing. Sign-in below reports 1000000000
  // for it, cut down to what the menu has.
  ask('RoleMenu/Save', { roleId: keeper, menuList: [{ menuId: '30006', menuValue: '1111111111' }] })
  ask('User/Save', account('小李', { roleIds: `${seller},${keeper}`, pricePerm: '000010000' }))

  expect(signIn('小李')).toMatchObject({
    isAdmin: 0,
    pricePerm: '000010000',
    umList: [
      { menuCode: '10002', menuValue: '1100000000' },
      { menuCode: '30006', menuValue: '1000000000' },
    ],
  })
  const asSeller = as(person('小李'))
  // Without the main account's rights the list of users is still answered, but with nothing beyond
  // id and name.
  expect(Object.keys(asSeller<Users>('User/PageQuery').list[0]!)).toEqual(['userId', 'userName'])
  for (const action of ['User/Save', 'RoleMenu/Save', 'Branch/Save', 'Company/Update', 'SysReset/Reset'])
    expect(() => asSeller(action), action).toThrow('无此操作权限')
  // The role is still held by 小李 at this point.
  expect(() => ask('Role/Remove', { roleId: keeper })).toThrow('不可删除')
})

test('rights taken away on one phone do not come back from another on which the form was opened before', () => {
  const { ask, role, person } = staffed()
  const [seller, keeper, buyer] = ['销售员', '仓管', '采购'].map(role)
  ask('Warehouse/Save', { warehouseCode: '02', warehouseName: '后仓' })
  ask('Warehouse/Save', { warehouseCode: '03', warehouseName: '冷库' })
  const [front, back, cold] = ask('Warehouse/PageQuery').list.map((each: Row) => each.warehouseId)
  // The warehouses are given out of their listed order on purpose: the next check expects them
  // back in the order sent.
  const given = { roleIds: [seller, keeper], warehousePerm: [cold, front], pricePerm: '000001110' }
  ask('User/Save', account('小李', given))
  const userId = person('小李')
  const known = () => ask('User/PageQuery').list.find((each: Row) => each.userId === userId)
  expect(known().warehousePerm).toBe(`${cold},${front}`)

  ask('User/Update', { userId, roleIds: [seller], warehousePerm: [cold], pricePerm: '000000110' })
  const older = {
    roleIds: [seller, keeper, buyer],
    warehousePerm: [cold, front, back],
    pricePerm: '100001110',
  }
  // `before` is what the older form showed when it was opened, and only the differences from it
  // are applied. The form added the buyer role, the back warehouse and the first price flag, so
  // these arrive. The keeper role, the front warehouse and the sixth price flag stood in the form
  // unchanged, so their removal in the meantime holds: 000000110 becomes 100000110.
  ask('User/Update', { userId, ...older, before: given })
  expect(known()).toMatchObject({ warehousePerm: `${cold},${back}`, pricePerm: '100000110' })
  expect(known().roleIds.split(',').sort()).toEqual([seller, buyer].sort())

  const grant = (menuValue: string, before?: string) =>
    ask('RoleMenu/Save', {
      roleId: seller,
      menuList: [{ menuId: '10002', menuValue, before: before && { menuValue: before } }],
    })
  grant('1111000000')
  grant('1100000000')
  // The same for flags of a role: against 1111 the form only switched off the first, so the stored
  // 1100 becomes 0100. Its third and fourth flags were not touched there and stay off.
  grant('0111000000', '1111000000')
  const entries = ask('Menu/RoleMenuList', { roleId: seller }).flatMap((each: Row) => each.subMenuList)
  expect(entries.find((each: Row) => each.menuId === '10002').authValue).toBe('0100000000')
})

test('a stopped account is out at once, and a new password ends its sessions', () => {
  const { ask, as, person, signIn } = staffed()
  ask('User/Save', account('小李'))
  const userId = person('小李')
  const first = as(userId)
  ask('User/Update', { userId, userName: '小李', loginName: '小李', loginPassword: 'new' })
  expect(() => first('Company/Detail')).toThrow('密码已修改')
  expect(() => signIn('小李')).toThrow('账号或密码错误')
  // A second session is needed, since the new password has already ended the first; this one is
  // ended by the lock alone.
  const second = as(userId)
  ask('User/Lock', { userId })
  expect(() => second('Company/Detail')).toThrow('账号已停用')
  // Uses the password that is valid now, so that the refusal comes from the lock and not from a
  // wrong password.
  expect(() => signIn('小李', 'new')).toThrow('账号已停用')
})

test('a new password ends all sessions but the one that set it; signing out ends that one too', () => {
  const { ask, as, userId } = staffed()
  // Another session of the same account, opened before the change, stands for its second phone.
  const otherPhone = as(userId)
  ask('User/Update', { userId, userName: '老板', loginPassword: 'new' })
  expect(() => otherPhone('Company/Detail')).toThrow('密码已修改')
  expect(ask('Login/Detail')).toMatchObject({ currentUserId: userId, isAdmin: 1 })
  ask('Login/Logout')
  expect(() => ask('Company/Detail')).toThrow('登录已失效')
})

test('names that sign in are unique, and the main account stays what it is', () => {
  const { ask, userId } = staffed()
  ask('User/Save', account('小李'))
  ask('User/Save', { type: 3, userName: '搬运工', loginName: '', loginPassword: '' })
  // Two people without a login name can be saved side by side: the rule of unique names does not
  // cover the empty one.
  ask('User/Save', { type: 3, userName: '送货员', loginName: '', loginPassword: '' })
  expect(() => ask('User/Save', account('小李'))).toThrow('登录账号已存在')
  expect(() => ask('User/Save', account('老板', { type: 1 }))).toThrow('账号类型不正确')
  expect(() => ask('User/Lock', { userId })).toThrow('主账号不可停用')
  // The name sent here belongs to 小李, yet the update passes and changes only what the main account
  // is called. The sign-in at the end shows that its login name, password and rights are as
  // before.
  ask('User/Update', { userId, userName: '老板', loginName: '小李', roleIds: '', pricePerm: '' })
  expect(ask<Users>('User/PageQuery').list.map(user => user.userName)).toEqual([
    '老板',
    '小李',
    '搬运工',
    '送货员',
  ])
  expect(ask('Login/Login', { loginName: '13900000000', passWord: 'secret' })).toMatchObject({ isAdmin: 1 })
})

test('there is always one default store, and it cannot be stopped', () => {
  const { ask } = staffed()
  ask('Branch/Save', { branchCode: '02', branchName: '二店', isDefault: 0 })
  const stores = () =>
    ask<{ list: { branchId: string; isDefault: number }[] }>('Branch/PageQuery', { isDel: 0 }).list
  const [head, second] = stores().map(store => store.branchId)
  // The store's id doubles as its number, which keeps the numbers unique without inventing any.
  const change = (belongBranchId: string, isDefault: number, status = 0) =>
    ask('Branch/Update', { belongBranchId, branchCode: belongBranchId, branchName: '店', isDefault, status })
  change(second!, 1)
  expect(stores().map(store => store.isDefault)).toEqual([0, 1])
  expect(() => change(second!, 1, 1)).toThrow('默认门店不可停用')
  // Taking the flag from the default store leaves none chosen, so it falls back to the head store.
  change(second!, 0)
  expect(stores().map(store => store.isDefault)).toEqual([1, 0])
  // The head store is the default again, but isDefault 0 is sent along, so only the rule for the
  // head store can refuse this.
  expect(() => change(head!, 0, 1)).toThrow('总店不可停用')
})
