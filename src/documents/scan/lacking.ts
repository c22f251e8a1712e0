import { left, sum } from '@/common/values/numbers'
import type { OpenDocument, ReadCode } from '../document'

/** How many pieces the lines have by each code that they are known by. A size with a code of its own goes by that. */
function countPieces({ lines }: OpenDocument): (goods: string) => number {
  const pieces = new Map<string, number>()
  for (const { productCode, skuCode, barCode, count } of lines)
    for (const code of new Set([productCode, skuCode || barCode]))
      if (code) pieces.set(code, sum([pieces.get(code), count]))
  return goods => pieces.get(goods) ?? 0
}

/**
 * What was scanned and is not on the document. A code that was read in vain lacks no longer once a piece of its goods has
 * come since, wherever it was picked, and lacks again when that is taken back.
 */
export function lacking(doc: OpenDocument): ReadCode[] {
  const { uncounted } = doc
  if (!uncounted.some(({ why }) => why)) return uncounted
  const pieces = countPieces(doc)
  const came = new Map<string, number>()
  return uncounted.filter(({ why, goods, had }) => {
    if (!why) return true
    const rest = came.get(goods) ?? left(pieces(goods), had)
    came.set(goods, rest - 1)
    return rest <= 0
  })
}

/** What was picked so far is done with: whoever takes it back later means that. */
export function settle(doc: OpenDocument): void {
  doc.uncounted = lacking(doc)
  const pieces = countPieces(doc)
  for (const read of doc.uncounted) read.had = pieces(read.goods)
}

/** Notes a code that was read, and `why` if that was in vain. */
export function note(code: string, doc: OpenDocument, why?: string): ReadCode {
  settle(doc)
  const goods = doc.uncounted.find(read => read.code === code)?.goods ?? code
  doc.uncounted.push({ code, why, goods, had: countPieces(doc)(goods) })
  return doc.uncounted.at(-1)!
}

/** What comes by this is none of what lacks; what comes over `most` is, as that was picked by hand. */
export function apart<T>(doc: OpenDocument, act: () => T, most = Infinity): T {
  const { uncounted } = doc
  const came = () => {
    const pieces = countPieces(doc)
    return uncounted.map(({ goods, had }) => left(pieces(goods), had))
  }
  const before = came()
  const result = act()
  for (const [i, now] of came().entries()) {
    const read = uncounted[i]!
    read.had = sum([read.had, Math.min(Math.max(left(now, before[i]), 0), most)])
  }
  return result
}
