import { randomUUID } from 'node:crypto'
import type { Database, Row } from '../database.ts'
import { types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import type { Source } from './movement.ts'
import { knownRecord } from '../masterRecords.ts'
import { raw, sql } from '../sql.ts'

export const serialStatus = { waitingIn: 0, inStock: 1, waitingOut: 2, out: 3 }

type StockedDocument = Pick<Source, 'docId' | 'type' | 'busiDate'>
type Taker = StockedDocument & { pieces: number; arrival: string | null }

interface Line {
  skuId: string
  warehouseId: string
  lineId?: number | null
}

/**
 * New numbers come in with their goods. One that is in stock, or on its way, cannot come in again; but what a count finds
 * lies there, though it was carried over from another warehouse and nobody wrote that down. Answers the numbers that a
 * count had found: they may be these goods, which its user is still to be asked.
 */
export function enterSerials(db: Database, source: Source, line: Line, numbers: string[]): string[] {
  refuseIf(new Set(numbers).size < numbers.length, '序列号重复')
  const { waitingIn, inStock, out } = serialStatus
  const counted: string[] = []
  for (const serialNo of numbers) {
    refuseIf(serialNo.length > 50, '序列号过长')
    const known = db.one(
      sql`SELECT serialId, status, warehouseId FROM SerialNo
        WHERE skuId = ${line.skuId} AND serialNo = ${serialNo}`,
    )
    const foundBy = known && source.answer && findOf(db, known.serialId, line)
    if (foundBy && source.answer === 'stands') {
      passOn(db, source, line, foundBy)
      continue
    }
    const isElsewhere = known?.status === inStock && known.warehouseId !== line.warehouseId
    if (known && known.status !== out && !(source.isCounted && isElsewhere)) {
      refuseIf(!foundBy || source.answer !== 'ask', `序列号${serialNo}已存在`)
      counted.push(serialNo)
    }
    const serialId = known?.serialId ?? randomUUID()
    if (!known) {
      const { skuId, warehouseId } = line
      const { companyId } = source
      db.insert('SerialNo', { serialId, companyId, skuId, serialNo, status: 0, warehouseId })
    }
    step(db, source, line, serialId, source.isWaiting ? waitingIn : inStock)
  }
  return counted
}

/** Chosen numbers leave stock, for good or for another warehouse of the company's. */
export function sendSerials(
  db: Database,
  source: Source,
  line: Line,
  serialIds: string[],
  arrival?: string,
): void {
  const { inStock, waitingOut, out } = serialStatus
  for (const serial of chosen(db, source, line, serialIds)) {
    const isHere = serial.status === inStock && serial.warehouseId === line.warehouseId
    const missedBy = isHere ? undefined : missOf(db, source, line, serial)
    if (missedBy && source.answer === 'stands' && !arrival) passOn(db, source, line, missedBy)
    else if (source.isWaiting) step(db, source, line, serial.serialId, waitingOut)
    else if (arrival) step(db, source, { ...line, warehouseId: arrival }, serial.serialId, inStock)
    else step(db, source, line, serial.serialId, out)
  }
}

/** The movement by which a count has found a number in a warehouse. */
const findOf = (db: Database, serialId: string, { warehouseId }: Line) =>
  db.value<number | null>(
    sql`SELECT max(flowId) FROM SerialFlow
      WHERE serialId = ${serialId} AND warehouseId = ${warehouseId} AND type = ${types.stocktaking}
        AND status = ${serialStatus.inStock} AND isWriteBack = 0`,
  )

/**
 * The movement by which a count has missed a number. Whoever names one that seems to be gone has the piece in his hand: if
 * no count has missed it, another one left unnamed.
 */
function missOf(db: Database, source: Source, line: Line, { serialId, serialNo }: Row): number | undefined {
  const place = db.value<string | null>(
    sql`SELECT ${namedPlace} FROM SerialNo n WHERE serialId = ${serialId}`,
  )
  const last = lastNamed(db, serialId)
  const isMissed = forgetAfter(db, serialId, last).status === serialStatus.out
  refuseIf(place !== line.warehouseId || (isMissed && source.isCounted), `序列号${serialNo}不在库中`)
  return isMissed ? last : undefined
}

/** Where a count stands, what it found or missed goes over to the document that tells later how that came about. */
const passOn = (db: Database, { docId, type, busiDate }: Source, { lineId }: Line, flowId: number) =>
  db.update('SerialFlow', { docId, lineId, type, busiDate }, { flowId })

/** Whether a number went to a customer when it left, and not back to its supplier or elsewhere. */
export const isSold = raw`EXISTS (SELECT 1 FROM Doc JOIN Custom ON customId = partnerId WHERE docId = (
  SELECT docId FROM SerialFlow f WHERE f.serialId = n.serialId AND isWriteBack = 0 ORDER BY flowId DESC LIMIT 1))`

/** Numbers that were sold come back, into whichever warehouse takes them. */
export function takeBackSerials(db: Database, source: Source, line: Line, serialIds: string[]): void {
  const { inStock, waitingIn, out } = serialStatus
  for (const serial of chosen(db, source, line, serialIds)) {
    const wasSold = db.value(sql`SELECT ${isSold} FROM SerialNo n WHERE serialId = ${serial.serialId}`)
    refuseIf(serial.status !== out || !wasSold, `序列号${serial.serialNo}未售出，不可退回`)
    step(db, source, line, serial.serialId, source.isWaiting ? waitingIn : inStock)
  }
}

function chosen(db: Database, { companyId }: Source, { skuId }: Line, serialIds: string[]): Row[] {
  refuseIf(new Set(serialIds).size < serialIds.length, '序列号重复')
  return serialIds.map(serialId => {
    const serial = knownRecord({ db, user: { companyId } }, 'SerialNo', serialId, '序列号不存在')
    refuseIf(serial.skuId !== skuId, `序列号${serial.serialNo}不属于该商品`)
    return serial
  })
}

/** The numbers of a stocked document take their last step: out, or in stock at `arrival` for a transfer. */
export function stockSerials(db: Database, docId: string, arrival?: string): void {
  const { waitingIn, inStock, waitingOut, out } = serialStatus
  const flows = db.all(
    sql`SELECT * FROM SerialFlow WHERE docId = ${docId} AND status IN (${waitingIn}, ${waitingOut})`,
  )
  for (const { flowId, serialId, warehouseId, ...flow } of flows) {
    const status = flow.status === waitingIn || arrival ? inStock : out
    db.update('SerialFlow', { status, warehouseId: arrival ?? warehouseId }, { flowId })
    placeAnew(db, serialId)
  }
}

/** Numbers that seem to be in stock where no piece is left. Empty places come first: most numbers were sold long ago. */
export const withoutPieces = raw`
  SELECT serialId, serialNo, skuId, warehouseId
  FROM (SELECT companyId, skuId, warehouseId FROM Stock GROUP BY skuId, warehouseId HAVING sum(realCount) <= 0)
    CROSS JOIN SerialNo USING (companyId, skuId, warehouseId)
  WHERE status = ${serialStatus.inStock}`

/**
 * How many pieces more than numbers left under the document of a movement `m`. What nobody named is booked without a
 * line; a line's numbers left where its goods did, though a count may lose some of one batch and find more of another.
 */
export const unnamedPieces = raw`CAST(-sum(count) / 1e4 AS INTEGER) - (
  SELECT count(*) FROM SerialFlow f JOIN SerialNo n USING (serialId)
  WHERE f.docId = m.docId AND n.skuId = m.skuId AND f.isWriteBack = 0
    AND (f.lineId IS NULL OR f.lineId IN (SELECT lineId FROM StockMove WHERE docId = m.docId
      GROUP BY lineId, warehouseId HAVING sum(count) < 0)))`

/** Documents that took unnamed pieces of a SKU out of a warehouse, the newest first, and where a transfer took them. */
const takers = (db: Database, skuId: string, warehouseId: string) =>
  db.all<Taker>(
    sql`SELECT docId, Doc.type, Doc.busiDate, ${unnamedPieces} AS pieces,
        (SELECT warehouseId FROM StockMove there WHERE there.docId = m.docId AND there.lineId = m.lineId AND count > 0
          AND there.warehouseId != m.warehouseId) AS arrival
      FROM StockMove m JOIN Doc USING (docId)
      WHERE skuId = ${skuId} AND m.warehouseId = ${warehouseId} AND count < 0 AND isWaiting = 0 AND m.isWriteBack = 0
      GROUP BY docId HAVING pieces > 0 ORDER BY max(moveId) DESC`,
  )

/**
 * Goods may leave without their numbers: nobody named them, or serial numbers were turned off for a while. Which ones
 * these were is clear once no piece is left where they seemed to be. They are booked under the documents that took them,
 * and a transfer carries them along.
 */
export function bookUnnamed(db: Database, skuId: string): void {
  const { inStock, out } = serialStatus
  const left = db.all(sql`${withoutPieces} AND skuId = ${skuId}`)
  let isCarried = false
  for (const warehouseId of new Set<string>(left.map(number => number.warehouseId))) {
    const numbers = left.filter(number => number.warehouseId === warehouseId)
    for (const { pieces, arrival, ...doc } of takers(db, skuId, warehouseId))
      for (const { serialId } of numbers.splice(0, pieces)) {
        step(db, doc, { skuId, warehouseId: arrival ?? warehouseId }, serialId, arrival ? inStock : out)
        isCarried ||= !!arrival
      }
  }
  // Where they arrived, no piece may be left either.
  if (isCarried) bookUnnamed(db, skuId)
}

/** Which numbers left with a document unnamed is asked anew once it took another count of pieces. */
export function forgetUnnamed(db: Database, docId: string, skuId: string): void {
  const booked = db.all(
    sql`SELECT flowId, serialId FROM SerialFlow JOIN SerialNo USING (serialId)
      WHERE docId = ${docId} AND skuId = ${skuId} AND lineId IS NULL`,
  )
  for (const { flowId, serialId } of booked) {
    db.run(sql`DELETE FROM SerialFlow WHERE flowId = ${flowId}`)
    placeAnew(db, serialId)
  }
}

/**
 * The numbers of a document made void step back to where they were; refused once somebody has named one of them since.
 * What was booked without a name shows anew where it belongs: named since, it was another piece.
 */
export function voidSerials(db: Database, docId: string): void {
  const serials = db.all(
    sql`SELECT serialId, serialNo, min(flowId) AS flowId, lineId FROM SerialFlow JOIN SerialNo USING (serialId)
      WHERE docId = ${docId} GROUP BY serialId`,
  )
  for (const { serialId, serialNo, flowId, lineId } of serials) {
    const isNamedSince = lastNamed(db, serialId) > flowId
    refuseIf(isNamedSince && lineId, `序列号${serialNo}已有后续单据，不可作废`)
    if (isNamedSince) placeAnew(db, serialId)
    else forgetAfter(db, serialId, flowId)
  }
}

function step(
  db: Database,
  source: StockedDocument,
  { warehouseId, lineId = null }: Line,
  serialId: string,
  status: number,
): void {
  const { docId, type, busiDate } = source
  db.insert('SerialFlow', { serialId, docId, lineId, type, busiDate, status, warehouseId })
  db.update('SerialNo', { status, warehouseId }, { serialId })
}

/** Somebody named the number himself: it stands on a line, or came with the opening stock. */
const isNamed = raw`isWriteBack = 0 AND (lineId IS NOT NULL OR docId IS NULL)`

/** The newest movement for which somebody named a number. */
const lastNamed = (db: Database, serialId: string) =>
  db.value(sql`SELECT max(flowId) FROM SerialFlow WHERE serialId = ${serialId} AND ${isNamed}`)

/** In which warehouse it left number `n`, if in any, or missed it. */
export const namedPlace = raw`(SELECT iif(status = ${serialStatus.inStock}
  OR type = ${types.stocktaking}, warehouseId, NULL) FROM SerialFlow f
  WHERE f.serialId = n.serialId AND ${isNamed} ORDER BY flowId DESC LIMIT 1)`

/** A number is where its newest valid movement left it; one that never came in counts as out. */
function placeAnew(db: Database, serialId: string): Row {
  const last = db.one(
    sql`SELECT status, warehouseId FROM SerialFlow WHERE serialId = ${serialId} AND isWriteBack = 0
      ORDER BY flowId DESC LIMIT 1`,
  ) ?? { status: serialStatus.out }
  db.update('SerialNo', last, { serialId })
  return last
}

/** What was booked of a number after a movement, though nobody named it, was another piece. */
export function forgetAfter(db: Database, serialId: string, flowId: number): Row {
  db.run(sql`DELETE FROM SerialFlow WHERE serialId = ${serialId} AND flowId > ${flowId} AND isWriteBack = 0`)
  return placeAnew(db, serialId)
}
