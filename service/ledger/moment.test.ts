/*
 * Checks that each new time is later than the books and the time before it, though the clock runs
 * an hour behind.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { shop } from '../documents/testShop.ts'
import { sql } from '../sql.ts'

test('what moves comes after all that is in the books, also from another process whose clock was set back', async () => {
  const { db, sell, line } = shop()
  onTestFinished(() => void vi.useRealTimers())
  sell([line(1, 3)])
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - 3_600_000 })
  // The fresh import starts with `last` at 0, so only the books can push the time past the clock.
  vi.resetModules()
  const { moment } = await import('./moment.ts')
  const newest = () => db.value<string>(sql`SELECT max(movedAt) FROM StockMove`)
  const [first, next] = [moment(db), moment(db)]
  expect([newest(), first, next].toSorted()).toEqual([newest(), first, next])
  // Sorting alone would let equal times pass.
  expect(new Set([newest(), first, next]).size).toBe(3)
  const countedAt = `${first.slice(0, 4)}-12-31T23:59:59.999999`
  db.run(sql`UPDATE DocLine SET countedAt = ${countedAt} WHERE skuId = 'water'`)
  expect(moment(db)).toBe(`${Number(first.slice(0, 4)) + 1}-01-01T00:00:00.000000`)
})
