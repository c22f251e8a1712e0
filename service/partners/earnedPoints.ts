import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { types } from '../recordTypes.ts'

/**
 * The points that customer `p` can spend. Goods may come back whose points are spent already: then he has none, and what
 * he buys next makes up for them first.
 */
export const pointsLeft = `max(coalesce((
  SELECT sum(points) FROM PointMove WHERE customId = p.customId AND isWriteBack = 0), 0), 0)`

/** A customer gains points with goods that he buys, and loses them with goods that come back, by what their classes earn today. */
export function movePoints({ db }: Call, { docId, companyId, type, busiDate, partnerId }: Row): void {
  const earned = db.value(
    `SELECT CAST(round(total(amt * points / 1e4)) AS INTEGER)
     FROM DocLine JOIN Product USING (productId) JOIN ClassNode USING (classId) WHERE docId = ?`,
    docId,
  )
  if (!earned) return
  const points = type === types.saleReturn ? -earned : earned
  db.insert('PointMove', { companyId, customId: partnerId, docId, type, busiDate, points })
}
