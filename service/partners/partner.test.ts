/*
 * Runs the customer actions against a test company and checks what they answer and refuse:
 * classes, required fields, visibility and rights, addresses, forms that are sent twice, and
 * labels. The tests start from `shop`, which adds a seller without a role and the main account of
 * a second company. Where an action is not the subject, as with roles and bills, rows are put
 * straight into the database. Within a test the steps build on each other, so their order matters.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { createCompany } from '../people/newCompany.ts'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

/** A company with a few classes of customers, its main account, and one without rights who sees his own customers. */
function shop() {
  const company = testCompany()
  const { db, ask, userId } = company
  const root = ask('CustomClass/RootQuery').classId
  // Adds a class and finds its id as the last of the parent's children, so it relies on new
  // classes being listed at the end.
  const below = (targetNodeClassId: string, className: string): string => {
    ask('CustomClass/AddNode', { targetNodeClassId, className })
    return ask('CustomClass/SubNodeQuery', { targetNodeClassId }).at(-1).classId
  }
  const { companyId, branchId } = db.one(sql`SELECT companyId, branchId FROM User WHERE userId = ${userId}`)!
  const sellerId = randomUUID()
  const seller = { userId: sellerId, companyId, branchId, userName: '小李', userType: 2, createTime: '' }
  // Inserted directly and without a role, so he has no rights until a test grants some.
  db.insert('User', seller)
  const stranger = company.as(createCompany(db, { phone: '13900000009', password: 'secret' }))
  // The names are sorted, so that the tests need not know the order of the list. Expected lists of
  // several names are sorted the same way.
  const names = (body: object, by = ask) =>
    by('Custom/PageQuery', body)
      .list.map((row: { customName: string }) => row.customName)
      .sort()
  return { ...company, root, below, sellerId, seller: company.as(sellerId), stranger, names }
}

test('a class stands for all below it, and goes only when nothing is left in it', () => {
  const { ask, root, below, names, stranger } = shop()
  const restaurants = below(root, '餐饮')
  const noodles = below(restaurants, '面馆')
  const customId = ask('Custom/Save', { customName: '老王面馆', classId: noodles })
  expect(names({ classId: restaurants })).toEqual(['老王面馆'])
  // The walk-in customer 散客 comes with the company and appears wherever the whole tree is asked
  // for.
  expect(names({ classId: root })).toEqual(['散客', '老王面馆'].sort())

  // Answers a function, as `toThrow` has to make the call itself. The last removal, which must
  // succeed, therefore calls it at once.
  const remove = (targetNodeClassId: string) => () => ask('CustomClass/RemoveNode', { targetNodeClassId })
  expect(remove(root)).toThrow('最上级分类不可删除')
  expect(remove(restaurants)).toThrow('请先删除下级分类')
  expect(remove(noodles)).toThrow('分类已被使用，不可删除')
  expect(() => stranger('CustomClass/UpdateNode', { classId: noodles, className: '改名' })).toThrow(
    '分类不存在',
  )
  // The class exists, but in the tree of customers. The supplier action must not find it there.
  expect(() => ask('SupplierClass/RemoveNode', { targetNodeClassId: noodles })).toThrow('分类不存在')

  ask('Custom/Update', { customId, isDel: 1 })
  remove(noodles)()
  // 餐饮 has lost its only child and counts as a leaf again.
  expect(ask('CustomClass/SubNodeQuery', { targetNodeClassId: root })).toMatchObject([
    { className: '餐饮', isLeaf: 1 },
  ])
})

