/*
 * Posts sample receipts, payments, income, expenses and transfers through act, which takes a path
 * and a body and hands back the answer. Accounts and open debts are read first, and their ids go
 * into what is saved, so customers and suppliers who are owed or owe something must exist
 * beforehand. The rows then pass through one shared save helper, which also voids those whose
 * remark marks them as a slip.
 */
import { now } from '../time.ts'
import { dayAgo } from './arrivals.ts'
import type { Act } from './act.ts'

interface Owing {
  customId: string
  supplierId: string
  totalAmt: number
}

/** What is written down twice or with a slip is made void. */
const wrong = '登记有误'

/** Who pays, or is paid, a part of what is owed: how long ago, how much of it, and what is let off. */
const settled: [daysAgo: number, share: number, discountAmt?: number, remark?: string][] = [
  [34, 1],
  [27, 0.5, 0, '先付一半'],
  [19, 1, 5, '抹零'],
  [12, 0.3],
  [6, 1],
  [2, 0.6, 2],
  [2, 0.5, 0, wrong],
]

/** Money beside the trade in goods. */
const flows: [daysAgo: number, financeType: 1 | 2, className: string, financeAmt: number, remark?: string][] =
  [
    [33, 2, '房租水电', 3200, '门店房租'],
    [30, 1, '废品出售', 86.5, '纸箱'],
    [24, 2, '快递运输', 148],
    [16, 2, '房租水电', 412.6, '电费'],
    [13, 1, '场地出租', 300, '门口摊位一周'],
    [9, 2, '快递运输', 95.5],
    [3, 2, '办公用品', 67.8, '打印纸、标签纸'],
    [3, 2, '办公用品', 67.8, wrong],
    [1, 1, '废品出售', 54],
    [1, 1, '废品出售', 540, wrong],
  ]

/** The last five weeks on the accounts: debts that are paid, daily income and expenses, takings brought to the bank. */
export function moneyChapter(act: Act): void {
  const list = <Row>(path: string, body = {}) => act<{ list: Row[] }>(path, body).list
  const day = (daysAgo: number) => now(dayAgo(daysAgo))
  // What Save answers is handed to WriteBack as the id, under a field name that differs by
  // controller, hence the ids parameter. Voiding has to come second, because the id is not known
  // before.
  const save = (name: string, ids: string, body: { remark?: string; [field: string]: unknown }) => {
    const saved = act(`${name}/Save`, body)
    if (body.remark === wrong) act(`${name}/WriteBack`, { [ids]: saved })
  }
  const accounts = list<{ accountId: string }>('Account/PageQuery').map(({ accountId }) => accountId)
  // With a single account both names mean the same one, and the transfers below would go from it
  // to itself.
  const [cash, bank] = [accounts[0], accounts.at(-1)]

  // Both lists are read once, before the loop, so the amounts are those owed before these
  // payments.
  const customs = list<Owing>('CustomReceivable/PageQuery', {
    queryReceiveableType: 1,
    sortOrder: 'totalAmt',
  })
  const suppliers = list<Owing>('SupplierHandle/PageQuery', { queryHandleType: 1, sortOrder: 'totalAmt' })
  settled.forEach(([daysAgo, share, discountAmt = 0, remark], turn) => {
    // The discount comes off first and the share applies to what is left: 100 owed, 2 let off and
    // a share of 0.6 give 98 * 0.6 = 58.8.
    const paid = ({ totalAmt }: Owing) => Math.round((totalAmt - discountAmt) * share * 100) / 100
    // Customers are taken at places 1, 3, 5 and so on to 13, suppliers at 0 to 6, so no listed row
    // is used twice. Past the end of a list this is undefined, and that side is skipped.
    const [custom, supplier] = [customs[turn * 2 + 1], suppliers[turn]]
    const common = { discountAmt, remark }
    if (custom)
      save('CustomReceive', 'receiveIds', {
        customId: custom.customId,
        accountId: turn % 2 ? bank : cash,
        receiveAmt: paid(custom),
        receiveDate: day(daysAgo),
        ...common,
      })
    // Suppliers are paid on turns 1, 3 and 5, and on turn 6 because of its remark.
    if (supplier && (turn % 2 || remark === wrong))
      save('SupplierPay', 'payIds', {
        supplierId: supplier.supplierId,
        accountId: bank,
        payAmt: paid(supplier),
        payDate: day(daysAgo),
        ...common,
      })
  })

  // Keyed by the name alone, so an income class and an expense class must not share one: the later
  // id would replace the earlier.
  const classes = new Map<string, string>()
  for (const financeType of [1, 2]) {
    const { classId: targetNodeClassId } = act<{ classId: string }>('FinanceClass/RootQuery', { financeType })
    // The Set keeps a class from being added again for each of its rows; 废品出售 stands in three.
    for (const className of new Set(flows.filter(flow => flow[1] === financeType).map(flow => flow[2])))
      act('FinanceClass/AddNode', { targetNodeClassId, className })
    // The flows need class ids, so the classes are read back once they have been added.
    for (const { classId, className } of act<{ classId: string; className: string }[]>(
      'FinanceClass/SubNodeQuery',
      { targetNodeClassId },
    ))
      classes.set(className, classId)
  }
  for (const [daysAgo, financeType, className, financeAmt, remark] of flows)
    save('FinanceFlow', 'financeIds', {
      financeType,
      financeClassId: classes.get(className),
      financeAmt,
      accountId: cash,
      financeDate: day(daysAgo),
      remark,
    })

  for (const [daysAgo, transAmt, feeAmt, remark] of [
    [28, 5000, 0],
    [14, 8000, 0],
    [14, 800, 0, wrong],
    [4, 6000, 2],
  ] as [number, number, number, string?][])
    save('AccountTrans', 'transIds', {
      sourceAccount: cash,
      destAccount: bank,
      transAmt,
      feeAmt,
      remark,
      transDate: day(daysAgo),
    })
}
