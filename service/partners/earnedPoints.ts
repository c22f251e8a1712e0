import type { Call } from '../action.ts'
import type { Database, Row } from '../database.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'
import { isWalkIn } from './walkIn.ts'

/**
 * The points that customer `p` can spend. Goods may come back whose points are spent already: then he has none, and what
 * he buys next makes up for them first. The walk-in customer is many people, and none of them spends what others earned.
 */
export const pointsLeft = raw`iif(p.isWalkIn, 0, max(coalesce((
  SELECT sum(points) FROM PointMove WHERE customId = p.customId AND isWriteBack = 0), 0), 0))`

/** What each line of a document earns today: a class without points of its own earns what the next one above it does. */
const earnedToday = (docId: string) =>
  sql`WITH RECURSIVE earning AS (
      SELECT lineId, amt, points, parentId
        FROM (SELECT lineId, amt, classId FROM DocLine JOIN Product USING (productId) WHERE docId = ${docId})
        JOIN ClassNode USING (classId)
      UNION ALL SELECT lineId, amt, above.points, above.parentId
        FROM earning JOIN ClassNode above ON above.classId = earning.parentId WHERE earning.points IS NULL)
    SELECT lineId, CAST(round(amt * points / 1e4) AS INTEGER) AS points FROM earning WHERE points IS NOT NULL`

/**
 * The points that go back with a line of goods; of several such lines, the first ones take theirs first. With the last
 * pieces goes all that is left, whatever each of them gave. All sizes count together, as one may have been changed for
 * another; they gave what this one did, if it was sold.
 */
function gaveBefore(db: Database, partnerId: string, { productId, skuId, count, ratio }: Row): number {
  const ofCustomer = sql`FROM DocLine JOIN Doc USING (docId)
    WHERE skuId IN (SELECT skuId FROM ProductSku WHERE productId = ${productId})
      AND partnerId = ${partnerId} AND isWriteBack = 0`
  // How many of them he still has, and what all of these gave.
  const { pieces, gave } = db.one(
    sql`SELECT total(iif(type = ${types.sale}, count, -count) * ratio) AS pieces,
        coalesce(sum(iif(type = ${types.sale}, points, -points)), 0) AS gave
      ${ofCustomer} AND type IN (${types.sale}, ${types.saleReturn})`,
  )!
  const all = Math.max(gave, 0)
  if (pieces <= 0) return all
  const gaveEach = db.value(
    sql`SELECT 1.0 * points / count / ratio ${ofCustomer} AND type = ${types.sale} AND giftFlag = 0 AND count > 0
      ORDER BY skuId = ${skuId} DESC, busiDate DESC, lineId DESC LIMIT 1`,
  )
  return Math.min(Math.round(gaveEach * count * ratio), all)
}

/**
 * A customer gains points with goods that he buys. With goods that come back he loses those that they gave, whatever they
 * would earn by now.
 */
export function movePoints(
  { db }: Call,
  { docId, companyId, type, busiDate, partnerId }: Row,
  goods: 'sold' | 'returned',
): void {
  if (isWalkIn(db, partnerId)) return
  const isSold = goods === 'sold'
  const hasPoints = isSold || db.one(sql`SELECT 1 FROM PointMove WHERE customId = ${partnerId}`)
  if (!hasPoints) return
  let sum = 0
  for (const line of db.all(
    isSold ? earnedToday(docId) : sql`SELECT * FROM DocLine WHERE docId = ${docId}`,
  )) {
    const points = isSold ? line.points : gaveBefore(db, partnerId, line)
    if (!points) continue
    db.update('DocLine', { points }, { lineId: line.lineId })
    sum += points
  }
  if (!sum) return
  const points = isSold ? sum : -sum
  db.insert('PointMove', { companyId, customId: partnerId, docId, type, busiDate, points })
}
