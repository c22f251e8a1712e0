/*
 * Builds two kinds of document from one factory, one worth money and one worth pieces, and sums up
 * what a customer still has of both. When a document is posted, its worth goes once into
 * StoredValue. What was picked up is worked out anew by each query, so the status, the void check
 * and the remainder all rest on that fixed worth and the current pick-ups. Worths are kept in
 * ten-thousandths and divided by 1e4 on their way out.
 */
import { concerned, writing, type Actions, type Call } from '../../action.ts'
import type { Row } from '../../database.ts'
import { priceFrom } from '../../goods/pieces.ts'
import { pickedUpCount } from '../../ledger/promised.ts'
import { customInReach } from '../../partners/custom.ts'
import { entriesOf, type Menu } from '../../people/menus.ts'
import { types } from '../../recordTypes.ts'
import { Refusal, refuseIf } from '../../refusal.ts'
import { raw, sql } from '../../sql.ts'
import { named, voidDocument } from '../change.ts'
import { documentDetail } from '../detail.ts'
import { customer, type DocumentKind } from '../kind.ts'
import { pickedUp } from '../pickUps.ts'
import { readable } from '../reach.ts'

/**
 * Reads from the row of the outer query, so it only works where Doc is in the FROM.
 */
const own = (column: string) => `(SELECT ${column} FROM StoredValue WHERE docId = Doc.docId)`
/** 0 nothing was picked up, 1 a part, 2 all. */
const state = raw`CASE ${pickedUp} WHEN 0 THEN 0 WHEN ${own('amount')} THEN 2 ELSE 1 END`
const lines = 'sysCustomCzDetailExtendList'

/** What a new one is worth: the money told, or else paid and granted; the pieces that were left here. */
function keepWorth({ db, body }: Call, { docId, type, paidAmt, discountAmt }: Row): void {
  // Only a missing amount falls back to the sum: 100 paid and 20 granted are kept as 1,200,000.
  // Pieces are added up from DocLine, so the lines must be written before this runs.
  const amount =
    type === types.storedValue
      ? (body.money('amount') ?? paidAmt + discountAmt)
      : db.value<number>(sql`SELECT sum(count) FROM DocLine WHERE docId = ${docId}`)
  // A line may be saved with a count of 0, so a deposit of nothing is stopped only here.
  if (amount <= 0)
    throw new Refusal(type === types.storedValue ? '请填写储值金额' : '请填写寄存数量', '', 'amount')
  const [projectName, discountType] = [body.text('projectName', 50), body.whole('discountType')]
  db.insert('StoredValue', { docId, amount, projectName, discountType })
}

/** With what was picked up of it, by which sales. */
function detailOf(call: Call, kind: DocumentKind): Row {
  const { db } = call
  const doc = documentDetail(call, kind)
  // These rows are joined to the lines of the detail by position, not by id, so both must come in
  // the order of lineId.
  const counts = db.all(
    sql`SELECT ${pickedUpCount('line')} / 1e4 AS useCount FROM DocLine line WHERE docId = ${doc.czId}
      ORDER BY lineId`,
  )
  // A sale that took from several lines shows once, with its sum.
  const sales = db.all(
    sql`SELECT docId AS saleId, code AS saleCode, busiDate AS saleDate, sum(amount) / 1e4 AS czAmount
      FROM PickUp JOIN Doc ON docId = saleDocId WHERE storedDocId = ${doc.czId} AND isWriteBack = 0
      GROUP BY docId ORDER BY busiDate DESC, docId`,
  )
  const goods = doc[lines].map((line: Row, i: number) => ({ ...line, ...counts[i] }))
  return { ...doc, [lines]: goods.length ? goods : null, sysSaleExtendList: sales.length ? sales : null }
}

function kept(type: number, right: Menu): DocumentKind {
  const kind: DocumentKind = {
    type,
    name: 'CustomCz',
    id: 'czId',
    code: 'czCode',
    date: 'busiDate',
    right,
    partner: customer,
    warehouses: [],
    amounts: { paidAmt: 'receive', discountAmt: 'discount' },
    lines: {
      list: lines,
      count: 'limitCount',
      isOptional: type === types.storedValue,
      // The line kind names no price field, so the common code writes price and amount as 0; this
      // puts the price back, while the amount stays 0.
      keeps: sent => ({ price: priceFrom(sent, 'price', '单价') }),
    },
    // What was granted brings in no money: with 100 paid and 20 granted, 120 can be spent but 100
    // is earned.
    earns: doc => doc.paidAmt,
    posted: keepWorth,
    columns: `(SELECT branchName FROM Branch WHERE branchId = Doc.branchId) AS branchName,
      ${own('projectName')} AS projectName, ${own('discountType')} AS discountType,
      ${own('amount')} / 1e4 AS amount, ${pickedUp} / 1e4 AS useAmount, ${state} AS czStatus`,
    // 3 is no state of its own but asks for whatever is not fully picked up, states 0 and 1
    // together.
    asks(where, body) {
      if (body.text('czStatus') === '3') where.and(sql`${state} < 2`)
      else where.andIf(sql`${state} = ${body.number('czStatus')}`)
    },
    actions: {
      'CustomCz/Detail': readable(right, call => detailOf(call, kind)),
      'CustomCz/WriteBack': writing.allowed(`${right}.void`, call => {
        // Must be read before the document is made void: any pick-up but 0 refuses it.
        const used = call.db.value(sql`SELECT ${pickedUp} FROM Doc WHERE docId = ${named(call, kind).docId}`)
        refuseIf(used, '已有提货，不可作废，请先作废提货的销售单')
        voidDocument(call, kind)
      }),
    },
  }
  return kind
}

/** Money that a customer paid ahead, and buys with later: any goods, or only those of its lines. */
export const storedValue = kept(types.storedValue, 'storedValue')
/** Goods that are paid for and that the customer fetches later. */
export const deposit = kept(types.deposit, 'deposit')

export const remainders: Actions = {
  /** What a customer has here in all: money (czType 1) and pieces (2). */
  'CustomCz/RemainAmt': concerned(['receivable', ...entriesOf('营销')], call => {
    const customId = customInReach(call)
    // czType comes from the place in this array, so the order of the two kinds matters. Without
    // documents the sum is 0, not null.
    return [storedValue, deposit].map(({ type }, i) => ({
      czType: i + 1,
      useAmount: call.db.value(
        sql`SELECT coalesce(sum(amount - ${pickedUp}), 0) / 1e4 FROM Doc JOIN StoredValue USING (docId)
          WHERE partnerId = ${customId} AND type = ${type} AND isWriteBack = 0`,
      ),
    }))
  }),
}
