import { types } from '../recordTypes.ts'
import { raw } from '../sql.ts'

const { sale, saleReturn, exchange, receipt, purchase, purchaseReturn, payment } = types

/** What is settled with customers and with suppliers: bills, by goods that came back and by money on its own. */
export const settled = {
  Custom: { bills: [exchange, sale], goodsBack: saleReturn, money: receipt },
  Supplier: { bills: [purchase], goodsBack: purchaseReturn, money: payment },
}

const sides = Object.values(settled)
const isOf = (types: number[]) => `Doc.type IN (${types})`
const isBack = isOf(sides.map(({ goodsBack }) => goodsBack))

/**
 * What a document left its partner owing when it was written; below 0, what it left him in credit. So it is a bill or pays
 * for others, whatever its kind: an exchange may be either, and so may goods for which more was refunded than was due. We
 * owe suppliers, and stand in credit with them.
 */
export const owedAmt = `CASE WHEN Doc.isWriteBack OR Doc.isDraft THEN 0
  WHEN ${isOf(sides.flatMap(({ bills }) => bills))} THEN Doc.dueAmt - Doc.paidAmt
  WHEN ${isBack} THEN Doc.paidAmt - Doc.dueAmt
  WHEN ${isOf(sides.map(({ money }) => money))} THEN -Doc.paidAmt - Doc.discountAmt ELSE 0 END`

/** The documents on the other side count as long as they are valid. */
const writtenOff = (own: string, other: string) =>
  `coalesce((SELECT sum(amt) FROM WriteOff JOIN Doc other ON other.docId = ${other}
    WHERE ${own} = Doc.docId AND other.isWriteBack = 0), 0)`
const asBill = writtenOff('billDocId', 'payerDocId')
const asPayer = writtenOff('payerDocId', 'billDocId')

/** What of that was settled since. */
export const settledAmt = `CASE sign(${owedAmt}) WHEN 1 THEN ${asBill} WHEN -1 THEN ${asPayer} ELSE 0 END`

/** What is left of it: above 0 he still owes it, below 0 it can pay for other bills. */
export const leftAmt = raw`CASE sign(${owedAmt}) WHEN 1 THEN max(${owedAmt} - ${asBill}, 0)
  WHEN -1 THEN min(${owedAmt} + ${asPayer}, 0) ELSE 0 END`

/** What he still has to pay of it. */
export const unpaidAmt = raw`max(${leftAmt}, 0)`

/** Goods came back for more than was given out, so that money is due to him. */
export const isRefund = raw`(${isBack} OR Doc.type = ${exchange} AND Doc.dueAmt < 0)`

/**
 * What is open of a document, as its list, its page and all sums tell it: of a bill what is still to be paid, of a refund
 * what he still gets (below 0, what he got too much and owes), of money what has settled no bill yet.
 */
export const openAmt = raw`iif(${isOf(sides.flatMap(({ bills }) => bills))}
  AND NOT ${isRefund}, ${unpaidAmt}, -${leftAmt})`
