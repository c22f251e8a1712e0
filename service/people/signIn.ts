import { signedIn, withPassword, writing, type Actions, type Call } from '../action.ts'
import { openCompany } from './newCompany.ts'
import type { Database } from '../database.ts'
import { vouchedPhone } from './numberService.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { guess, hashToken, isSameHash, refuseTried, type Tries } from './secrets.ts'
import { openSession, sessionOf } from './session.ts'

interface Account {
  userId: string
  passwordHash: string | null
  isLock: number
}

const accountOf = (db: Database, loginName: string) =>
  db.one<Account>(
    sql`SELECT userId, passwordHash, isLock FROM User WHERE loginName = ${loginName} AND isDel = 0`,
  )

/**
 * A phone that has signed in before has tries of its own, so that no stranger locks it out. All others share those of
 * their address, and those of the account.
 */
function triesOf({ db, body, sender }: Pick<Call, 'db' | 'body' | 'sender'>, account: string): Tries {
  const phoneHash = hashToken(body.secret('phoneKey'))
  const known = db.one(sql`SELECT 1 FROM KnownPhone WHERE userId = ${account} AND phoneHash = ${phoneHash}`)
  if (known) return { [`login ${account} ${phoneHash}`]: 10 }
  return { [`login ${account} ${sender}`]: 10, [`login ${account} *`]: 100 }
}

export const signIn: Actions = {
  'Login/Login': withPassword(
    call => {
      const { db, body } = call
      const loginName = body.required('loginName', '请输入账号')
      const account = accountOf(db, loginName)
      refuseTried(db, triesOf(call, account?.userId ?? loginName))
      // Passwords are taken as typed, blanks included.
      return { password: body.secret('passWord'), known: account?.passwordHash }
    },
    writing.open(call => {
      const { db, body, passwordHash } = call
      const loginName = body.text('loginName')
      const account = accountOf(db, loginName)
      const isRight = isSameHash(passwordHash, account?.passwordHash ?? null)
      guess(db, triesOf(call, account?.userId ?? loginName), isRight, '账号或密码错误')
      const { userId, isLock } = account!
      refuseIf(isLock, '账号已停用')
      const phoneKey = body.secret('phoneKey')
      if (phoneKey) db.run(sql`INSERT OR IGNORE INTO KnownPhone VALUES (${userId}, ${hashToken(phoneKey)})`)
      return openSession(db, userId)
    }),
  ),

  /** What the phone keeps of its session, as it is now: rights may have changed since it signed in. */
  'Login/Detail': signedIn(({ db, user }) => sessionOf(db, user.userId)),

  'Login/Logout': writing.signedIn(({ db, user }) => {
    db.run(sql`DELETE FROM Session WHERE tokenHash = ${user.session}`)
  }),

  /** Demo accounts have no password, so they are open only where the service was started with them. */
  'Login/DemoLogin': writing.open(({ db, body }) => {
    refuseIf(process.env.DEMO_ACCOUNTS !== '1', '演示账号未开放')
    const user = db.one(
      sql`SELECT userId FROM User JOIN Company USING (companyId)
        WHERE loginName = ${body.text('loginName')} AND isDemo = 1 AND isLock = 0 AND isDel = 0`,
    )
    return openSession(db, orRefuse(user, '演示账号不存在').userId)
  }),

  /** Signs in whoever holds the phone; its first use opens a company, which has no password yet. */
  'Login/OneKeyLogin': writing.open(({ db, body }) => {
    const phone = vouchedPhone(body.text('accessToken'), body.text('openId'))
    const account = accountOf(db, phone)
    refuseIf(account?.isLock, '账号已停用')
    return openSession(db, account?.userId ?? openCompany(db, { phone, registerType: 1 }))
  }),
}
