/*
 * Inserts the invited shops straight into the Invite table under the admin's userId, so that user
 * must exist first.
 */
import { randomUUID } from 'node:crypto'
import type { Database } from '../database.ts'
import { scale } from '../body.ts'
import { sql } from '../sql.ts'
import { now } from '../time.ts'
import { dayAgo } from './arrivals.ts'
import type { Act } from './act.ts'

/** Shops that came on the owner's recommendation: two have bought the app, and one reward was asked for. */
const shops = [
  { companyName: '江湾五金店', daysAgo: 40, amount: 100, askedAgo: 12 },
  { companyName: '小满水果铺', daysAgo: 21, amount: 100 },
  { companyName: '阿芳早餐', daysAgo: 3 },
]

export function invitedShops(_act: Act, { db }: { db: Database }): void {
  const userId = db.value<string>(sql`SELECT userId FROM User WHERE isAdmin = 1`)
  // A missing amount counts as 0 and so also sets isBuy to 0. Amounts are multiplied by scale here
  // because they go directly into the table; without askedAgo, drawTime stays null.
  for (const { companyName, daysAgo, amount = 0, askedAgo } of shops)
    db.insert('Invite', {
      inviteId: randomUUID(),
      userId,
      companyName,
      createTime: now(dayAgo(daysAgo)),
      isBuy: amount ? 1 : 0,
      amount: amount * scale,
      drawTime: askedAgo ? now(dayAgo(askedAgo)) : null,
    })
}
