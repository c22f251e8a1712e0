import { randomBytes } from 'node:crypto'
import { open, type Actions } from '../action.ts'
import { openCompany } from '../company/newCompany.ts'
import { vouchedPhone } from './numberService.ts'
import { found, refuseIf } from '../refusal.ts'
import { guardTries, isPassword } from './secrets.ts'
import { openSession } from './session.ts'

export const signIn: Actions = {
  'Login/Login': open(({ db, body }) => {
    const loginName = body.required('loginName', '请输入账号')
    // Passwords are taken as typed, blanks included.
    const password = body.secret('passWord')
    const user = db.one(
      'SELECT userId, passwordHash, isLock FROM User WHERE loginName = ? AND isDel = 0',
      loginName,
    )
    refuseIf(
      !guardTries(`login ${loginName}`, () => isPassword(password, user?.passwordHash ?? null)),
      '账号或密码错误',
    )
    refuseIf(user!.isLock, '账号已停用')
    return openSession(db, user!.userId)
  }),

  /** Demo accounts have no password, so they are open only where the service was started with them. */
  'Login/DemoLogin': open(({ db, body }) => {
    refuseIf(process.env.DEMO_ACCOUNTS !== '1', '演示账号未开放')
    const user = db.one(
      `SELECT userId FROM User JOIN Company USING (companyId)
       WHERE loginName = ? AND isDemo = 1 AND isLock = 0 AND isDel = 0`,
      body.text('loginName'),
    )
    return openSession(db, found(user, '演示账号不存在').userId)
  }),

  /** Signs in whoever holds the phone; its first use opens a company, with a password that nobody knows yet. */
  'Login/OneKeyLogin': open(({ db, body }) => {
    const phone = vouchedPhone(body.text('accessToken'), body.text('openId'))
    const user = db.one('SELECT userId, isLock FROM User WHERE loginName = ? AND isDel = 0', phone)
    refuseIf(user?.isLock, '账号已停用')
    const password = randomBytes(16).toString('hex')
    return openSession(db, user?.userId ?? openCompany(db, { phone, password, registerType: 1 }))
  }),
}
