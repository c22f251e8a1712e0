import { randomUUID } from 'node:crypto'
import { Bare, withPassword, writing, type Actions, type Call } from '../action.ts'
import type { Body } from '../body.ts'
import {
  beginOpening,
  checkSmsCode,
  isOpening,
  keepCode,
  newDigits,
  newSmsCode,
  spendCode,
  wasSpent,
} from './checkCodes.ts'
import { openCompany } from './newCompany.ts'
import type { Database } from '../database.ts'
import { noteInvite } from './invites.ts'
import { pictureOf } from './pictureCode.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { forgetTries, newToken } from './secrets.ts'
import { endOtherSessions } from './session.ts'
import { sendSms } from './sms.ts'

export function mobile(body: Body, name: string): string {
  const phone = body.text(name)
  refuseIf(!/^1[2-9]\d{9}$/.test(phone), '手机号码格式不正确')
  return phone
}

function firstPassword({ body }: Pick<Call, 'body'>) {
  const password = body.secret('password')
  refuseIf(!password, '请输入密码')
  return { password }
}

/** The new password, typed twice. */
function newPassword({ body }: Pick<Call, 'body'>) {
  const typed = firstPassword({ body })
  refuseIf(typed.password !== body.secret('confirmPassword'), '两次输入的密码不一致')
  return typed
}

const setPassword = (db: Database, userId: string, passwordHash: string) =>
  db.update('User', { passwordHash, isModifyPwd: 1 }, { userId })

const accountOf = (db: Database, phone: string) =>
  db.one<{ userId: string }>(sql`SELECT userId FROM User WHERE loginName = ${phone} AND isDel = 0`)

/** How a shop opens its account and comes back to it without a password: picture code, text message, then the deed. */
export const register: Actions = {
  'Common/GetImageCheckCode': writing.open(({ db }) => {
    const [key, digits] = [randomUUID(), newDigits(4)]
    keepCode(db, `picture ${key}`, digits)
    return new Bare({ image: pictureOf(digits).toString('base64'), key })
  }),

  'Sms/Send': writing.open(call => {
    const { db, body, folder } = call
    const [picture, answer] = [`picture ${body.text('imageKey')}`, body.text('imageCode')]
    if (wasSpent(call, picture, answer)) return
    spendCode(call, picture, answer, '图片验证码错误')
    const phone = mobile(body, 'phone')
    const code = newSmsCode(db, phone, body.whole('type', 1) === 2 ? 2 : 1)
    sendSms(folder, phone, `【Karvo云进销存】验证码${code}，10分钟内有效，请勿告诉他人。`)
  }),

  'Register/Register': withPassword(
    firstPassword,
    writing.open(({ db, body, passwordHash }) => {
      const phone = mobile(body, 'userPhone')
      checkSmsCode(db, phone, 1, body.text('checkCode'))
      const account = accountOf(db, phone)
      // Whoever heard no answer presses again, and may have corrected his password.
      if (account && isOpening(db, account.userId)) return setPassword(db, account.userId, passwordHash)
      // Told only to who holds the phone.
      refuseIf(db.one(sql`SELECT 1 FROM User WHERE loginName = ${phone}`), '该手机号已注册')
      const companyName = body.text('companyName')
      beginOpening(db, openCompany(db, { phone, passwordHash, companyName }))
      noteInvite(db, body.text('inviteCode'), companyName || `尾号${phone.slice(-4)}的商家`)
    }),
  ),

  'FindPassword/GetLicenseCode': writing.open(({ db, body }) => {
    const phone = mobile(body, 'userPhone')
    // It stays good until its time is over: a new password whose answer got lost is set once more.
    checkSmsCode(db, phone, 2, body.text('checkCode'))
    orRefuse(accountOf(db, phone), '该手机号未注册')
    const licence = newToken()
    keepCode(db, `licence ${phone}`, licence)
    return licence
  }),

  'FindPassword/ResetPassword': withPassword(
    newPassword,
    writing.open(call => {
      const { db, body, passwordHash } = call
      const phone = mobile(body, 'userPhone')
      spendCode(call, `licence ${phone}`, body.text('lienceCode'), '验证已失效，请重新获取短信验证码')
      const { userId } = orRefuse(accountOf(db, phone), '该手机号未注册')
      setPassword(db, userId, passwordHash)
      endOtherSessions(db, userId)
      // Whoever forgot his password has often tried it too many times.
      forgetTries(db, `login ${userId}`)
    }),
  ),

  /** Sets, once, the password of an account that was opened with one tap. */
  'FindPassword/ResetOnceLoginInitPassword': withPassword(
    newPassword,
    writing.mainOnly(({ db, user, passwordHash }) => {
      const isInitial = db.value(
        sql`SELECT registerType = 1 AND isModifyPwd = 0 FROM User WHERE userId = ${user.userId}`,
      )
      refuseIf(!isInitial, '初始密码已修改')
      setPassword(db, user.userId, passwordHash)
      endOtherSessions(db, user.userId, user.session)
    }),
  ),
}
