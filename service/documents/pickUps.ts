import type { Call } from '../action.ts'
import { scale, toCents } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { pieces } from '../ledger/pieces.ts'
import { pickedUpPieces } from '../ledger/promised.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'

/** What valid sales have taken out of stored value or a deposit `Doc`: money, or pieces. */
export const pickedUp = raw`(SELECT coalesce(sum(amount), 0) FROM PickUp JOIN Doc sale ON sale.docId = saleDocId
  WHERE storedDocId = Doc.docId AND sale.isWriteBack = 0)`

/** What is left of the money that was paid for it, and granted on top. */
const leftWorth = raw`max(0, iif(Doc.type = ${types.storedValue}, stored.amount, Doc.paidAmt + Doc.discountAmt) - (
  SELECT coalesce(sum(worth), 0) FROM PickUp JOIN Doc sale ON sale.docId = saleDocId
  WHERE storedDocId = Doc.docId AND sale.isWriteBack = 0))`

/** Sales whose goods a customer takes out of what he paid ahead (saleType 2) or left here (3). */
export const isPickUp = ({ subType }: Row) => subType === '2' || subType === '3'

/** A sale takes its goods out of what the customer has here, and never more than that. */
export function pickUp({ db }: Call, doc: Row): void {
  const { docId, partnerId, subType } = doc
  const takesMoney = subType === '2'
  for (const line of db.all(sql`SELECT * FROM DocLine WHERE docId = ${docId} ORDER BY lineId`)) {
    // Money is asked for what costs some; a gift costs none.
    if (takesMoney && !line.realAmt) continue
    // What he paid for by name, the oldest first and the unit that he bought before others.
    const paid = db.all(
      sql`SELECT docId AS storedDocId, line.*, ${pickedUpPieces('line')} AS fetched
        FROM Doc JOIN StoredValue USING (docId) JOIN DocLine line USING (docId)
        WHERE partnerId = ${partnerId} AND type = ${takesMoney ? types.storedValue : types.deposit}
          AND isWriteBack = 0 AND skuId = ${line.skuId}
        ORDER BY busiDate, Doc.rowid, unitId != ${line.unitId}, lineId`,
    )
    if (fetchGoods(db, doc, line, paid)) continue
    refuseIf(!takesMoney, `${line.productName}：寄存数量不足`)
    spendMoney(db, doc, line)
  }
  db.run(sql`UPDATE Doc SET goodsAmt = lineAmt + lineTaxAmt WHERE docId = ${docId}`)
}

/**
 * All goods of a line come out of those that were paid for by name, or none: then the answer is no. They are worth what
 * was paid for them, whatever they cost by now, and a box that holds another number is fetched by the piece.
 */
function fetchGoods(db: Database, { docId, subType }: Row, line: Row, paid: Row[]): boolean {
  let open = pieces(line.count, line.ratio)
  const taken = paid.map(goods => {
    const fetched = Math.min(leftOf(goods), open)
    open -= fetched
    return { goods, fetched }
  })
  if (open) return false
  let realAmt = 0
  for (const { goods, fetched } of taken.filter(({ fetched }) => fetched)) {
    const { storedDocId, lineId } = goods
    const worth = worthOf(db, goods, fetched)
    const amount = subType === '2' ? worth : unitsOf(db, goods, fetched)
    db.insert('PickUp', { saleDocId: docId, storedDocId, lineId, pieces: fetched, amount, worth })
    realAmt += worth
  }
  if (realAmt === line.realAmt) return true
  const taxAmt = line.realAmt && toCents((realAmt * line.taxAmt) / line.realAmt)
  const amt = realAmt - taxAmt
  const price = Math.round((amt * scale) / line.count)
  db.update('DocLine', { price, amt, taxAmt, realAmt }, { lineId: line.lineId })
  return true
}

/** The pieces of a line that were not fetched yet. */
const leftOf = ({ count, ratio, fetched }: Row): number => pieces(count, ratio) - fetched

/** Pieces in the unit that he left here, so that the last ones make up the whole: 7 sevenths of a box are one. */
function unitsOf(db: Database, goods: Row, fetched: number): number {
  const { lineId, ratio, count } = goods
  const before = db.value<number>(
    sql`SELECT coalesce(sum(amount), 0) FROM PickUp JOIN Doc ON docId = saleDocId
      WHERE lineId = ${lineId} AND isWriteBack = 0`,
  )
  const left = count - before
  return fetched === leftOf(goods) ? left : Math.min(Math.round((fetched * scale) / ratio), left)
}

/** What was paid for goods of a line: their part of what is left of the whole, so that the last ones leave no rest. */
function worthOf(db: Database, { storedDocId, lineId }: Row, fetched: number): number {
  const left = db.value(
    sql`SELECT ${leftWorth} FROM Doc JOIN StoredValue stored USING (docId) WHERE docId = ${storedDocId}`,
  )
  const lines = db.all(
    sql`SELECT lineId, price, count, ratio, ${pickedUpPieces('line')} AS fetched FROM DocLine line
      WHERE docId = ${storedDocId}`,
  )
  const isPriced = lines.some(({ price }) => price)
  const weigh = ({ price, ratio }: Row, some: number) => ((isPriced ? price : 1) * some) / ratio
  const all = lines.reduce((sum, line) => sum + weigh(line, leftOf(line)), 0)
  const own = weigh(
    lines.find(line => line.lineId === lineId)!,
    fetched,
  )
  return own === all ? left : toCents((left * own) / all)
}

/** Money of his that buys everything. */
function spendMoney(db: Database, { docId: saleDocId, partnerId }: Row, { realAmt }: Row): void {
  let open = realAmt
  const money = db.all(
    sql`SELECT docId AS storedDocId, ${leftWorth} AS left FROM Doc JOIN StoredValue stored USING (docId)
      WHERE partnerId = ${partnerId} AND type = ${types.storedValue} AND isWriteBack = 0
        AND NOT EXISTS (SELECT 1 FROM DocLine WHERE docId = Doc.docId)
      ORDER BY busiDate, Doc.rowid`,
  )
  for (const { storedDocId, left } of money) {
    const amount = Math.min(left, open)
    if (amount <= 0) continue
    db.insert('PickUp', { saleDocId, storedDocId, pieces: 0, amount, worth: amount })
    open -= amount
  }
  refuseIf(open > 0, '储值余额不足')
}
