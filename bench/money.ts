/*
 * Gives the lists about money, with the queries they are compared with, in the same form as the
 * lists of goods. The ids of the customer and the account are looked up when moneyLists is called,
 * so the ledgers must be filled before that.
 */
import type { Database } from '../service/database.ts'
import type { goodsLists } from './goods.ts'
import { raw, sql } from '../service/sql.ts'

/**
 * Ends with the join, so that the conditions can follow.
 */
const owed =
  'SELECT customId, customName, sum(arrearsAmt - paidAmt - discountAmt) AS owed FROM Custom JOIN PartnerMove ON partnerId = customId'
/**
 * HAVING drops customers who are even or in credit: 500 of arrears with 300 paid is listed as 200,
 * and 500 with 500 paid is not.
 */
const debts = `${owed} WHERE Custom.companyId = ?1 AND isWriteBack = 0 GROUP BY customId HAVING owed > 0`

/** Who owes what, and how the balances of the busiest customer and account came about. */
export function moneyLists(db: Database): typeof goodsLists {
  const busiest = (column: string, ledger: string) =>
    db.value<string>(
      sql`SELECT ${raw(column)} FROM ${raw(ledger)} GROUP BY ${raw(column)} ORDER BY count(*) DESC LIMIT 1`,
    )
  // The page and its count share the entries. Doc is joined from the left, so movements without a
  // document stay in both.
  const flow = (ledger: string, column: string, id: string) => {
    const entries = `FROM ${ledger} m LEFT JOIN Doc USING (docId) WHERE m.companyId = ?1 AND m.${column} = '${id}'`
    return [`SELECT * ${entries} ORDER BY m.busiDate DESC LIMIT 15`, `SELECT count(*) ${entries}`]
  }
  const [customId, accountId] = [busiest('partnerId', 'PartnerMove'), busiest('accountId', 'MoneyMove')]
  return [
    [
      '应收欠款',
      'CustomReceivable/PageQuery',
      { queryReceiveableType: 1, status: 0, sortOrder: 'totalAmt', sortType: 'desc' },
      [`${debts} ORDER BY owed DESC LIMIT 15`, `SELECT count(*) FROM (${debts})`],
    ],
    [
      '应收合计',
      'CustomReceivable/TotalSum',
      { queryReceiveableType: 1, status: 0 },
      [`SELECT sum(owed) FROM (${debts})`],
    ],
    [
      '一个客户的欠款流水',
      'CustomReceivable/Flow',
      { correspondingUnitId: customId },
      flow('PartnerMove', 'partnerId', customId),
    ],
    ['一个账户的资金流水', 'CapitalFlow/PageQuery', { accountId }, flow('MoneyMove', 'accountId', accountId)],
  ]
}
