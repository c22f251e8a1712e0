/*
 * Lists the company's accounts and creates, changes or deletes them. Saving and updating both read
 * the form through `written`, store the record and then call `settleDefault`. The rights differ by
 * what is touched: the list blanks amounts instead of refusing, and an update compares the new
 * values with the old ones to find which right it needs.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { branchOf } from '../branch.ts'
import { balance } from '../ledger/money.ts'
import { changedColumns, ownRecord, refuseTaken, settleDefault } from '../masterRecords.ts'
import { isOfOtherStore } from '../scope.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** What the account form writes. The number is unique in the company. */
function written(call: Call, accountId = '') {
  // Without an id the account is new. Otherwise the id keeps the account out of the search for a
  // taken number, so it can be saved again under its own.
  const { body } = call
  const fields = body.said(!accountId, {
    accountCode: () => body.required('accountCode', '请输入账号', 50),
    accountName: () => body.required('accountName', '请输入账户名', 100),
    bankName: () => body.text('bankName'),
    isDefault: () => body.flag('isDefault'),
    initAmt: () => body.money('initAmt') ?? 0,
  })
  const { accountCode } = fields
  if (accountCode) refuseTaken(call, 'Account', 'accountCode', accountCode, accountId, '账号已存在')
  return fields
}

export const accounts: Actions = {
  /** Every bill names an account; what lies on it is for those who may see the accounts, each store's for its own. */
  'Account/PageQuery': signedIn(({ db, user, body }) => {
    // Decided for each row: someone tied to one of several stores still gets the accounts of the
    // others, with NULL for both amounts.
    const seesAll = user.isAdmin || !user.isMultiStore
    const isSeen = sql`${Number(user.may('account.see'))} AND (${Number(seesAll)} OR branchId = ${user.branchId})`
    return pageOf(db, body, {
      select: sql`accountId, accountCode, accountName, bankName, iif(${isSeen}, initAmt / 1e4, NULL) AS initAmt,
        iif(${isSeen}, ${balance} / 1e4, NULL) AS currentAmt, a.isDefault, a.status, a.isDel, branchId, branchName`,
      from: sql`Account a JOIN Branch USING (branchId)`,
      where: new Where(sql`a.companyId = ${user.companyId}`)
        .and(sql`a.isDel = ${body.flag('isDel')}`)
        .andIf(sql`a.status = ${body.text('status')}`)
        .andIf(sql`branchId = ${body.text('queryBranchId')}`),
      order: sql`accountCode, accountId`,
    })
  }),

  'Account/Save': writing.allowed('account.add', call => {
    const accountId = randomUUID()
    const { companyId } = call.user
    call.db.insert('Account', { accountId, companyId, branchId: branchOf(call), ...written(call) })
    // Reads the stored row to see whether it is a default, so it has to follow the insert.
    settleDefault(call, 'Account', accountId)
    return accountId
  }),

  /** Whoever sees the accounts may choose the default; all other changes need a right of their own. */
  'Account/Update': writing.signedIn(call => {
    const { db, user, body } = call
    const accountId = body.text('accountId')
    // A deleted account is refused here, so an update can't bring one back.
    const old = ownRecord(call, 'Account', accountId, '账户不存在')
    refuseIf(isOfOtherStore(user, old), '此账户属于其他门店，不可修改')
    const state = { status: body.flagIfSent('status') ?? old.status, isDel: body.flag('isDel') }
    const fields = { ...written(call, accountId), branchId: branchOf(call, old.branchId) }
    // What he does not see comes back as nothing.
    if (!user.may('account.see')) fields.initAmt = undefined
    // Columns that are undefined don't count as changed, which is why the hidden opening amount
    // was cleared first. The branch does count.
    const isEdited = changedColumns(old, fields).some(column => column !== 'isDefault')
    refuseIf(isEdited && !user.may('account.change'), '无此操作权限')
    // Stopping, resuming and deleting share one right, apart from the one for editing.
    refuseIf((state.status !== old.status || state.isDel) && !user.may('account.void'), '无此操作权限')
    // The balance is queried only for a deletion. Any amount but zero prevents it, a negative one
    // too.
    refuseIf(
      state.isDel && db.value(sql`SELECT ${balance} FROM Account a WHERE accountId = ${accountId}`),
      '账户还有余额，不可删除，可以停用',
    )
    db.update('Account', { ...fields, ...state }, { accountId })
    settleDefault(call, 'Account', accountId)
  }),
}
