import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { seenPartners } from '../partners/seenPartners.ts'
import { pageOf, type Where } from '../query.ts'
import { nameOf, types } from '../recordTypes.ts'
import { raw, sql, type Sql } from '../sql.ts'

/**
 * Movements of goods `m` in the warehouses that the user may use, with their documents, the newest first. Opening stock
 * has neither document nor date.
 */
export function stockMoves(call: Call, where: Where, select: Sql): { list: Row[]; total: number } {
  const { db, body, user } = call
  const partners = seenPartners(call)
  if (user.warehouses !== 'all') where.in('m.warehouseId', user.warehouses)
  const { list, total } = pageOf(db, body, {
    // Both sides of a stocktaking open the same document.
    select: sql`iif(m.type IN (${types.foundGoods}, ${types.lostGoods}), ${types.stocktaking}, m.type) AS busiType,
      docId AS busiId, code AS busiCode,
      nullif(m.busiDate, '') AS busiDate, warehouseName, ${select}`,
    from: sql`StockMove m JOIN Warehouse w ON w.warehouseId = m.warehouseId LEFT JOIN Doc USING (docId)
      ${partners}`,
    where,
    order: sql`m.busiDate DESC, moveId DESC`,
  })
  return { list: list.map(row => ({ ...row, busiName: nameOf(row.busiType) })), total }
}

/** What a movement brought in or took out, or will once its document is stocked. */
export const movedCounts = raw`iif(isWaiting, 0, max(count, 0)) / 1e4 AS inCount,
  iif(isWaiting, 0, max(-count, 0)) / 1e4 AS outCount,
  iif(isWaiting, max(count, 0), 0) / 1e4 AS winCount, iif(isWaiting, max(-count, 0), 0) / 1e4 AS woutCount`
