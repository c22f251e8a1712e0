/*
 * Lists, adds and changes the stores of the signed-in user's company. Both writing actions belong
 * to the main account and take their form fields from the same helper, which also refuses a number
 * that is taken. After the row is written, the default flag is settled across the whole company,
 * so that one store's change can move the flag on another.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { knownRecord, refuseTaken } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** What the store form writes; the number is unique in the company. */
function written(call: Call, branchId = '') {
  const { body } = call
  const fields = body.said(!branchId, {
    branchCode: () => body.required('branchCode', '请输入门店编号', 50),
    branchName: () => body.required('branchName', '请输入门店名称', 100),
    branchPhone: () => body.text('branchPhone'),
    branchManager: () => body.text('branchManager'),
    branchAddress: () => body.text('branchAddress'),
  })
  const { branchCode } = fields
  // An update may leave the number out, and then there is nothing to compare. The store's own id
  // goes along so that saving it under its present number is no clash.
  if (branchCode) refuseTaken(call, 'Branch', 'branchCode', branchCode, branchId, '编号已存在')
  return fields
}

/** There is always one default store: the one chosen last, and the head store where none is chosen. */
function settleDefault({ db, user }: Call, chosen: string | null) {
  // One statement sets the chosen store to 1 and all others of the company to 0. With null, a flag
  // that is still set somewhere is left alone, and only when none is left does the main store get
  // it.
  if (chosen)
    db.run(sql`UPDATE Branch SET isDefault = (branchId = ${chosen}) WHERE companyId = ${user.companyId}`)
  else if (!db.one(sql`SELECT 1 FROM Branch WHERE companyId = ${user.companyId} AND isDefault = 1`))
    db.run(sql`UPDATE Branch SET isDefault = 1 WHERE companyId = ${user.companyId} AND isMain = 1`)
}

export const branches: Actions = {
  'Branch/PageQuery': signedIn(({ db, body, user }) =>
    pageOf(db, body, {
      select: sql`branchId, branchCode, branchName, branchPhone, branchManager, branchAddress, isMain, isDefault,
        status, isDel`,
      from: sql`Branch`,
      where: new Where(sql`companyId = ${user.companyId}`)
        .and(sql`isDel = ${body.flag('isDel')}`)
        .andIf(sql`status = ${body.text('status')}`),
      order: sql`isMain DESC, branchCode, branchId`,
    }),
  ),

  /** With its second store a company works in several: from then on everything belongs to one of them. */
  'Branch/Save': writing.mainOnly(call => {
    const [branchId, { companyId }] = [randomUUID(), call.user]
    call.db.insert('Branch', { branchId, companyId, ...written(call) })
    // Comes after the insert, because the UPDATE can only flag a row that exists.
    if (call.body.flag('isDefault')) settleDefault(call, branchId)
    if (!call.user.isMultiStore) call.db.update('Company', { productType: 4 }, { companyId })
    return branchId
  }),

  /** The store's id travels as `belongBranchId`. */
  'Branch/Update': writing.mainOnly(call => {
    const { db, body } = call
    const old = knownRecord(call, 'Branch', body.text('belongBranchId'), '门店不存在')
    const { branchId } = old
    // A flag that was not sent keeps its stored value, so the checks below judge the state that
    // would result: sending only status 1 for the present default store is refused too.
    const { isDefault = old.isDefault, status = old.status } = {
      isDefault: body.flagIfSent('isDefault'),
      status: body.flagIfSent('status'),
    }
    refuseIf(status && old.isMain, '总店不可停用')
    refuseIf(status && isDefault, '默认门店不可停用')
    db.update('Branch', { ...written(call, branchId), isDefault, status }, { branchId })
    settleDefault(call, isDefault ? branchId : null)
  }),
}
