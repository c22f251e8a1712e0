import { scale } from '../body.ts'
import type { Database } from '../database.ts'
import type { User } from '../people/session.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { sql, type Sql } from '../sql.ts'
import { byBatch, foundAnew, sumOf } from './countedBatches.ts'
import type { Change, Place } from './movement.ts'
import { pieces } from './pieces.ts'
import { forgetUnnamed } from './serials.ts'

/** Goods that lie there as they were counted, whatever moved before. */
export type Recounted = Place & { busiDate: string }

export interface Counted {
  lineId: number
  docId: string
  companyId: string
  code: string
  busiDate: string
  countedAt: string
  ratio: number
  /** What lay there, and what the books had said. */
  found: number
  bookCount: number
  /** The batch that was said to be lost or found. */
  expiryId: string | null
  isDraft: 0 | 1
}

const countsOf = ({ skuId, warehouseId }: Place) =>
  sql`SELECT lineId, docId, companyId, code, busiDate, countedAt, ratio, count AS found, bookCount, expiryId, isDraft
    FROM DocLine JOIN Doc USING (docId)
    WHERE skuId = ${skuId} AND countedAt IS NOT NULL AND warehouseId = ${warehouseId} AND isWriteBack = 0`

/**
 * The first count of these goods after a moment; a draft is none yet, but knows as much as it will when it is finished.
 */
export const nextCount = (db: Database, change: Change, withDrafts = false) =>
  db.one<Counted>(
    sql`${countsOf(change)} AND (countedAt, lineId) > (${change.movedAt}, ${change.countedLineId ?? 0})
      AND isDraft <= ${withDrafts ? 1 : 0} ORDER BY countedAt, lineId LIMIT 1`,
  )

const lastCount = (db: Database, place: Place, withDrafts = false) =>
  db.one<Counted>(
    sql`${countsOf(place)} AND isDraft <= ${withDrafts ? 1 : 0} ORDER BY countedAt DESC, lineId DESC LIMIT 1`,
  )

/** Where goods were counted: what lay there before that changes nothing any more. */
export const countedPlaces = (db: Database, productId: string) =>
  db.all<{ skuId: string; warehouseId: string }>(
    sql`SELECT DISTINCT skuId, warehouseId
      FROM ProductSku sku JOIN DocLine line USING (skuId) JOIN Doc USING (docId)
      WHERE sku.productId = ${productId} AND countedAt IS NOT NULL AND isDraft = 0 AND isWriteBack = 0`,
  )

/**
 * What takes nothing from what lies there today, however little that is: a bill from before the last count of its
 * goods, and one in the place of a void bill with which such goods had left before a count.
 */
export function toldByCounts(db: Database, { companyId, branchId }: User, warehouseId: string) {
  const left = db.all<{ productId: string }>(
    sql`SELECT DISTINCT productId FROM Doc JOIN StockMove USING (docId) JOIN ProductSku USING (skuId)
      WHERE Doc.companyId = ${companyId} AND branchId = ${branchId} AND placeOpen > 0 AND count < 0`,
  )
  return (skuId: string, productId: string) => ({
    countedAt: lastCount(db, { skuId, warehouseId })?.countedAt ?? null,
    mayHaveLeft: left.some(goods => goods.productId === productId),
  })
}

/**
 * What a count knew, as far as the books can tell by now, in main units: goods that had moved before it and were not
 * back yet. What waits has not moved, and what was written wrong and made void never had.
 */
export const heldAt = (countedAt: string, where: Sql) =>
  sql`(SELECT coalesce(sum(count), 0) FROM StockMove
    WHERE ${where} AND movedAt <= ${countedAt} AND isWaiting = 0 AND (isWriteBack = 0 OR backAt > ${countedAt}))`

export const booksAt = (db: Database, { skuId, warehouseId }: Place, countedAt: string): number =>
  db.value(sql`SELECT ${heldAt(countedAt, sql`skuId = ${skuId} AND warehouseId = ${warehouseId}`)}`)

/** So much more lay there than the books had said, or less below 0. */
export interface Found {
  count: number
  countedAt: string
}

