import { decimal, sum, toNumber, type Numeric } from '@/common/values/numbers'
import type { DocumentKind } from '../kind'
import { newLine, ordinaryLine, wholeUnits, type Line } from '../line'
import type { OpenDocument } from '../document'
import { apart } from '../scan/lacking'
import type { GoodsRow, GoodsUnit, SkuRow } from './rows'

/** Goods with several units are counted by unit, even when they have several SKUs; but not against the books. */
export const isByMatrix = (row: GoodsRow, { counts }: DocumentKind) =>
  row.skuSwitch === 1 && (counts || row.sysProductUnitList.length < 2)

/** What matters of the stock of a product: what can be had, or what should lie there. */
export const stockOf = ({ avalidCount, sysProductSkuList }: GoodsRow, { counts }: DocumentKind) =>
  counts ? sum(sysProductSkuList.map(({ realCount }) => realCount)) : avalidCount

/** A line of one SKU, counted in one of its units. Goods with several units have a price for each. */
export function lineOfSku(sku: SkuRow, unit: GoodsUnit, doc: OpenDocument, count: Numeric = 1): Line {
  const { productId, productName, productCode, relativePath, isExpiry, isSerial, validDayNum } = sku
  const { skuId, specification, skuCode, countedAt, mayHaveLeft } = sku
  const { unitId, unitName, ratio, isDecimal, barCode } = unit
  const { salePrice, pfPrice, lowerPrice, buyPrice } = sku.sysProductUnitList.length > 1 ? unit : sku
  return newLine({
    doc,
    productId,
    productName,
    productCode,
    relativePath,
    isExpiry,
    isSerial,
    validDayNum,
    skuId,
    specification,
    skuCode,
    unitId,
    unitName,
    ratio,
    isDecimal,
    barCode,
    salePrice,
    pfPrice,
    lowerPrice,
    buyPrice,
    count,
    avalidCount: decimal(doc.kind.counts ? sku.realCount : sku.avalidCount)
      .div(ratio)
      .toNumber(),
    countedAt,
    mayHaveLeft,
  })
}

/** The units in which a product is counted here, smallest first. Against the books it is one: theirs. */
export const unitsOf = ({ sysProductUnitList: units }: GoodsRow, { counts }: DocumentKind) =>
  counts ? [units[0]!] : [...units].sort((a, b) => a.ratio - b.ratio)

/**
 * The line that one more unit of a SKU goes to. The books know one stock of a SKU, so a stocktaking has one line of it:
 * 2 boxes of 12 become 24 bottles as soon as single bottles are counted, too.
 */
export function lineOfUnit(
  doc: OpenDocument,
  skuId: string,
  unit: Pick<Line, 'unitId' | 'unitName' | 'ratio' | 'isDecimal' | 'barCode'>,
): Line | undefined {
  const { kind, lines } = doc
  if (!kind.counts) return ordinaryLine(lines, { skuId, unitId: unit.unitId })
  const line = lines.find(other => other.skuId === skuId)
  if (line && unit.ratio < line.ratio) {
    const inUnit = (count: Numeric) => decimal(count).times(line.ratio).div(unit.ratio).round(4).toNumber()
    const { unitId, unitName, ratio, isDecimal, barCode } = unit
    const counts = { count: inUnit(line.count), avalidCount: inUnit(line.avalidCount) }
    apart(doc, () => Object.assign(line, { unitId, unitName, ratio, isDecimal, barCode, ...counts }))
  }
  return line
}

/** The line that counts a product in one of its units; in a stocktaking, whichever unit was scanned before. */
export function lineOfRow(row: GoodsRow, { unitId }: GoodsUnit, { kind, lines }: OpenDocument) {
  const { skuId } = row.sysProductSkuList[0]!
  return kind.counts ? lines.find(line => line.skuId === skuId) : ordinaryLine(lines, { skuId, unitId })
}

/**
 * Counts one unit of a product in the document: the first piece makes its line, 0 takes it out, unless that is a count,
 * too: the shelf is empty.
 */
export function countUnit(
  row: GoodsRow,
  unit: GoodsUnit,
  doc: OpenDocument,
  count: number,
  isEmptyShelf = false,
): void {
  countSku({ ...row, ...row.sysProductSkuList[0]! }, unit, doc, count, isEmptyShelf)
  if (!doc.kind.guardsStock) return
  const lines = row.sysProductUnitList.map(other => lineOfRow(row, other, doc))
  shareStock(
    lines.filter(line => line !== undefined),
    row.avalidCount,
  )
}

/** Counts one SKU in one of its units on its ordinary line. */
export function countSku(
  sku: SkuRow,
  unit: GoodsUnit,
  doc: OpenDocument,
  count: number,
  isEmptyShelf = false,
): void {
  const line = lineOfUnit(doc, sku.skuId, unit)
  if (!count && !isEmptyShelf) doc.lines = doc.lines.filter(other => other !== line)
  else if (line) line.count = count
  else doc.lines.push(lineOfSku(sku, unit, doc, count))
}

/**
 * Adds the pieces of a line to those that the document has by then, or takes back as many as it lacks: what was scanned
 * while they were chosen stays. Answers with the document's own line.
 */
export function addPieces(line: Line, doc: OpenDocument, isEmptyShelf = false): Line {
  const former = lineOfUnit(doc, line.skuId, line)
  const ratio = line.ratio / (former?.ratio ?? line.ratio)
  const count = decimal(line.count).times(ratio).plus(toNumber(former?.count)).toNumber()
  if (count <= 0 && !isEmptyShelf) doc.lines = doc.lines.filter(other => other !== former)
  else if (former) former.count = count
  else doc.lines.push(line)
  return former ?? line
}

/**
 * The lines of a SKU draw on one stock: each shows what is left for it once the others have theirs.
 * 30 pieces with 2 pieces and 1 box of 12 counted leave 18 pieces or 2 boxes.
 */
export function shareStock(lines: Line[], stock: Numeric): void {
  const taken = lines.reduce((sum, line) => sum.plus(decimal(line.count).times(line.ratio)), decimal(0))
  const rest = decimal(stock).minus(taken)
  for (const line of lines) {
    line.avalidCount = wholeUnits(rest.div(line.ratio).plus(decimal(line.count)), line)
  }
}
