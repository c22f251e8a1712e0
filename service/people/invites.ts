import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import { pageOf, Where } from '../query.ts'
import { refuseIf } from '../refusal.ts'
import { now } from '../time.ts'

/** Notes a new company with whoever recommended the app to it, if its code names somebody. */
export function noteInvite(db: Database, inviteCode: string, companyName: string): void {
  const inviter = inviteCode && db.one('SELECT userId FROM User WHERE inviteCode = ?', inviteCode)
  if (!inviter) return
  db.insert('Invite', { inviteId: randomUUID(), userId: inviter.userId, companyName, createTime: now() })
}

/** Rewards for companies that have bought the app, as long as nobody asked for them. */
const isOpen = 'userId = ? AND isBuy = 1 AND drawTime IS NULL'

/** Everybody sees the companies that came by his own code. */
export const invites: Actions = {
  'Invite/InvitePageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: 'inviteId, companyName, createTime, isBuy, drawTime IS NOT NULL AS isWithdraw',
      from: 'Invite',
      where: new Where('userId = ?', user.userId),
      order: 'createTime DESC, inviteId',
    }),
  ),

  'Invite/WithDrawPageQuery': signedIn(({ db, user, body }) =>
    pageOf(db, body, {
      select: 'inviteId, userName, companyName, amount / 1e4 AS amount, drawTime AS createTime',
      from: 'Invite JOIN User USING (userId)',
      where: new Where('userId = ? AND drawTime IS NOT NULL', user.userId),
      order: 'drawTime DESC, inviteId',
    }),
  ),

  'Invite/InviteWithDrawTotalAmt': signedIn(({ db, user }) =>
    db.value(`SELECT coalesce(sum(amount), 0) / 1e4 FROM Invite WHERE ${isOpen}`, user.userId),
  ),

  /** Asks for all that is open, once. It is paid outside of this service. */
  'Invite/SaveWithDraw': writing.signedIn(({ db, user }) => {
    const asked = db.run(`UPDATE Invite SET drawTime = ? WHERE ${isOpen} AND amount > 0`, now(), user.userId)
    refuseIf(!asked, '抱歉，金额不足，无法提现！')
  }),
}