test('a refused customer leaves nothing behind, and an update changes only what it names', () => {
  const { ask, root, names, stranger } = shop()
  // Each body is meant to break one rule and is paired with the message for it, which also names
  // the case when an expectation fails.
  const cases: [object, string][] = [
    [{ customName: ' ', classId: root }, '请填写客户名称'],
    [{ customName: '长'.repeat(500), classId: root }, '内容过长，最多100个字'],
    [{ customName: '好运来' }, '请选择分类'],
    [{ customName: '好运来', classId: randomUUID() }, '分类不存在或已删除'],
    [{ customName: '好运来', classId: root, labelId: randomUUID() }, '客户标签不存在'],
    [{ customName: '好运来', classId: root, customCode: 'KH000' }, '编号已存在'],
    [{ customName: '好运来', classId: root, phone: '没有' }, '请输入正确的电话号码'],
    [{ customName: '好运来', classId: root, accPeriodType: 0, maxArrears: -1 }, '账期额度不能为负数'],
    [{ customName: '散客', classId: root }, '已有同名同电话的客户'],
  ]
  for (const [body, message] of cases) expect(() => ask('Custom/Save', body), message).toThrow(message)
  // After all the refusals only the walk-in customer is there, so none of them wrote a customer
  // first and complained later.
  expect(names({})).toEqual(['散客'])

  // Both a limit and a date are sent, but type 0 goes by the limit: `termsFrom` keeps the 800 and
  // clears the date, as the detail below shows.
  const terms = { accPeriodType: 0, maxArrears: 800, repaymentDate: '2023-01-07' }
  const customId = ask('Custom/Save', { customName: '好运来', classId: root, phone: '13800000002', ...terms })
  // The phone and the terms are left out here and must survive. The opening amount is sent as text
  // and comes back as the number 12.5 in the balance.
  ask('Custom/Update', { customId, initAmt: '12.5', isDefault: 1 })
  expect(ask('Custom/Detail', { customId })).toMatchObject({
    customName: '好运来',
    phone: '13800000002',
    totalAmt: 12.5,
    maxArrears: 800,
    repaymentDate: null,
    belongUserName: '管理员',
  })
  expect(names({ isDefault: 1, page: 1, pageSize: 1 })).toEqual(['好运来'])
  expect(() => stranger('Custom/Detail', { customId })).toThrow('客户不存在')
  expect(() => stranger('CustomAddress/List', { customId })).toThrow('客户不存在')
  // A debt must not vanish together with its customer.
  expect(() => ask('Custom/Update', { customId, isDel: 1 })).toThrow('还有未结清的欠款')
})

test('a user sees his own and shared customers, and his rights decide what he may change of them', () => {
  const { db, ask, root, names, seller, sellerId } = shop()
  const save = (customName: string, more: object) =>
    ask('Custom/Save', { customName, classId: root, ...more })
  // Saved without an owner, it belongs to the main account that saves it, and so stays hidden from
  // the seller.
  const foreign = save('别人的', {})
  save('共享的', { branchShareFlag: 1 })
  const customId = save('自己的', { belongUserId: sellerId })
  const grant = (menuValue: string, menuCode = '10005') => {
    // Each grant replaces the one before. Without this the rights would add up, and the refusals
    // below would no longer test one right at a time.
    db.run(sql`DELETE FROM UserRole`)
    const roleId = randomUUID()
    db.insert('Role', {
      roleId,
      companyId: db.value<string>(sql`SELECT companyId FROM Custom`),
      roleName: roleId,
    })
    db.insert('RoleMenu', { roleId, menuCode, menuValue })
    db.insert('UserRole', { roleId, userId: sellerId })
  }
  expect(() => names({}, seller)).toThrow('无此操作权限')
  grant('0100000000', '10002')
  expect(names({}, seller)).toEqual(['散客', '共享的', '自己的'].sort())
  expect(() => seller('Custom/Detail', { customId: foreign })).toThrow('客户不存在')
  // The update sends the whole record back with a few fields changed. Rights must therefore be
  // judged by what differs from the stored values, not by which fields are sent.
  const row = seller('Custom/Detail', { customId })
  const change = (changes: object) => () => seller('Custom/Update', { ...row, ...changes })
  expect(change({ address: '人民路1号' })).toThrow('无此操作权限')
  grant('1000000000')
  change({ address: '人民路1号' })()
  expect(change({ customName: '改名' })).toThrow('无此操作权限')
  expect(change({ accPeriodType: 0, maxArrears: 9999 })).toThrow('账期由主账号设置')
  expect(change({ status: 1 })).toThrow('无此操作权限')
  grant('0100000000')
  // The name is taken by a customer whom the seller cannot see, so he is told to have him shared.
  expect(() => seller('Custom/Save', { customName: '别人的', classId: root })).toThrow('请主账号共享给您')
  grant('0001000000')
  change({ status: 1, address: '人民路1号' })()
  // Even the main account cannot use the name again, and the message adds that the customer who
  // has it is out of use.
  expect(() => ask('Custom/Save', { customName: '自己的', classId: root })).toThrow(/已有.*（已停用）$/)
  // Without a status the list includes customers who are out of use; asking for status 0 leaves
  // them out.
  expect(names({}, seller)).toContain('自己的')
  expect(names({ status: 0 }, seller)).not.toContain('自己的')
})

