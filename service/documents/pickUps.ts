import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'

/** What valid sales have taken out of stored value or a deposit `Doc`: money, or pieces. */
export const pickedUp = `(SELECT coalesce(sum(amount), 0) FROM PickUp JOIN Doc sale ON sale.docId = saleDocId
  WHERE storedDocId = Doc.docId AND sale.isWriteBack = 0)`

/** How many of the goods of its line. */
export const pickedUpCount = (line: string) =>
  `(SELECT coalesce(sum(PickUp.count), 0) FROM PickUp JOIN Doc sale ON sale.docId = saleDocId
    WHERE PickUp.lineId = ${line}.lineId AND sale.isWriteBack = 0)`

/** Sales whose goods a customer takes out of what he paid ahead (saleType 2) or left here (3). */
export const isPickUp = ({ subType }: Row) => subType === '2' || subType === '3'

/** Out of what a line can be taken, the oldest first. Money that is for some goods only goes before money that buys everything. */
const sources = `
  SELECT Doc.docId, stored.amount - ${pickedUp} AS rest, line.lineId, line.count - ${pickedUpCount('line')} AS left, line.ratio
  FROM Doc JOIN StoredValue stored USING (docId)
    LEFT JOIN DocLine line ON line.docId = Doc.docId AND skuId = ? AND unitId = ?
  WHERE partnerId = ? AND type = ? AND isWriteBack = 0
    AND (lineId IS NOT NULL OR NOT EXISTS (SELECT 1 FROM DocLine WHERE docId = Doc.docId))
  ORDER BY lineId IS NULL, busiDate, Doc.rowid`

/** A sale takes its goods out of what the customer has here, and never more than that. */
export function pickUp({ db }: Call, { docId: saleDocId, partnerId, subType }: Row): void {
  const takesMoney = subType === '2'
  const lines = db.all('SELECT * FROM DocLine WHERE docId = ? ORDER BY lineId', saleDocId)
  for (const { skuId, unitId, ratio, productName, count, realAmt } of lines) {
    const whole = takesMoney ? realAmt : count
    let open = whole
    for (const source of db.all(
      sources,
      skuId,
      unitId,
      partnerId,
      takesMoney ? types.storedValue : types.deposit,
    )) {
      const { docId: storedDocId, lineId } = source
      // A box may hold more by now than when it was paid for: one of these is then several of those.
      const [now, then] = lineId ? [ratio, source.ratio] : [1, 1]
      const left = Math.floor((source.left * then) / now)
      // Nobody takes half a piece: money for some goods pays a line whole, or not at all.
      const rest = !takesMoney ? left : !lineId || (left >= count && source.rest >= whole) ? source.rest : 0
      const amount = Math.min(rest, open)
      if (amount <= 0 || (takesMoney && lineId && open < whole)) continue
      const taken = Math.round(((takesMoney ? count : amount) * now) / then)
      db.insert('PickUp', {
        saleDocId,
        storedDocId,
        lineId,
        count: taken,
        amount: takesMoney ? amount : taken,
      })
      open -= amount
    }
    refuseIf(open > 0, takesMoney ? '储值余额不足' : `${productName}：寄存数量不足`)
  }
}
