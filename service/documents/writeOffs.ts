import { signedIn, type Action, type Actions } from '../action.ts'
import { pageOf, Where } from '../query.ts'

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
