import { allowed, type Actions } from '../action.ts'
import { types } from '../recordTypes.ts'
import { storeDocuments, visibleDocuments } from '../scope.ts'
import { sql } from '../sql.ts'
import { documentsBehind } from './documentsBehind.ts'
import { counted, sums, type Subject } from './figures.ts'
import { cost, salesOf } from './saleReport.ts'

type Item = [financeType: 1 | 2, financeName: string, types: number[], amt: string]

const {
  sale,
  exchange,
  purchase,
  purchaseReturn,
  payment,
  income,
  saleReturn,
  receipt,
  storedValue,
  deposit,
  accountTransfer,
  transfer,
  expense,
} = types

/**
 * What the business earned, and what it cost: `financeType` 1 and 2. Together they are what money, debts and goods came
 * to more, but for taxes, which are only passed on, and for what the stock gained or lost without being bought or sold.
 */
const itemsOf = ({ ofDocuments: sold }: Subject): Item[] => [
  [1, '销售毛利', [sale, exchange], `${sold.saleAmt} - ${sold.costAmt}`],
  [1, '销售其他费用', [sale, exchange], sold.saleOtherAmt!],
  [1, '进货优惠', [purchase], 'discountAmt'],
  [1, '进货退货差额', [purchaseReturn], `lineAmt + otherFee - ${cost('outCostAmt', 'count < 0')}`],
  [1, '付款优惠', [payment], 'discountAmt'],
  [1, '日常收入', [income], 'paidAmt'],
  [2, '退货额', [saleReturn, exchange], `${sold.returnAmt} - ${sold.returnCostAmt}`],
  [2, '退货其他费用', [saleReturn], 'otherFee'],
  [2, '整单优惠', [sale], 'discountAmt'],
  [2, '进货其他费用', [purchase], 'otherFee'],
  [2, '收款优惠', [receipt], 'discountAmt'],
  // What customers get on top when they pay ahead; their goods are sold when they fetch them.
  [2, '预存优惠', [storedValue, deposit], 'discountAmt'],
  [2, '转账手续费', [accountTransfer], 'otherFee'],
  [2, '调拨费用', [transfer], 'otherFee'],
  [2, '日常支出', [expense], 'paidAmt'],
]

/** Each item under its name. */
const profitOf = (items: Item[]): Subject => ({
  types: [...new Set(items.flatMap(([, , types]) => types))],
  ofDocuments: Object.fromEntries(
    items.map(([, name, types, amt]) => [name, `iif(type IN (${types}), ${amt}, 0)`]),
  ),
})

/** Everyone who may see it sees the profit of his whole store. */
export const profitReport: Actions = {
  /** What was neither earned nor spent is left out. */
  'ReportForProfit/List': allowed('profitReport.see', call => {
    const items = itemsOf(salesOf(call))
    const profit = profitOf(items)
    const documents = counted(call, profit, storeDocuments(call.user))
    const amounts = call.db.one(sql`SELECT ${sums(profit.ofDocuments)} FROM Doc WHERE ${documents}`)!
    return items
      .map(([financeType, financeName]) => ({
        financeType,
        financeName,
        financeAmt: amounts[financeName] as number,
      }))
      .filter(({ financeAmt }) => financeAmt)
  }),

  /** Daily income (1) or expenses (2) by their classes. */
  'ReportForProfit/IncomeAndOutcome': allowed('profitReport.see', call => {
    const type = call.body.text('financeType') === '2' ? expense : income
    const documents = counted(call, { types: [type], ofDocuments: {} }, storeDocuments(call.user))
    return call.db.all(
      sql`SELECT coalesce(className, '未分类') AS className, sum(paidAmt) / 1e4 AS financeAmt
        FROM Doc LEFT JOIN ClassNode ON classId = subType WHERE ${documents} GROUP BY classId ORDER BY 2 DESC, 1`,
    )
  }),

  /** Bill by bill the profit tells what goods cost; and each may be opened. */
  ...documentsBehind('ReportForProfit', ['profitReport.see'], call => profitOf(itemsOf(salesOf(call))), {
    documents: visibleDocuments,
    isHidden: ({ user }) => !user.seesCost,
  }),
}
