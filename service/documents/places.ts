import type { AfterCount } from '../action.ts'
import type { Database } from '../database.ts'
import { isCountedSince, nextCount } from '../ledger/counted.ts'
import { moveEarlier, movesOf, sinceOf } from '../ledger/stock.ts'
import type { Decided, Earlier } from '../ledger/whenMoved.ts'
import type { Doc } from './kind.ts'
import type { Line } from './lines.ts'

/**
 * Who finds a slip in a bill makes it void and writes it anew. Where its goods were counted meanwhile and the count
 * stands, the void bill leaves its place open: what takes it has moved when that one did. Only its writer knows whether
 * it does.
 */

/** So many bills with mostly the same goods are asked whether they take the place of a void one. */
const asked = 3

/** A void bill whose place a new one may take. */
interface Former extends Earlier {
  docId: string
  /** It has the same goods, and no more to do with the new one as far as anybody knows. */
  isAlike: boolean
}

/** What was copied, or turned from the same order; or else a bill of the same kind with mostly the same goods. */
export function formerOf(db: Database, doc: Doc, lines: Line[], isOfPastDay: boolean): Former | undefined {
  const copied = doc.copiedId || doc.sourceId ? ownFormer(db, doc) : undefined
  // Who gave the wrong answer makes that bill void, too, and copies it: what may have left before is the one before it.
  const other = copied && isCounted(db, copied, doc, lines) ? undefined : alike(db, doc, lines)
  const own = other && other.docId !== copied?.docId ? undefined : copied
  const former = own ?? other
  if (!former) return
  const moves = movesOf(db, former.docId).filter(({ movedAt }) => movedAt)
  if (!moves.length) return
  const { docId, code, placeOpen, busiDate } = former
  // A bill of another past day has moved its goods on that day.
  if (!own && isOfPastDay && doc.busiDate.slice(0, 10) !== busiDate.slice(0, 10)) return
  const usual = own && placeOpen !== null ? 'stands' : 'moves'
  // Who copies a wrong bill writes it anew; where its goods came back, those of the copy move after them.
  const isTold = docId === doc.copiedId && !moves.some(({ backAt }) => backAt)
  return { docId, isAlike: !own, since: sinceOf(moves), usual, isTold, instead: code }
}

/** Whether anybody has looked at these goods since they moved with a void bill. */
function isCounted(db: Database, { docId }: Void, { warehouseId, inWarehouseId }: Doc, lines: Line[]) {
  const moves = movesOf(db, docId)
  return [warehouseId, inWarehouseId].some(
    place =>
      place &&
      moves.length &&
      lines.some(({ record: { skuId, count } }) => {
        const goods = { skuId, warehouseId: place }
        return nextCount(db, { ...goods, count, movedAt: sinceOf(moves)(goods) }, true)
      }),
  )
}

/**
 * One that took the place closes it; those that have its goods alone are not asked for ever. The last time the next one
 * closes it, also where there was nothing to ask.
 */
export function settlePlace(
  db: Database,
  { docId, isAlike }: Former,
  decided: Decided | undefined,
  answer?: AfterCount,
): void {
  if (decided === 'stands') db.update('Doc', { placeOpen: null }, { docId })
  else if (answer && (isAlike || !decided))
    db.run(
      'UPDATE Doc SET placeOpen = placeOpen - 1 WHERE docId = ? AND (placeOpen = 1 OR placeOpen > 0 AND ?)',
      docId,
      decided ? 1 : 0,
    )
}

/** The latest copy of a bill, which may have been written to take its place. */
export function copyOf(db: Database, { docId, companyId, type }: Doc) {
  const copy = db.one<{ docId: string; code: string }>(
    `SELECT docId, code FROM Doc WHERE copiedId = ? AND +companyId = ? AND +type = ? AND isWriteBack = 0
     ORDER BY createTime DESC, rowid DESC LIMIT 1`,
    docId,
    companyId,
    type,
  )
  return copy && { ...copy, moves: movesOf(db, copy.docId) }
}

/**
 * A void bill that left a count as it was is written anew, unless that was done before. Where its goods were counted in
 * another warehouse alone, it may have named the wrong one: the next bill tells.
 */
export function leavePlace(
  db: Database,
  docId: string,
  decided: Decided | undefined,
  copy?: { docId: string },
): void {
  if (copy) moveEarlier(db, copy.docId, sinceOf(movesOf(db, docId)))
  else if (decided === 'stands') db.update('Doc', { placeOpen: asked }, { docId })
  else if (!decided && movesOf(db, docId).some(move => isCountedSince(db, move)))
    db.update('Doc', { placeOpen: 1 }, { docId })
}

type Void = Pick<Doc, 'docId' | 'code' | 'placeOpen' | 'busiDate'>

/** By the copied bill or the order alone: the plus signs keep SQLite from reading all bills of the kind. */
const ownFormer = (db: Database, { companyId, type, copiedId, sourceId }: Doc) =>
  db.one<Void>(
    `SELECT docId, code, placeOpen, busiDate FROM Doc WHERE (docId = ? OR sourceId = ?) AND +companyId = ? AND +type = ? AND isWriteBack = 1
     ORDER BY placeOpen IS NULL, voidTime DESC LIMIT 1`,
    copiedId,
    sourceId,
    companyId,
    type,
  )

/** In whatever size, whoever the customer and whatever the warehouse: most goods of each stand on the other. */
function alike(db: Database, { companyId, type }: Doc, lines: Line[]) {
  const goods = new Set(lines.map(({ record }) => record.productId))
  return db.one<Void>(
    `SELECT docId, code, placeOpen, busiDate, count(DISTINCT productId) AS goods,
       count(DISTINCT iif(productId IN (SELECT value FROM json_each(?)), productId, NULL)) AS common
     FROM Doc JOIN DocLine USING (docId) WHERE companyId = ? AND type = ? AND placeOpen > 0
     GROUP BY docId HAVING common * 2 > goods AND common * 2 > ? ORDER BY voidTime DESC LIMIT 1`,
    JSON.stringify([...goods]),
    companyId,
    type,
    goods.size,
  )
}
