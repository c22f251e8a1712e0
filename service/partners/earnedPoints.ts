import type { Call } from '../action.ts'
import type { Row } from '../database.ts'

/**
 * The points that customer `p` can spend. Goods may come back whose points are spent already: then he has none, and what
 * he buys next makes up for them first.
 */
export const pointsLeft = `max(coalesce((
  SELECT sum(points) FROM PointMove WHERE customId = p.customId AND isWriteBack = 0), 0), 0)`

/**
 * A customer gains points with goods that he buys, and loses them with goods that come back, by what their classes earn
 * today: a class without points of its own earns what the next one above it does.
 */
export function movePoints(
  { db }: Call,
  { docId, companyId, type, busiDate, partnerId }: Row,
  goods: 'sold' | 'returned',
): void {
  const earned = db.value(
    `WITH RECURSIVE sold AS (SELECT classId, sum(amt) AS amt FROM DocLine JOIN Product USING (productId) WHERE docId = ? GROUP BY classId),
       earning AS (
         SELECT amt, points, parentId FROM sold JOIN ClassNode USING (classId)
         UNION ALL SELECT amt, above.points, above.parentId
         FROM earning JOIN ClassNode above ON above.classId = earning.parentId WHERE earning.points IS NULL)
     SELECT CAST(round(total(amt * points / 1e4)) AS INTEGER) FROM earning`,
    docId,
  )
  if (!earned) return
  const points = goods === 'returned' ? -earned : earned
  db.insert('PointMove', { companyId, customId: partnerId, docId, type, busiDate, points })
}
