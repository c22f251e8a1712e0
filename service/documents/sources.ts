import type { Call } from '../action.ts'
import type { Body } from '../body.ts'
import type { Row } from '../database.ts'
import { found, refuseIf } from '../refusal.ts'
import type { DocumentKind } from './kind.ts'
import type { Line } from './lines.ts'

/** How much of a pre-order's line `line` valid bills have turned so far. */
export const turnedCount = `(SELECT coalesce(sum(turned.count), 0) FROM DocLine turned JOIN Doc bill USING (docId)
  WHERE turned.sourceLineId = line.lineId AND bill.isWriteBack = 0)`

/** How much of pre-order `Doc`'s deposit valid bills have used up. */
export const usedDeposit = `(SELECT coalesce(sum(bill.depositAmt), 0) FROM Doc bill
  WHERE bill.sourceId = Doc.docId AND bill.isWriteBack = 0)`

/** The line of the pre-order that a line is turned from. */
export const sourceLineOf = ({ preOrder }: DocumentKind, sent: Body): number | null =>
  (preOrder && sent.whole('offerDetailId')) || null

/** The pre-order that a bill is turned from, with what is left of its deposit; null for all others. */
export function sourceOf({ db, user, body }: Call, { preOrder }: DocumentKind): Row | null {
  const offerId = preOrder ? body.text('offerId') : ''
  if (!offerId) return null
  return found(
    db.one(
      `SELECT *, depositAmt - ${usedDeposit} AS leftDeposit FROM Doc WHERE docId = ? AND companyId = ? AND type = ?`,
      offerId,
      user.companyId,
      preOrder!,
    ),
    '预订单不存在',
  )
}

/** Nobody turns what was not approved, more than was ordered, or a deposit that is used up: also from two phones at once. */
export function refuseTooMuch(
  { db }: Call,
  kind: DocumentKind,
  source: Row | null,
  doc: Row,
  lines: Line[],
): void {
  const { depositAmt } = doc
  refuseIf(kind.preOrder && !source && depositAmt, '没有预订单，不可使用定金')
  if (!source) return
  refuseIf(source.isWriteBack, '预订单已作废')
  refuseIf(source.auditStatus !== 1, '预订单未审核')
  refuseIf(source.partnerId !== doc.partnerId, '往来单位与预订单不一致')
  refuseIf(depositAmt > source.leftDeposit, '使用定金超出剩余定金')
  for (const lineId of new Set(lines.map(({ record }) => record.sourceLineId))) {
    const line = found(
      db.one(
        `SELECT skuId, unitId, productName, count - ${turnedCount} AS left FROM DocLine line WHERE lineId = ? AND docId = ?`,
        lineId,
        source.docId,
      ),
      '预订单中没有此商品',
    )
    const turned = lines.filter(({ record }) => record.sourceLineId === lineId).map(({ record }) => record)
    refuseIf(
      turned.some(({ skuId, unitId }) => skuId !== line.skuId || unitId !== line.unitId),
      '预订单中没有此商品',
    )
    refuseIf(
      turned.reduce((sum, { count }) => sum + count, 0) > line.left,
      `${line.productName}：数量超出未转数量`,
    )
  }
}
