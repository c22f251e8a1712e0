/*
 * Runs the daily income, expense and transfer actions through a test shop and reads back balances,
 * lists and refusals. Each test calls `till` for its own set of accounts, finance classes and
 * helpers. `book` and `move` spread the test's fields over defaults, so a test names only what it
 * changes. Where entries are written back, `checkBooks` runs last, so the books must agree after
 * undoing too.
 */
import { expect, test } from 'vitest'
import { shop } from '../documents/testShop.ts'
import { checkBooks } from '../books.ts'
import { sql } from '../sql.ts'

/** A shop with a cash box and a bank account, and a class on either side. */
function till() {
  const at = shop()
  const { ask, as, db } = at
  ask('Account/Save', { accountCode: '002', accountName: '工商银行', initAmt: 1000 })
  // Balances are read anew at each call and keyed by account name. Two accounts with one name
  // would collapse into a single entry.
  const accounts = () =>
    Object.fromEntries(
      ask('Account/PageQuery').list.map((account: Record<string, string>) => [
        account.accountName,
        account.currentAmt,
      ]),
    )
  const id = (accountName: string) =>
    db.value<string>(sql`SELECT accountId FROM Account WHERE accountName = ${accountName}`)
  // 现金 is not saved here, so `shop` has to bring an account of that name.
  const [cash, bank] = [id('现金'), id('工商银行')]
  // Hangs the new class under the root of its type, 1 for income and 2 for expenses. The id is
  // then looked up by name alone, so the class names within a shop must differ.
  const classOf = (financeType: number, className: string) => {
    const { classId: targetNodeClassId } = ask('FinanceClass/RootQuery', { financeType })
    ask('FinanceClass/AddNode', { targetNodeClassId, className })
    return db.value<string>(sql`SELECT classId FROM ClassNode WHERE className = ${className}`)
  }
  const sold = { financeType: 1, financeClassId: classOf(1, '卖纸箱'), accountId: cash }
  const spent = { financeType: 2, financeClassId: classOf(2, '快递费'), accountId: cash }
  const book = (flow: object, financeAmt: number | string, fields = {}) =>
    ask<string>('FinanceFlow/Save', { ...flow, financeAmt, ...fields })
  const move = (fields: object) =>
    ask<string>('AccountTrans/Save', { sourceAccount: bank, destAccount: cash, transAmt: 100, ...fields })

  /** Somebody who only books expenses. */
  function clerk() {
    // The role gets a single menu, and what comes back is an `ask` that acts as the new user. The
    // first role listed is taken, which fits while the shop has no other.
    ask('Role/Save', { roleName: '出纳' })
    const [{ roleId }] = ask('Role/PageQuery').list
    ask('RoleMenu/Save', { roleId, menuList: [{ menuId: '40006', menuValue: '1111111111' }] })
    ask('User/Save', {
      type: 2,
      userName: '王',
      loginName: 'wang',
      loginPassword: '123456',
      roleIds: roleId,
      warehousePerm: at.warehouseId,
      pricePerm: '000000000',
    })
    return as(db.value(sql`SELECT userId FROM User WHERE loginName = 'wang'`))
  }
  return { ...at, accounts, cash, bank, sold, spent, book, move, clerk }
}

test('income and expenses move their account and nobody’s debt, and each is found among its own', () => {
  const { ask, db, accounts, sold, spent, book, customId } = till()
  const incomeId = book(sold, 12.35, { supplierCustomId: customId, remark: '旧纸箱' })
  const expenseId = book(spent, 8.1)
  expect(accounts()).toMatchObject({ 现金: 4.25 })

  const list = (financeType: number, fields = {}) =>
    ask('FinanceFlow/PageQuery', { financeType, ...fields }).list
  // The income names the customer, but it was paid on the spot: his balance stays 0, and his flow
  // shows the entry with nothing owed.
  const { customName, totalAmt } = ask('Custom/Detail', { customId })
  expect(totalAmt).toBe(0)
  expect(list(1)).toMatchObject([
    { financeId: incomeId, financeAmt: 12.35, financeClassName: '卖纸箱', supplierCustomName: customName },
  ])
  expect(list(2)).toMatchObject([{ financeId: expenseId, supplierCustomName: '' }])
  expect(list(1, { supplierCustomName: customName, searchKey: '纸箱' })).toHaveLength(1)
  expect(list(1, { supplierCustomName: '别人' })).toEqual([])
  // The expense is filed under a child of this root, so asking for the root must also find what
  // lies below it.
  const { classId } = ask('FinanceClass/RootQuery', { financeType: 2 })
  expect(list(2, { financeClassId: classId })).toHaveLength(1)
  expect(ask('FinanceFlow/PageQueryTotal', { financeType: 2 })).toBe(8.1)
  expect(ask('CustomReceivable/Flow', { correspondingUnitId: customId }).list).toMatchObject([
    { busiName: '日常收入', arrearsAmt: 0 },
  ])
  expect(() => ask('FinanceClass/RemoveNode', { targetNodeClassId: spent.financeClassId })).toThrow(
    '已被使用',
  )

  // A write-back keeps the entry, marked 1, and gives its 8.1 back to the cash box: 4.25 + 8.1 =
  // 12.35.
  ask('FinanceFlow/WriteBack', { financeIds: expenseId })
  expect(accounts()).toMatchObject({ 现金: 12.35 })
  expect(ask('FinanceFlow/Detail', { financeId: expenseId })).toMatchObject({ isWriteBack: 1 })
  expect(checkBooks(db)).toEqual([])
})

