import { signedIn, writing, type Action, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import type { User } from '../people/session.ts'
import { pageOf, Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { orRefuse, Refusal, refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'
import { leftAmt, openAmt } from './open.ts'
import { documentInReach, documentToChange } from './reach.ts'

const { sale, saleReturn, exchange, receipt, purchase, purchaseReturn, payment } = types

/** Documents that settle others or are settled, by the beginning of their fields: "receive" for `receiveId`. */
type Named = [name: string, type: number]

/**
 * What was written off with the document that the body names, whether it was paid or has paid for others: money, or with
 * `queryType` 1 goods and bills; money lists these alone. Records with a void document count no more. On a bill the
 * amounts tell what it came to, for who may see that.
 */
const writtenOffWith = (seesBills: (user: User) => boolean, money: Named, ...others: Named[]): Action =>
  signedIn(call => {
    const { db, user, body } = call
    const all = [...others, money]
    const idOf = ([name]: Named) => body.text(`${name}Id`)
    const asked = all.find(idOf)
    const id = asked ? idOf(asked) : ''
    if (asked) documentInReach(call, asked[1], id)
    const listed = asked === money || body.flag('queryType') ? others : [money]
    const named = ([name, type]: Named) =>
      `iif(type = ${type}, docId, NULL) AS ${name}Id, iif(type = ${type}, code, NULL) AS ${name}Code`
    const amt = asked === money || seesBills(user) ? 'amt / 1e4' : 'NULL'
    return pageOf(db, body, {
      select: sql`${raw(all.map(named))}, ${raw(amt)} AS hxAmt, hxDate`,
      from: sql`WriteOff JOIN Doc ON docId = iif(payerDocId = ${id}, billDocId, payerDocId)`,
      where: new Where(sql`payerDocId = ${id} OR billDocId = ${id}`).and(
        sql`payerDocId != billDocId AND companyId = ${user.companyId}
          AND type IN (${raw(listed.map(([, type]) => type))}) AND isWriteBack = 0`,
      ),
      order: sql`hxDate DESC, writeOffId DESC`,
    })
  })

/**
 * The bills that a receipt is written off against, as the user chose them. What is open is read here and now: two phones
 * may have chosen the same one.
 */
export function writeOffChosen(call: Call, { docId, partnerId, busiUserId }: Row): void {
  const { db, body, user } = call
  let rest = db.value<number>(sql`SELECT ${openAmt} FROM Doc WHERE docId = ${docId}`)
  for (const chosen of body.rows('hxRecordList')) {
    const amt = chosen.money('hxAmount') ?? 0
    refuseIf(amt < 0, '核销金额不能为负数')
    if (!amt) continue
    const bill = orRefuse(
      db.one(
        sql`SELECT docId, code, isStocked, ${leftAmt} AS open FROM Doc
          WHERE docId = ${chosen.text('saleId')} AND companyId = ${user.companyId} AND partnerId = ${partnerId}
            AND isWriteBack = 0 AND isDraft = 0`,
      ),
      '核销的单据不存在或已作废',
    )
    refuseIf(!bill.isStocked, '待出库单据不可核销')
    if (amt > bill.open) throw new Refusal(`${bill.code}：本次核销金额不能大于本单可核金额！`)
    refuseIf(amt > rest, '合计核销金额不能大于收款合计金额！')
    rest -= amt
    db.insert('WriteOff', { payerDocId: docId, billDocId: bill.docId, amt, busiUserId, hxDate: now() })
  }
}

export const writeOffs: Actions = {
  /**
   * What is left of a saved receipt settles further bills. Its sender may still read more than that: his first try got no
   * answer, or a colleague was quicker.
   */
  'CustomReceive/AppendHxRecord': writing.allowed('receipt.add', call => {
    const saved = documentToChange(call, receipt, call.body.text('receiveId'))
    refuseIf(saved.isWriteBack, '作废单据不可核销！')
    const known = call.body.amount('openAmt')
    const open = call.db.value(sql`SELECT ${openAmt} FROM Doc WHERE docId = ${saved.docId}`)
    refuseIf(known !== null && known !== open, '此单已有新的核销，请核对后再核销')
    writeOffChosen(call, { ...saved, busiUserId: call.user.userId })
  }),

  'CustomReceive/PageQuerForHx': writtenOffWith(
    () => true,
    ['receive', receipt],
    ['return', saleReturn],
    ['excha', exchange],
    ['sale', sale],
  ),
  'SupplierPay/PageQuerForHx': writtenOffWith(
    user => user.seesBuyPrices,
    ['pay', payment],
    ['return', purchaseReturn],
    ['buy', purchase],
  ),
}
