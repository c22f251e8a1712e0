import { signedIn, writing, type Action, type Actions, type Call } from '../action.ts'
import type { Database, Row } from '../database.ts'
import { balance, customKind, supplierKind } from '../partners/partner.ts'
import { pageOf, Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { found, Refusal, refuseIf } from '../refusal.ts'
import { now } from '../time.ts'
import { openAmt, type Settling } from './columns.ts'
import { documentInReach, documentToChange } from './reach.ts'

const { sale, saleReturn, exchange, receipt, purchase, purchaseReturn, payment } = types

/** The documents that settle each other, by the beginning of their fields: "receive" for `receiveId`. */
interface Side {
  bill: [name: string, type: number]
  money: [name: string, type: number]
  /** Goods that came back, or were changed for others. */
  goodsBack: [name: string, type: number][]
}

/**
 * What was written off by whom. A bill lists the money that settled it, or with `queryType` 1 goods and other bills that
 * did; money and goods list the bills that they settled. Records with a void document count no more.
 */
const settled = ({ bill, money, goodsBack }: Side): Action =>
  signedIn(call => {
    const { db, user, body } = call
    const idOf = ([name]: [string, number]) => body.text(`${name}Id`)
    const billId = idOf(bill)
    const [own, other] = billId ? ['billDocId', 'payerDocId'] : ['payerDocId', 'billDocId']
    const asked = [bill, ...goodsBack, money].find(idOf)
    if (asked) documentInReach(call, asked[1], idOf(asked))
    const listed = !billId ? [bill] : body.flag('queryType') ? [...goodsBack, bill] : [money]
    const named = ([name, type]: [string, number]) =>
      `iif(type = ${type}, docId, NULL) AS ${name}Id, iif(type = ${type}, code, NULL) AS ${name}Code`
    return pageOf(db, body, {
      select: `${[money, ...goodsBack, bill].map(named).join(', ')}, amt / 1e4 AS hxAmt, hxDate`,
      from: `WriteOff JOIN Doc ON docId = ${other}`,
      where: new Where(`${own} = ? AND payerDocId != billDocId`, asked ? idOf(asked) : '').and(
        `companyId = ? AND type IN (${listed.map(([, type]) => type)}) AND isWriteBack = 0`,
        user.companyId,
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
 * The sales that a receipt is written off against, as the user chose them. What is open is read here and now: two phones
 * may have chosen the same sale.
 */
export function writeOffChosen(call: Call, { docId, partnerId, busiUserId }: Row): void {
  const { db, body, user } = call
  for (const chosen of body.rows('hxRecordList')) {
    const amt = chosen.money('hxAmount') ?? 0
    refuseIf(amt < 0, '核销金额不能为负数')
    if (!amt) continue
    const bill = found(
      db.one(
        `SELECT docId, code, isStocked, ${openAmt({})} AS open FROM Doc
         WHERE docId = ? AND companyId = ? AND type = ${sale} AND partnerId = ? AND isWriteBack = 0 AND isDraft = 0`,
        chosen.text('saleId'),
        user.companyId,
        partnerId,
      ),
      '核销的销售单不存在或已作废',
    )
    refuseIf(!bill.isStocked, '待出库单据不可核销')
    if (amt > bill.open) throw new Refusal(`${bill.code}：本次核销金额不能大于本单可核金额！`)
    const rest = db.value<number>(`SELECT ${openAmt({ settles: 'money' })} FROM Doc WHERE docId = ?`, docId)
    refuseIf(amt > rest, '合计核销金额不能大于收款合计金额！')
    db.insert('WriteOff', { payerDocId: docId, billDocId: bill.docId, amt, busiUserId, hxDate: now() })
  }
}

/** What is settled with a partner, and by what: goods that came back, bills that were paid too much, money on its own. */
const sides = {
  Custom: {
    kind: customKind,
    bill: sale,
    goodsBack: saleReturn,
    credits: [exchange, sale],
    money: receipt,
  },
  Supplier: {
    kind: supplierKind,
    bill: purchase,
    goodsBack: purchaseReturn,
    credits: [purchase],
    money: payment,
  },
}

/** A document that settles others with what is open of it; money from before the first bill has none. */
interface Payer {
  docId?: string
  busiUserId?: string
  type?: number
  open: number
}

/** What was paid ahead before the first bill, beyond the first debts, and has settled none yet. */
function paidAhead(db: Database, table: keyof typeof sides, partnerId: string): Payer[] {
  const { kind, bill } = sides[table]
  const id = `${kind.stem}Id`
  const ahead = db.value<number>(`SELECT prepaidAmt - initAmt FROM ${table} WHERE ${id} = ?`, partnerId)
  if (ahead <= 0) return []
  const used = db.value<number>(
    `SELECT coalesce(sum(amt), 0) FROM Doc JOIN WriteOff ON billDocId = docId AND payerDocId = docId
     WHERE partnerId = ? AND type = ${bill} AND isWriteBack = 0`,
    partnerId,
  )
  return ahead > used ? [{ open: ahead - used }] : []
}

/**
 * What came back settles the partner's oldest open bills first, whichever of them came earlier. So does what was paid
 * beyond another bill or stands in credit from an exchange, and all money where nobody writes off by hand, which is never
 * done with suppliers. But debts from before the first bill are older still: money settles bills only as far as they leave
 * more open than is owed. What was paid ahead before the first bill is in no document: a bill that it covers settles itself.
 */
export function settleOldest(call: Call, table: keyof typeof sides, partnerId: string): void {
  const { db } = call
  const { kind, bill: billType, goodsBack, credits, money } = sides[table]
  const open = (type: number, settles?: Settling['settles']) => {
    const isOpen = settles === 'money' ? '' : `AND dueAmt ${settles === 'credit' ? '<' : '>'} paidAmt`
    return db.all<Required<Payer>>(
      `SELECT docId, busiUserId, type, open FROM (
         SELECT docId, busiUserId, type, busiDate, ${openAmt({ settles })} AS open FROM Doc
         WHERE partnerId = ? AND type = ${type} AND isWriteBack = 0 AND isDraft = 0 ${isOpen})
       WHERE open > 0 ORDER BY busiDate, docId`,
      partnerId,
    )
  }
  // The walk-in customer is many people: what one of them paid too much is not for the others.
  const isOne = !db.value('SELECT isDefault FROM Custom WHERE customId = ?', partnerId)
  const isByHand = table === 'Custom' && writesOffSales(call)
  const payers: Payer[] = [
    ...open(goodsBack, true),
    ...(isOne ? paidAhead(db, table, partnerId) : []),
    ...(isOne ? credits.flatMap(type => open(type, 'credit')) : []),
    ...(isByHand ? [] : open(money, 'money')),
  ]
  const bills = payers.length ? open(billType) : []
  if (!bills.length) return
  const owed = db.value<number>(`SELECT ${balance(kind)} FROM ${table} p WHERE ${kind.stem}Id = ?`, partnerId)
  let paid = bills.reduce((sum, bill) => sum + bill.open, 0) - Math.max(owed, 0)
  for (const payer of payers)
    while (payer.open && bills.length && (payer.type === goodsBack || paid > 0)) {
      const bill = bills[0]!
      const amt = Math.min(payer.open, bill.open, payer.type === goodsBack ? Infinity : paid)
      const { docId: payerDocId = bill.docId, busiUserId = bill.busiUserId } = payer
      db.insert('WriteOff', { payerDocId, billDocId: bill.docId, amt, busiUserId, hxDate: now() })
      payer.open -= amt
      bill.open -= amt
      paid -= amt
      if (!bill.open) bills.shift()
    }
}

/** After his first debts or advances were corrected, they settle his bills anew. */
export function settleOpening(call: Call, table: keyof typeof sides, partnerId: string): void {
  if (!call.body.has('initAmt') && !call.body.has('prepaidAmt')) return
  call.db.run(
    `DELETE FROM WriteOff WHERE payerDocId = billDocId AND billDocId IN (
       SELECT docId FROM Doc WHERE partnerId = ? AND type = ${sides[table].bill})`,
    partnerId,
  )
  settleOldest(call, table, partnerId)
}

/** Once nobody writes off by hand any more, what customers have paid meanwhile settles their oldest open sales. */
export function settleReceived(call: Call): void {
  if (writesOffSales(call)) return
  const payers = call.db.all<{ partnerId: string }>(
    `SELECT DISTINCT partnerId FROM Doc WHERE companyId = ? AND type = ${sides.Custom.money} AND isWriteBack = 0`,
    call.user.companyId,
  )
  for (const { partnerId } of payers) settleOldest(call, 'Custom', partnerId)
}

export const writeOffs: Actions = {
  /** What is left of a saved receipt settles further sales. */
  'CustomReceive/AppendHxRecord': writing.allowed('receipt.add', call => {
    const saved = documentToChange(call, receipt, call.body.text('receiveId'))
    refuseIf(saved.isWriteBack, '作废单据不可核销！')
    writeOffChosen(call, { ...saved, busiUserId: call.user.userId })
  }),

  'CustomReceive/PageQuerForHx': settled({
    bill: ['sale', sale],
    money: ['receive', receipt],
    goodsBack: [
      ['return', saleReturn],
      ['excha', exchange],
    ],
  }),
  'SupplierPay/PageQuerForHx': settled({
    bill: ['buy', purchase],
    money: ['pay', payment],
    goodsBack: [['return', purchaseReturn]],
  }),
}
