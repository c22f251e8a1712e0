import { watch } from 'vue'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { decimal } from '@/common/values/numbers'
import type { OpenDocument } from '@/documents/document'
import type { Line } from '@/documents/line'
import { difference } from './difference'

/** What the books say of a SKU in one warehouse, in main units. */
export interface BookStock {
  skuId: string
  realCount: number
  /** The moment of it: what turns out later about the time before changes what was found. */
  countedAt: string
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_Invtak_BookList: BookStock[]
  }
}

/** Keeps the lines of a stocktaking right while goods are counted on the pages above it. */
export function useCounting(doc: OpenDocument): void {
  watch(
    () => new Map(doc.lines.map(line => [line, line.count])),
    (counts, before) => {
      const counted = doc.lines.filter(line => counts.get(line) !== before.get(line))
      for (const line of counted) line.sends = undefined
      if (counted.length) void readBooks(doc)
    },
  )
  watch(
    () => countedOn(doc),
    () => {
      for (const line of doc.lines) line.sends = undefined
      void readBooks(doc)
    },
  )
  keepSerials(doc)
}

/** The past day on which somebody says that he has counted. A draft shows the day on which it was begun. */
const countedOn = ({ pickedDate, sends }: OpenDocument) =>
  pickedDate === sends.draftDate ? null : pickedDate

const reading = new WeakMap<OpenDocument, Promise<boolean>>()

/**
 * Goods are set against the books of the moment when they are counted, each time anew: the list on which they were found
 * may have been open for an hour, and the shop goes on selling. False: there was no answer; then the next count asks
 * again, or the save.
 */
export function readBooks(doc: OpenDocument): Promise<boolean> {
  const answer = reading.get(doc) ?? readUnread(doc).finally(() => reading.delete(doc))
  reading.set(doc, answer)
  return answer
}

async function readUnread(doc: OpenDocument): Promise<boolean> {
  const lines = doc.lines.filter(line => !line.sends)
  if (!lines.length) return true
  const counts = lines.map(({ count }) => count)
  const date = countedOn(doc)
  const reply = await post($appUrl.URL_Invtak_BookList, {
    warehouseId: doc.warehouseId,
    skuIds: lines.map(({ skuId }) => skuId),
    invtakDate: date,
  })
  if (!reply.invStaus) return false
  const books = new Map(reply.returnData.map(book => [book.skuId, book]))
  for (const [i, line] of lines.entries()) {
    // It was counted on meanwhile, or on another day.
    if (line.count !== counts[i] || date !== countedOn(doc)) continue
    const { realCount = 0, countedAt } = books.get(line.skuId) ?? {}
    line.avalidCount = decimal(realCount).div(line.ratio).toNumber()
    line.sends = { countedAt }
  }
  return readUnread(doc)
}

/**
 * Missing numbers are no found ones: a line that turns from a loss to a gain begins without any. What was chosen comes
 * back with the loss, since a count passes through others while it is typed.
 */
function keepSerials(doc: OpenDocument): void {
  const known = new WeakMap<Line, { way: number; serials: Map<number, Line['serials']> }>()
  watch(
    () => doc.lines.map(line => ({ line, way: Math.sign(difference(line)) })),
    lines => {
      for (const { line, way } of lines) {
        const before = known.get(line)
        if (!before) known.set(line, { way, serials: new Map() })
        else if (before.way !== way) {
          before.serials.set(before.way, line.serials)
          line.serials = before.serials.get(way) ?? null
          before.way = way
        }
      }
    },
    { immediate: true },
  )
}
