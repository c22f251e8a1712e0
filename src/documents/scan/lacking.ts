import { sum } from '@/common/values/numbers'
import type { OpenDocument, ReadCode } from '../document'

/** Pieces of the goods that a code stands for, on all lines. A size with a code of its own goes by that. */
const piecesWith = (goods: string, { lines }: OpenDocument) =>
  sum(
    lines
      .filter(({ productCode, skuCode, barCode }) => [productCode, skuCode || barCode].includes(goods))
      .map(({ count }) => count),
  )

/** How many of them have come since it was read. */
const cameSince = ({ goods, had }: ReadCode, doc: OpenDocument) => piecesWith(goods, doc) - had

/**
 * What was scanned and is not on the document. A code that was read in vain lacks no longer once a piece of its goods has
 * come since, wherever it was picked, and lacks again when that is taken back.
 */
export function lacking(doc: OpenDocument): ReadCode[] {
  const came = new Map<string, number>()
  return doc.uncounted.filter(read => {
    if (!read.why) return true
    const rest = came.get(read.goods) ?? cameSince(read, doc)
    came.set(read.goods, rest - 1)
    return rest <= 0
  })
}

/** What was picked so far is done with: whoever takes it back later means that. */
export function settle(doc: OpenDocument): void {
  doc.uncounted = lacking(doc)
  for (const read of doc.uncounted) read.had = piecesWith(read.goods, doc)
}

/** Notes a code that was read, and `why` if that was in vain. */
export function note(code: string, doc: OpenDocument, why?: string): ReadCode {
  settle(doc)
  doc.uncounted.push({ code, why, goods: code, had: piecesWith(code, doc) })
  return doc.uncounted.at(-1)!
}

/** What comes by this is none of what lacks; what comes over `most` is, as that was picked by hand. */
export function apart<T>(doc: OpenDocument, act: () => T, most = Infinity): T {
  const before = doc.uncounted.map(read => ({ read, came: cameSince(read, doc) }))
  const result = act()
  for (const { read, came } of before) read.had += Math.min(Math.max(cameSince(read, doc) - came, 0), most)
  return result
}
