import { signedIn, type Actions } from '../action.ts'
import { pageOf, Where } from '../query.ts'

/** The documents that settle sales, and sales themselves. */
const receipt = 103
const saleReturn = 202
const sale = 201

export const writeOffs: Actions = {
  /**
   * What was written off by whom. A sale lists its receipts, or with `queryType` 1 its returns; a receipt or a return
   * lists the sales that it settled. Records with a void document count no more.
   */
  'CustomReceive/PageQuerForHx': signedIn(({ db, user, body }) => {
    const saleId = body.text('saleId')
    const [own, other] = saleId ? ['billDocId', 'payerDocId'] : ['payerDocId', 'billDocId']
    const type = !saleId ? sale : body.flag('queryType') ? saleReturn : receipt
    const named = (name: string, type: number) =>
      `iif(type = ${type}, docId, NULL) AS ${name}Id, iif(type = ${type}, code, NULL) AS ${name}Code`
    return pageOf(db, body, {
      select: `${named('receive', receipt)}, ${named('return', saleReturn)}, ${named('sale', sale)},
        amt / 1e4 AS hxAmt, hxDate`,
      from: `WriteOff JOIN Doc ON docId = ${other}`,
      where: new Where(`${own} = ?`, saleId || body.text('returnId') || body.text('receiveId')).and(
        'companyId = ? AND type = ? AND isWriteBack = 0',
        user.companyId,
        type,
      ),
      order: 'hxDate DESC, writeOffId DESC',
    })
  }),
}
