import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'

/** Notes a new company with whoever recommended the app to it, if its code names somebody. */
export function noteInvite(db: Database, inviteCode: string, companyName: string): void {
  const inviter = inviteCode && db.one(sql`SELECT userId FROM User WHERE inviteCode = ${inviteCode}`)
  if (!inviter) return
  db.insert('Invite', { inviteId: randomUUID(), userId: inviter.userId, companyName, createTime: now() })
}

/** Rewards for companies that have bought the app, as long as nobody asked for them. */
const isOpen = raw`isBuy = 1 AND drawTime IS NULL`

/** Everybody sees the companies that came by his own code. */
export const invites: Actions = {
  'Invite/InvitePageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`inviteId, companyName, createTime, isBuy, drawTime IS NOT NULL AS isWithdraw`,
      from: sql`Invite`,
      where: new Where(sql`userId = ${user.userId}`),
      order: sql`createTime DESC, inviteId`,
    }),
  ),

  'Invite/WithDrawPageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: sql`inviteId, userName, companyName, amount / 1e4 AS amount, drawTime AS createTime`,
      from: sql`Invite JOIN User USING (userId)`,
      where: new Where(sql`userId = ${user.userId} AND drawTime IS NOT NULL`),
      order: sql`drawTime DESC, inviteId`,
    }),
  ),

  'Invite/InviteWithDrawTotalAmt': signedIn(({ db, user }) =>
    db.value(
      sql`SELECT coalesce(sum(amount), 0) / 1e4 FROM Invite WHERE userId = ${user.userId} AND ${isOpen}`,
    ),
  ),

  /** Asks for all that is open, once. It is paid outside of this service. */
  'Invite/SaveWithDraw': writing.signedIn(({ db, user }) => {
    const asked = db.run(
      sql`UPDATE Invite SET drawTime = ${now()} WHERE userId = ${user.userId} AND ${isOpen} AND amount > 0`,
    )
    refuseIf(!asked, '抱歉，金额不足，无法提现！')
  }),
}
