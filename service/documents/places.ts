import type { Database } from '../database.ts'
import type { Decided, Earlier } from '../ledger/movement.ts'
import { movesOf, sinceOf } from '../ledger/stock.ts'
import { among, sql } from '../sql.ts'
import { weekAgo } from '../time.ts'
import type { Doc, Line } from './kind.ts'

/**
 * Who finds a slip in a bill makes it void and writes it anew. The new one takes the place of the void one: its goods
 * moved when those did, which only its writer knows. `placeOpen` says who is asked about the place of a void bill:
 *
 * - 3, 2, 1: as a count stood, who copies it or turns its order again, and for a week so many more with mostly its goods
 * - 0: as nobody had counted, three said no or one has taken it, only who copies it or turns its order next
 * - null: nobody, as its goods moved back, its copy took it, or that last one was asked
 */
type Former = Pick<Doc, 'docId' | 'code' | 'placeOpen'>

/** The void bill whose place a new one may take. */
export function formerOf(
  db: Database,
  doc: Doc,
  lines: Line[],
  isOfPastDay: boolean,
): (Former & Earlier) | undefined {
  const own = ownFormer(db, doc)
  // Who gave the wrong answer makes that bill void, too, and copies it: what may have left before is the one before it.
  const other = own?.placeOpen ? undefined : alike(db, doc, lines, isOfPastDay)
  const former = other ?? own
  if (!former) return
  return {
    ...former,
    since: sinceOf(movesOf(db, former.docId)),
    usual: other ? 'moves' : 'stands',
    isTold: former.docId === doc.copiedId,
    instead: former.code,
  }
}

/** Of a bill that was just made void, or whose place a new one may have taken; `decided` where a count was asked about. */
export const settlePlace = (db: Database, { docId, placeOpen }: Former, decided: Decided | undefined) =>
  db.update('Doc', { placeOpen: nextOpen(placeOpen, decided) }, { docId })

function nextOpen(open: number | null, decided: Decided | undefined): number | null {
  if (open === null) return decided === 'stands' ? 3 : decided ? null : 0
  if (open === 0) return null
  if (!decided) return open
  return decided === 'moves' ? open - 1 : 0
}

/** The latest copy of a bill, which may have been written to take its place. */
export function copyOf(db: Database, { docId, companyId, type }: Doc) {
  const copy = db.one<{ docId: string; code: string }>(
    sql`SELECT docId, code FROM Doc
      WHERE copiedId = ${docId} AND +companyId = ${companyId} AND +type = ${type} AND isWriteBack = 0
      ORDER BY createTime DESC, rowid DESC LIMIT 1`,
  )
  return copy && { ...copy, moves: movesOf(db, copy.docId) }
}

/** By the copied bill or the order alone: the plus signs keep SQLite from reading all bills of the kind. */
const ownFormer = (db: Database, { branchId, type, copiedId, sourceId }: Doc) =>
  db.one<Former>(
    sql`SELECT docId, code, placeOpen FROM Doc
      WHERE (docId = ${copiedId} OR sourceId = ${sourceId}) AND +branchId = ${branchId} AND +type = ${type}
        AND placeOpen >= 0 ORDER BY voidTime DESC LIMIT 1`,
  )

/**
 * In whatever size, whoever the customer and whatever the warehouse: most goods of each stand on the other. A bill of
 * another past day has moved its goods on that day.
 */
function alike(
  db: Database,
  { companyId, branchId, type, busiDate }: Doc,
  lines: Line[],
  isOfPastDay: boolean,
) {
  const goods = new Set(lines.map(({ record }) => record.productId))
  return db.one<Former>(
    sql`SELECT docId, code, placeOpen, count(DISTINCT productId) AS goods,
        count(DISTINCT iif(productId IN ${among([...goods])}, productId, NULL)) AS common
      FROM Doc JOIN DocLine USING (docId)
      WHERE companyId = ${companyId} AND type = ${type} AND placeOpen > 0 AND branchId = ${branchId}
        AND voidTime > ${weekAgo()} AND busiDate LIKE ${`${isOfPastDay ? busiDate.slice(0, 10) : ''}%`}
      GROUP BY docId HAVING common * 2 > goods AND common * 2 > ${goods.size} ORDER BY voidTime DESC LIMIT 1`,
  )
}
