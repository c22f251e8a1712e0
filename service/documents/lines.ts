import type { Call } from '../action.ts'
import { scale, toCents, type Body } from '../body.ts'
import type { Row } from '../database.ts'
import { piecesFrom, priceFrom } from '../goods/pieces.ts'
import { chosenBatch, enteredBatch } from '../ledger/batches.ts'
import type { Movement, Source } from '../ledger/movement.ts'
import { enterSerials, sendSerials, takeBackSerials } from '../ledger/serials.ts'
import { moveStock } from '../ledger/stock.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { isPast } from '../time.ts'
import type { Doc, DocLine, DocumentKind, Line, LineKind } from './kind.ts'
import { formerOf, settlePlace } from './places.ts'
import { sourceLineOf } from './sources.ts'

/** Grams by the ton come to more than any count that is typed, and still add up exactly. */
const mostInMainUnit = 1_000_000_000 * scale

/** The lines that were sent. Of those in a document written anew that name a `saved` line, what was not sent stays. */
export function linesFrom(call: Call, kind: DocumentKind, saved: Row[] = []): Line[] {
  if (!kind.lines) return []
  const lines = call.body.rows(kind.lines.list)
  refuseIf(!lines.length && !kind.lines.isOptional, '请选择商品')
  const known = new Map(saved.map(line => [line.detailId, line]))
  return lines.map(change => {
    const former = known.get(change.text('detailId'))
    const sent = former ? change.over(stillRight(kind.lines!, former, change)) : change
    return { record: lineFrom(call, kind, kind.lines!, sent, former?.detailId), sent }
  })
}

/** Another count or price makes other amounts. */
const stillRight = ({ count, price = 'price', amt = 'amt' }: LineKind, saved: Row, change: Body): Row =>
  change.has(count) || change.has(price) ? { ...saved, [amt]: null, taxAmt: null } : saved

function lineFrom(
  call: Call,
  kind: DocumentKind,
  lineKind: LineKind,
  sent: Body,
  formerId?: string,
): DocLine {
  const { db, user } = call
  const skuId = sent.text('skuId')
  const unitId = sent.text('productUnitId')
  const seen = sent.text('productName')
  const goods = orRefuse(
    db.one(
      sql`SELECT productId, productName, ratio, isDel FROM Product JOIN ProductSku USING (productId)
          JOIN ProductUnit USING (productId)
        WHERE skuId = ${skuId} AND unitId = ${unitId} AND ProductSku.companyId = ${user.companyId}`,
    ),
    seen ? `${seen}：单位或规格已被修改，请删除后重新选择` : '商品或单位不存在',
  )
  // He knows the goods by the name that stands on the line.
  const name = seen || goods.productName
  refuseIf(goods.isDel, `${name}：商品已删除`)
  const count = piecesFrom(sent, lineKind.count, `${name}：商品数量`) ?? 0
  refuseIf(count < 0, `${name}：商品数量不能为负数`)
  const sourceLineId = sourceLineOf(kind, sent)
  const ordered = db.one(
    sql`SELECT ratio, comboId FROM DocLine
      WHERE lineId = ${formerId ?? sourceLineId} AND skuId = ${skuId} AND unitId = ${unitId}`,
  )
  const ratio = ratioOf(kind, sent, name, ordered?.ratio ?? goods.ratio)
  refuseIf((count / scale) * ratio > mostInMainUnit, `${name}：商品数量过大，请核对`)
  const line = {
    productId: goods.productId,
    skuId,
    unitId,
    ratio,
    productName: name,
    side: lineKind.side ? sent.flag(lineKind.side) : 0,
    count,
    ...amountsFrom(lineKind, sent, name, count),
    discountAmt: sent.amount('discountAmt'),
    giftFlag: sent.flag('giftFlag'),
    locationId: sent.text('locationId') || null,
    sourceLineId,
    comboId: ordered ? ordered.comboId : comboOf(call, sent),
    remark: sent.text('remark'),
  } as DocLine
  return { ...line, ...lineKind.keeps?.(sent, call, line) }
}

/**
 * Main units in one unit of the line. The goods may have got another ratio since it was begun: what was ordered, or
 * counted in a stocktaking, stays as it was written, and everything else is looked at again before it is saved.
 */
function ratioOf(kind: DocumentKind, sent: Body, name: string, agreed: number): number {
  const seen = sent.amount('ratio')
  if (kind.counts && seen! > 0) return seen!
  refuseIf(seen !== null && seen !== agreed, `${name}：单位换算率已修改，请核对该商品，或删除后重新选择`)
  return agreed
}

/** The combo in which goods are sold; a copy names that of the line that it was made from. */
const comboOf = ({ db, user }: Call, sent: Body): string | null =>
  db.value(
    sql`SELECT comboId FROM Combo WHERE comboId = ${sent.text('comboId')} AND companyId = ${user.companyId}`,
  ) ?? null

const taxOn = (amt: number, taxRate: number) => toCents((amt * taxRate) / scale / 100)

/** What so many come to at this price, with tax. */
export function worthAt({ price, taxRate }: Pick<DocLine, 'price' | 'taxRate'>, count: number): number {
  const amt = toCents((count * price) / scale)
  return amt + taxOn(amt, taxRate)
}

