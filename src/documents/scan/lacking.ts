/*
 * What was scanned and is not on the document. An example, with bottles whose barcode is 69, of which a bill has 2:
 *
 * beep   The code is read in vain, as on a page that takes none. It is noted, and that the bill `had` 2 then.
 * beep   Once more. 2 bottles lack, and are listed until they come.
 * +      One is picked by hand, wherever that is. The bill has 1 more than it had, and 1 lacks.
 * −      It is taken back, and 2 lack again.
 */

import { left, sum } from '@/common/values/numbers'
import type { OpenDocument, ReadCode } from '../document'

/** How many pieces the lines have by each code that they are known by. A size with a code of its own goes by that. */
function countPieces({ lines }: OpenDocument): (code: string) => number {
  const pieces = new Map<string, number>()
  for (const { productCode, skuCode, barCode, count } of lines)
    for (const code of new Set([productCode, skuCode || barCode]))
      if (code) pieces.set(code, sum([pieces.get(code), count]))
  return code => pieces.get(code) ?? 0
}

/** Something waits for its answer, or for a partner or a warehouse. */
export const areWaiting = ({ uncounted }: OpenDocument) => uncounted.some(({ why }) => !why)

/** What lacks by now, and what still waits for its answer. */
export function lacking(doc: OpenDocument): ReadCode[] {
  const { uncounted } = doc
  if (!uncounted.some(({ why }) => why)) return uncounted
  const pieces = countPieces(doc)
  const came = new Map<string, number>()
  return uncounted.filter(({ why, goodsCode, had }) => {
    if (!why) return true
    const rest = came.get(goodsCode) ?? left(pieces(goodsCode), had)
    came.set(goodsCode, rest - 1)
    return rest <= 0
  })
}

/** What was picked so far is done with: whoever takes it back later means that. */
export function settle(doc: OpenDocument): void {
  doc.uncounted = lacking(doc)
  const pieces = countPieces(doc)
  for (const read of doc.uncounted) read.had = pieces(read.goodsCode)
}

/** Notes a code that was read, and `why` if that was in vain. */
export function note(code: string, doc: OpenDocument, why?: string): ReadCode {
  settle(doc)
  const goodsCode = doc.uncounted.find(read => read.code === code)?.goodsCode ?? code
  doc.uncounted.push({ code, why, goodsCode, had: countPieces(doc)(goodsCode) })
  return doc.uncounted.at(-1)!
}

/** What comes by this is none of what lacks; what comes over `most` is, as that was picked by hand. */
export function apart<T>(doc: OpenDocument, act: () => T, most = Infinity): T {
  const { uncounted } = doc
  const came = () => {
    const pieces = countPieces(doc)
    return uncounted.map(({ goodsCode, had }) => left(pieces(goodsCode), had))
  }
  const before = came()
  const result = act()
  for (const [i, now] of came().entries()) {
    const read = uncounted[i]!
    read.had = sum([read.had, Math.min(Math.max(left(now, before[i]), 0), most)])
  }
  return result
}
