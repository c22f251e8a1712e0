/*
 * Checks login name and password and opens a session for the account.
 */
import { open, type Actions } from '../action.ts'
import { refuseIf } from '../refusal.ts'
import { guardTries, isPassword } from '../secrets.ts'
import { openSession } from '../session.ts'

export const signIn: Actions = {
  'Login/Login': open(({ db, body }) => {
    const loginName = body.required('loginName', '请输入账号')
    // Passwords are taken as typed, blanks included.
    const password = body.secret('passWord')
    const user = db.one(
      'SELECT userId, passwordHash, isLock FROM User WHERE loginName = ? AND isDel = 0',
      loginName,
    )
    // An unknown name passes null as its hash and has to fail here, since the lines below rely on
    // user being found. Both failures give the same message.
    refuseIf(
      !guardTries(`login ${loginName}`, () => isPassword(password, user?.passwordHash ?? null)),
      '账号或密码错误',
    )
    refuseIf(user!.isLock, '账号已停用')
    return openSession(db, user!.userId)
  }),
}