/** A line is worth count times price, but for the cents by which a typed amount was rounded to a price. */
function amountsFrom(
  { price: priceField, amt: amtField, taxed }: LineKind,
  sent: Body,
  name: string,
  count: number,
) {
  const price = priceField ? priceFrom(sent, priceField, `${name}：商品单价`) : 0
  refuseIf(price < 0, `${name}：商品单价不能为负数`)
  const worth = (count * price) / scale
  refuseIf(worth > 100_000_000_000 * scale, `${name}：金额过大，请核对`)
  const amt = (amtField ? sent.money(amtField) : null) ?? toCents(worth)
  const rounding = 100 + Math.round((count / scale) * 50)
  refuseIf(Math.abs(amt - worth) > rounding, `${name}：金额与数量、单价不符，请核对`)
  const taxRate = (taxed && sent.amount('taxRate')) || 0
  const taxAmt = taxed ? (sent.money('taxAmt') ?? taxOn(amt, taxRate)) : 0
  refuseIf(taxAmt < 0 || taxRate < 0, `${name}：税额不能为负数`)
  return { price, amt, taxRate, taxAmt, realAmt: amt + taxAmt }
}

/** Keeps the lines, and moves their goods with batches and serial numbers. */
export function postLines({ db, body, afterCount }: Call, kind: DocumentKind, doc: Doc, lines: Line[]): void {
  const { companyId, docId, type, busiDate, isDraft } = doc
  // Nobody picked the date of a phone, whose clock may be slow.
  const isOfPastDay = !body.flag('isDateOpen') && isPast(busiDate)
  const former = kind.counts || !kind.lines?.moves ? undefined : formerOf(db, doc, lines, isOfPastDay)
  const source: Source = {
    companyId,
    docId,
    type,
    busiDate,
    isOfPastDay,
    isWaiting: !doc.isStocked,
    isCounted: kind.counts,
    isTransfer: kind.isTransfer,
    comesBefore: kind.comesBefore,
    former,
    answer: afterCount,
  }
  const batchOf = kind.lines && batches(kind.lines, body)
  const movements: Movement[] = []
  const counted: string[] = []

  for (const { record, sent } of lines) {
    const { skuId } = record
    const batch = batchOf!(sent)
    const expiryId = batch ? batchIdOf(db, companyId, skuId, batch) : null
    db.insert('DocLine', { ...record, docId, expiryId })
    const lineId = db.value(sql`SELECT last_insert_rowid()`)
    if (isDraft) continue

    const moves = (kind.lines?.moves?.(record) ?? []).map(
      ({ way, there, type, priced, count = record.count }) => {
        const moved = Math.round((count * record.ratio) / scale)
        return {
          skuId,
          lineId,
          expiryId,
          type,
          warehouseId: (there ? doc.inWarehouseId : doc.warehouseId)!,
          count: way === 'in' ? moved : -moved,
          inAmt: priced ? record.amt : null,
          countedAt: record.countedAt,
        }
      },
    )
    counted.push(...moveSerials(db, source, moves, sent, kind.lines!))
    movements.push(...moves)
  }
  if (doc.otherFee || doc.discountAmt) spreadOverLines(db, docId)
  const decided = moveStock(db, source, movements)
  // No count had to be asked about, so these are entered a second time.
  refuseIf(counted.length, `序列号${counted[0]}已存在`)
  if (former) settlePlace(db, former, decided)
}

/** Reports by goods tell what each of them had of the fee and the discount of the whole bill. */
const spreadOverLines = (db: Call['db'], docId: string) =>
  db.run(
    sql`UPDATE DocLine SET feeShare = part.feeShare, discountShare = part.discountShare
      FROM (SELECT * FROM LineShare WHERE docId = ${docId}) part WHERE part.lineId = DocLine.lineId`,
  )

/** Batches lie beside the lines and are joined to them by the request's own ids. */
function batches(
  { batches = ['sysExpiryDetailList'] }: LineKind,
  body: Body,
): (sent: Body) => Body | undefined {
  if (typeof batches === 'function') return batches
  const listed = new Map(
    batches.flatMap(list => body.rows(list)).map(batch => [batch.text('detailId'), batch]),
  )
  return sent => (sent.text('detailId') ? listed.get(sent.text('detailId')) : undefined)
}

const batchIdOf = (db: Call['db'], companyId: string, skuId: string, batch: Body) =>
  batch.text('expiryId')
    ? chosenBatch(db, companyId, skuId, batch.text('expiryId'))
    : enteredBatch(db, companyId, skuId, batch)

/**
 * The numbers of a line leave, come in or come back with its goods; what leaves and comes in moves to another
 * warehouse.
 */
function moveSerials(
  db: Call['db'],
  source: Source,
  moves: Movement[],
  sent: Body,
  { serials = { ids: 'serialIdArray', numbers: 'serialNoArray' } }: LineKind,
): string[] {
  const [first, second] = moves
  if (!first) return []
  const ids = sent.texts(serials.ids)
  const numbers = first.count > 0 ? sent.texts(serials.numbers) : []
  refuseIf((ids.length + numbers.length) * scale > Math.abs(first.count), '序列号数量与数量不一致')
  if (first.count < 0) sendSerials(db, source, first, ids, second?.warehouseId)
  else takeBackSerials(db, source, first, ids)
  return enterSerials(db, source, first, numbers)
}
