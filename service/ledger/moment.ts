import type { Database } from '../database.ts'
import { raw } from '../sql.ts'
import { now } from '../time.ts'

/** The newest movement or count in the books. */
const newest = raw`SELECT max(at) FROM (
  SELECT max(movedAt) AS at FROM StockMove
  UNION ALL SELECT max(backAt) FROM StockMove WHERE backAt IS NOT NULL
  UNION ALL SELECT max(countedAt) FROM DocLine WHERE countedAt IS NOT NULL)`

/** In millionths of a second, as the shop's clock shows them. */
const toNumber = (time: string) =>
  Date.parse(`${time.slice(0, 19)}Z`) * 1000 + Number(time.slice(20).padEnd(6, '0'))

let last = 0

/**
 * Now, to the last fraction: "2026-05-01T09:30:00.000001". It comes after all that is in the books, also where another
 * process wrote that a moment ago, or the clock was set back; so of a count and a movement one is always the earlier.
 */
export function moment(db: Database): string {
  const at = new Date()
  const clock = toNumber(now(at)) + at.getMilliseconds() * 1000
  const known = db.value<string | null>(newest)
  last = Math.max(last + 1, clock, (known && toNumber(known) + 1) || 0)
  return new Date(Math.floor(last / 1000)).toISOString().slice(0, 23) + String(last % 1000).padStart(3, '0')
}
