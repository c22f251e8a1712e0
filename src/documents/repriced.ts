import { refuse } from '@/common/page/refuse'
import { goodsTitle } from '@/common/trade/specifications'
import type { OpenDocument } from './document'
import type { Check } from './kind'
import type { Line } from './line'
import { lineAmounts } from './money'
import { linesBegun } from './newLines'

/** Reads what the lines cost, and by which unit. Asked later, it names the goods of which that is something else by then. */
export function readCosts(doc: OpenDocument): () => string[] {
  const lines = () => [...doc.lines, ...(doc.swappedFor?.lines ?? [])]
  const costOf = (line: Line) => `${lineAmounts(line).realAmt} ${line.unitId}`
  const read = new Map(lines().map(line => [line.id, costOf(line)]))
  return () =>
    lines()
      .filter(line => costOf(line) !== read.get(line.id))
      .map(goodsTitle)
}

/** What is saved is what the user has read: he looks again when goods cost something else by now. */
export const refuseRepriced = (names: string[]) =>
  refuse('', `${[...new Set(names)].join('、')}：单价已更新，请核对后再保存`)

/** Asks for what may change them. False: that could not be had, or he has to look again. */
export async function keepCosts(doc: OpenDocument, ask: () => Promise<boolean>): Promise<boolean> {
  const repriced = readCosts(doc)
  if (!(await ask())) return false
  return !repriced().length || refuseRepriced(repriced())
}

/** On a slow network prices may still be on their way when he saves. */
export const pricesAreRead: Check = doc => keepCosts(doc, async () => linesBegun(doc))
