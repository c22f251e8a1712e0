import { signedIn, type Action, type Actions, type Call } from '../action.ts'
import { pageOf, Where } from '../query.ts'
import { now } from '../time.ts'
import { openAmt } from './columns.ts'

/** The documents that settle each other, by the beginning of their fields: "receive" for `receiveId`. */
interface Side {
  bill: [name: string, type: number]
  money: [name: string, type: number]
  goodsBack: [name: string, type: number]
}

/**
 * What was written off by whom. A bill lists the money that settled it, or with `queryType` 1 its returns; money or a
 * return lists the bills that it settled. Records with a void document count no more.
 */
const settled = ({ bill, money, goodsBack }: Side): Action =>
  signedIn(({ db, user, body }) => {
    const idOf = ([name]: [string, number]) => body.text(`${name}Id`)
    const billId = idOf(bill)
    const [own, other] = billId ? ['billDocId', 'payerDocId'] : ['payerDocId', 'billDocId']
    const [, type] = !billId ? bill : body.flag('queryType') ? goodsBack : money
    const named = ([name, type]: [string, number]) =>
      `iif(type = ${type}, docId, NULL) AS ${name}Id, iif(type = ${type}, code, NULL) AS ${name}Code`
    return pageOf(db, body, {
      select: `${[money, goodsBack, bill].map(named).join(', ')}, amt / 1e4 AS hxAmt, hxDate`,
      from: `WriteOff JOIN Doc ON docId = ${other}`,
      where: new Where(`${own} = ?`, billId || idOf(goodsBack) || idOf(money)).and(
        'companyId = ? AND type = ? AND isWriteBack = 0',
        user.companyId,
        type,
      ),
      order: 'hxDate DESC, writeOffId DESC',
    })
  })

/** Whether the company settles single sales, instead of a customer's balance as a whole. */
export const writesOffSales = ({ db, user }: Call) =>
  db.one(
    `SELECT 1 FROM AppParam WHERE companyId = ? AND paramCode = 'setFinance' AND paramValue LIKE '1%'`,
    user.companyId,
  ) !== undefined

/**
 * What a customer is still owed for goods that he brought back pays for what he still owes, the oldest sales first.
 * Nobody has to match them by hand, and neither stays open for ever.
 */
export function settleReturns(call: Call): void {
  if (!writesOffSales(call)) return
  const { db, user, body } = call
  const open = (type: number, settles?: true) =>
    db.all<{ docId: string; open: number }>(
      `SELECT docId, ${openAmt({ settles })} AS open FROM Doc
       WHERE partnerId = ? AND type = ? AND companyId = ? AND isWriteBack = 0 AND open > 0 ORDER BY busiDate, docId`,
      body.text('customId'),
      type,
      user.companyId,
    )
  const returns = open(202, true)
  const sales = returns.length ? open(201) : []
  for (const back of returns)
    for (const sale of sales) {
      const amt = Math.min(back.open, sale.open)
      if (!amt) continue
      const record = { payerDocId: back.docId, billDocId: sale.docId, amt }
      db.insert('WriteOff', { ...record, busiUserId: user.userId, hxDate: now() })
      back.open -= amt
      sale.open -= amt
    }
}

export const writeOffs: Actions = {
  'CustomReceive/PageQuerForHx': settled({
    bill: ['sale', 201],
    money: ['receive', 103],
    goodsBack: ['return', 202],
  }),
  'SupplierPay/PageQuerForHx': settled({
    bill: ['buy', 301],
    money: ['pay', 104],
    goodsBack: ['return', 302],
  }),
}