test('a customer has one default address, and an address needs a person, a phone and a place', () => {
  const { ask, root, stranger } = shop()
  const customId = ask('Custom/Save', { customName: '好运来', classId: root })
  const address = {
    customId,
    recName: '张三',
    recPhone: '13800000003',
    recAddress: '人民路1号',
    isDefault: 1,
  }
  for (const [field, message] of Object.entries({
    recName: '请填写联系人名称',
    recPhone: '请填写联系人电话',
    recAddress: '请填写送货地址',
  }))
    expect(() => ask('CustomAddress/Save', { ...address, [field]: '' })).toThrow(message)
  ask('CustomAddress/Save', address)
  // The second default address takes the mark from the first. As the list puts the default one on
  // top, 张三 comes second.
  ask('CustomAddress/Save', { ...address, recName: '李四' })
  const list = () => ask('CustomAddress/List', { customId })
  expect(list()).toMatchObject([
    { recName: '李四', isDefault: 1 },
    { recName: '张三', isDefault: 0 },
  ])
  // This is the address without the mark, so the default one is what remains.
  const { addressId } = list()[1]
  expect(() => stranger('CustomAddress/Remove', { addressId })).toThrow('送货信息不存在')
  ask('CustomAddress/Remove', { addressId })
  expect(list()).toHaveLength(1)
})

test('a form that is sent twice makes one customer, who stays as long as a valid bill names him', () => {
  const { db, ask, root, userId } = shop()
  const form = { customName: '好运来', classId: root, customCode: 'KH900', formId: 'a' }
  const customId = ask('Custom/Save', form)
  expect(ask('Custom/Save', form)).toBe(customId)
  // Another form id means another customer, and his code KH900 is already taken by the first.
  expect(() => ask('Custom/Save', { ...form, customName: '福满楼', formId: 'b' })).toThrow('编号已存在')

  const { companyId, branchId } = db.one(sql`SELECT companyId, branchId FROM Custom`)!
  const bill = { companyId, branchId, docId: 'paid', type: 201, code: 'XS1', busiDate: '2026-05-20' }
  const people = { partnerId: customId, busiUserId: userId, createUserId: userId, createTime: '' }
  // An open bill is enough to keep the customer, although he owes nothing.
  db.insert('Doc', { ...bill, ...people })
  expect(() => ask('Custom/Update', { customId, isDel: 1 })).toThrow('客户已有单据')
  // Once the bill is written back it no longer counts, and the same removal goes through.
  db.run(sql`UPDATE Doc SET isWriteBack = 1`)
  ask('Custom/Update', { customId, isDel: 1 })
})

test('customers lose a label that is removed', () => {
  const { ask, root } = shop()
  ask('Dictionary/Save', { dictCode: 'Custom_Lable', itemText: '重点', itemValue: '重点' })
  const [{ dictId }] = ask('Dictionary/List', { dictCode: 'Custom_Lable' })
  const customId = ask('Custom/Save', { customName: '好运来', classId: root, labelId: dictId })
  // The walk-in customer has no label and is not counted, so there is one group with one customer.
  expect(ask('Custom/ListCountByLabelId')).toEqual([{ labelId: dictId, labelText: '重点', count: 1 }])
  ask('Dictionary/Remove', { dictId })
  // The text alone would be null as soon as the dictionary entry is gone. That `labelId` is null
  // too shows that the customer's own column was cleared.
  expect(ask('Custom/Detail', { customId })).toMatchObject({ labelId: null, labelText: null })
})