test('wrong income is refused, and expenses are no way into the incomes', () => {
  const { ask, sold, spent, book, clerk } = till()
  expect(() => book(sold, -1)).toThrow('不能为负数')
  expect(() => book(sold, 1, { accountId: '' })).toThrow('请选择结算账户')
  expect(() => book(sold, 1, { financeClassId: spent.financeClassId })).toThrow('分类不存在')
  expect(() => book(sold, 1, { supplierCustomId: 'x' })).toThrow('往来单位不存在')
  const financeIds = book(sold, 5)

  const wang = clerk()
  wang('FinanceFlow/Save', { ...spent, financeAmt: 3 })
  expect(wang('FinanceFlow/PageQueryTotal', { financeType: 2 })).toBe(3)
  // Four ways to reach incomes: naming type 1, in saving and in listing, leaving the type out, and
  // claiming type 2 for an income's id. The last is refused only if the right follows from the
  // stored entry and not from the body.
  for (const [path, body] of Object.entries({
    Save: { ...sold, financeAmt: 3 },
    PageQuery: { financeType: 1 },
    PageQueryTotal: {},
    WriteBack: { financeIds, financeType: 2 },
  }))
    expect(() => wang(`FinanceFlow/${path}`, body), path).toThrow('无此操作权限')
  expect(ask('FinanceFlow/Detail', { financeId: financeIds }).isWriteBack).toBe(0)
})

test('a transfer moves money between two accounts and costs its fee; no money is lost with an account', () => {
  const { ask, db, accounts, cash, bank, move } = till()
  expect(() => move({ destAccount: bank })).toThrow('不可为同一账户')
  expect(() => move({ destAccount: 'x' })).toThrow('请选择转入账户')
  expect(() => move({ transAmt: -5 })).toThrow('不能为负数')
  expect(() => move({ feeAmt: -5 })).toThrow('不能为负数')
  expect(accounts()).toEqual({ 现金: 0, 工商银行: 1000 })

  // 995.5 and the fee of 4.5 empty the bank account exactly. The later removal needs that, as an
  // account with a balance is refused.
  const transIds = move({ transAmt: 995.5, feeAmt: 4.5 })
  expect(accounts()).toEqual({ 现金: 995.5, 工商银行: 0 })
  expect(ask('AccountTrans/PageQuery', { sourceAccount: bank }).list).toMatchObject([
    {
      transId: transIds,
      transAmt: 995.5,
      feeAmt: 4.5,
      sourceAccountName: '工商银行',
      destAccountName: '现金',
    },
  ])
  // The filter looks at the paying side only: the cash box received this transfer, so nothing is
  // found.
  expect(ask('AccountTrans/PageQuery', { sourceAccount: cash }).total).toBe(0)

  const remove = (accountId: string) => {
    const account = ask('Account/PageQuery').list.find(
      (row: { accountId: string }) => row.accountId === accountId,
    )
    ask('Account/Update', { ...account, isDel: 1 })
  }
  expect(() => remove(cash)).toThrow('还有余额')
  remove(bank)
  expect(accounts()).toEqual({ 现金: 995.5 })
  // Its number is another one's by now.
  ask('Account/Save', { accountCode: '6222', accountName: '新卡' })
  // Undoing pays 995.5 + 4.5 back to an account that was removed meanwhile. It has to be listed
  // again with its 1000, or that money would vanish from sight.
  ask('AccountTrans/WriteBack', { transIds })
  expect(accounts()).toEqual({ 现金: 0, 新卡: 0, 工商银行: 1000 })
  expect(checkBooks(db)).toEqual([])
})
