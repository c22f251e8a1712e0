import { toNumber } from '@/common/values/numbers'
import type { Tracking } from './kind'
import type { Line } from './line'

/** Goods leave stock: their batches and serial numbers are chosen out of what lies there. */
export const leaving: Tracking = { batch: 'chosen', serials: () => 'stocked' }
/** New goods bring batches and serial numbers along, which are written down. */
export const arriving: Tracking = { batch: 'entered', serials: () => 'entered' }

/** Sold goods come back: their numbers are chosen out of those sold, their batches are written down again. */
export const comingBack: Tracking = { batch: 'entered', serials: () => 'sold' }

type Gap = 'serial' | 'batch' | null

/** How many serial numbers a line needs, unless its kind says otherwise. */
export const countOf = ({ count }: Line) => toNumber(count)

/** What the user is asked about before saving: serial numbers that do not match the count, then missing batches. */
export function trackingGap(lines: Line[], pieces = countOf): Gap {
  const isOpen = (line: Line) => line.isSerial === 1 && (line.serials?.length ?? 0) !== pieces(line)
  if (lines.some(isOpen)) return 'serial'
  return lines.some(line => line.isExpiry === 1 && pieces(line) && !hasBatch(line)) ? 'batch' : null
}

/** A batch counts once it is chosen, or written down with number, date and shelf life. */
export const hasBatch = ({ batch }: Pick<Line, 'batch'>) =>
  !!batch &&
  (!!batch.expiryId || (!!batch.expiryNo && !!batch.productDate && toNumber(batch.validDayNum) > 0))

/** What a line can take: no batch gives more than it holds. */
export const available = ({ avalidCount, batch }: Line) =>
  batch?.avalidCount === undefined
    ? toNumber(avalidCount)
    : Math.min(batch.avalidCount, toNumber(avalidCount))

/** On leaving the cart numbers must match where there are any; lines nobody was asked about come second. */
export function serialProblem(lines: Line[], pieces = countOf): 'mismatch' | 'missing' | null {
  const tracked = lines.filter(line => line.isSerial === 1)
  if (tracked.some(line => line.serials && line.serials.length !== pieces(line))) return 'mismatch'
  return tracked.some(line => !line.serials) ? 'missing' : null
}