/** What a draft that counted these goods last will find when it is finished. */
export function draftFinds(db: Database, place: Place): Found | undefined {
  const last = lastCount(db, place, true)
  if (!last?.isDraft) return
  const { found, ratio, countedAt } = last
  return { count: pieces(found, ratio) - booksAt(db, place, countedAt), countedAt }
}

/** What these goods were found to be at each count since a moment, the last one first. */
export function foundSince(db: Database, place: Place, since: string): Found[] {
  const finished = db.all<Counted>(
    sql`${countsOf(place)} AND isDraft = 0 AND countedAt > ${since} ORDER BY countedAt DESC, lineId DESC`,
  )
  const draft = draftFinds(db, place)
  return [
    ...(draft && draft.countedAt > since ? [draft] : []),
    ...finished.map(({ found, bookCount, ratio, countedAt }) => ({
      count: pieces(found, ratio) - pieces(bookCount, ratio),
      countedAt,
    })),
  ]
}

/**
 * What turns out about the time before a count changes what it lost or found, and not what lies there. Answers the
 * goods of which that is so, each with the day of its count, which was booked anew.
 */
export function keepCounts(db: Database, changes: Change[]): Recounted[] {
  const known = changes.flatMap(change => {
    const count = nextCount(db, change)
    return count ? [{ count, change }] : []
  })
  for (const parts of Map.groupBy(known, ({ count }) => count.lineId).values())
    findAnew(
      db,
      parts[0]!.count,
      parts.map(({ change }) => change),
    )
  return known.map(({ count: { busiDate }, change: { skuId, warehouseId } }) => ({
    skuId,
    warehouseId,
    busiDate,
  }))
}

/** The books of a count said otherwise than it knew, so it lost or found so much more or less. */
function findAnew(db: Database, counted: Counted, changes: Change[]): void {
  const { lineId, docId, companyId, busiDate, countedAt, ratio, expiryId: named } = counted
  const { skuId, warehouseId } = changes[0]!
  const booked = db.all<{ expiryId: string | null; count: number; inAmt: number | null }>(
    sql`SELECT expiryId, count, inAmt FROM StockMove WHERE docId = ${docId} AND lineId = ${lineId}`,
  )
  const before = sumOf(booked)
  const after = before - sumOf(changes)
  refuseNamed(db, counted, before, after, !!changes[0]!.countedLineId)

  const former = byBatch(booked)
  const found = foundAnew(former, byBatch(changes), named, expiryId =>
    db.value(
      sql`SELECT total(realCount) FROM Stock
        WHERE skuId = ${skuId} AND warehouseId = ${warehouseId} AND expiryId = ${expiryId}`,
    ),
  )
  if ([...found].every(([expiryId, count]) => count === (former.get(expiryId) ?? 0))) return
  db.run(sql`DELETE FROM StockMove WHERE docId = ${docId} AND lineId = ${lineId}`)
  const priced = booked.find(({ inAmt }) => inAmt)
  for (const [expiryId, count] of found) {
    if (!count) continue
    const type = count > 0 ? types.foundGoods : types.lostGoods
    const place = { type, busiDate, skuId, warehouseId, expiryId, movedAt: countedAt }
    // The first of their kind were priced, and a piece of them goes on costing that.
    const inAmt = priced && count > 0 ? Math.round(priced.inAmt! * (count / priced.count)) : null
    db.insert('StockMove', { companyId, docId, lineId, ...place, count, inAmt })
  }
  const bookCount = Math.round(((pieces(counted.found, ratio) - after) * scale) / ratio)
  db.update('DocLine', { bookCount }, { lineId })
  forgetUnnamed(db, docId, skuId)
}

/**
 * A serial number that a count has named as lost or found stays so: there is a piece for each. An older count gives way
 * to that one; who writes or makes void a bill can name the same numbers, or have its goods move only now.
 */
function refuseNamed(
  db: Database,
  { lineId, docId, code }: Counted,
  before: number,
  after: number,
  isOlderCount: boolean,
): void {
  const named = db.value(sql`SELECT count(*) FROM SerialFlow WHERE docId = ${docId} AND lineId = ${lineId}`)
  const wayOn = isOlderCount ? '请先作废该盘点单' : '请录入相同的序列号，或改选另一项'
  refuseIf(named && after * Math.sign(before) < named * scale, `盘点单${code}已登记序列号，${wayOn}`)
}
