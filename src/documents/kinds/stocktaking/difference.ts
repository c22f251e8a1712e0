import { isOn } from '@/common/session/settings'
import { decimal, toNumber } from '@/common/values/numbers'
import type { Tracking } from '@/documents/kind'
import type { Line } from '@/documents/line'
import { hasBatch } from '@/documents/tracking'

/** What was found beyond the books, in the line's unit; below 0 it is lost. */
export const difference = ({ count, avalidCount }: Pick<Line, 'count' | 'avalidCount'>) =>
  decimal(count).minus(decimal(avalidCount)).round(4).toNumber()

const isTracked = () => isOn('Batch') || isOn('Serial')

/** Only what is lost or found has batches and serial numbers to tell: lost ones are chosen, found ones written down. */
export const tracking = {
  batch: 'chosen',
  serials: line => (difference(line) > 0 ? 'entered' : 'stocked'),
  groups: [
    ['盘盈', line => difference(line) > 0],
    ['盘亏', line => difference(line) < 0],
  ],
  pieces: line => (isTracked() ? Math.round(Math.abs(difference(line)) * line.ratio) : 0),
  sends(line) {
    const { batch, serials, isExpiry, avalidCount } = line
    const found = difference(line)
    const [numbers, batches] =
      found > 0 ? ['surplusSerialno', 'surplusExpiry'] : ['lostSerialid', 'lostExpiry']
    const entry = { expiryId: batch?.expiryId, expiryNo: batch?.expiryNo, count: Math.abs(found) }
    return {
      currentCount: toNumber(avalidCount),
      ...(found && serials && { [numbers]: serials }),
      ...(found && isTracked() && isExpiry === 1 && hasBatch(line) && { [batches]: [entry] }),
    }
  },
} satisfies Tracking
