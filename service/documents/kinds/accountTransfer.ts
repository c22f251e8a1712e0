import { ownRecord } from '../../masterRecords.ts'
import { types } from '../../recordTypes.ts'
import { refuseIf } from '../../refusal.ts'
import { isOfOtherStore } from '../../scope.ts'
import { sql } from '../../sql.ts'
import type { DocumentKind } from '../kind.ts'

const arrival = `FROM MoneyMove JOIN Account USING (accountId) WHERE docId = Doc.docId AND type = ${types.moneyIn}`

/**
 * Money goes from one account to another, of any store, but nobody takes it from another store than his own. The transfer
 * belongs to the store that pays it, with the fee.
 */
export const accountTransfer: DocumentKind = {
  type: types.accountTransfer,
  name: 'AccountTrans',
  id: 'transId',
  code: 'transCode',
  date: 'transDate',
  right: 'account',
  warehouses: [],
  crossesStores: true,
  amounts: { paidAmt: 'transAmt', otherFee: 'feeAmt' },
  keeps(call) {
    const { body } = call
    const source = ownRecord(call, 'Account', body.text('sourceAccount'), '请选择转出账户')
    refuseIf(isOfOtherStore(call.user, source), '请选择本门店的转出账户')
    const { accountId, branchId } = source
    refuseIf(accountId === body.text('destAccount'), '转出与转入的账户，不可为同一账户')
    return { accountId, branchId }
  },
  /** Both sides are written even for nothing: where the money went is read from them. */
  posted(call, { docId, companyId, busiDate, accountId, paidAmt, otherFee }) {
    const entry = { docId, companyId, busiDate }
    const target = ownRecord(call, 'Account', call.body.text('destAccount'), '请选择转入账户').accountId
    call.db.insert('MoneyMove', {
      ...entry,
      type: types.moneyOut,
      accountId: accountId!,
      amt: -paidAmt - otherFee,
    })
    call.db.insert('MoneyMove', { ...entry, type: types.moneyIn, accountId: target, amt: paidAmt })
  },
  columns: `Doc.accountId AS sourceAccount, (SELECT accountName FROM Account WHERE accountId = Doc.accountId) AS sourceAccountName,
    (SELECT accountId ${arrival}) AS destAccount, (SELECT accountName ${arrival}) AS destAccountName,
    Doc.createTime, (SELECT branchName FROM Branch WHERE branchId = Doc.branchId) AS branchName, (SELECT userName FROM User WHERE userId = Doc.createUserId) AS createUserName`,
  asks: (where, body) =>
    where
      .andIf(sql`Doc.accountId = ${body.text('sourceAccount')}`)
      .search(body.text('transCode'), 'Doc.code'),
}
