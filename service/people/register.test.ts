/*
 * Plays through opening an account and replacing a forgotten password, from the picture answer
 * through the text message to signing in. phoneOf stands in for the person with the phone: it
 * stores a known picture answer, asks for a message and reads the code from the outbox file. Time
 * is faked, so waiting and expiry are a matter of calling minutes. Many steps depend on the ones
 * before, because codes are spent, wrong guesses are counted and a first sign-in closes the
 * opening.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { sql } from '../sql.ts'
import { keepCode } from './checkCodes.ts'
import { testCompany } from '../testing.ts'

beforeEach(() => {
  // The fake clock covers Date.now too, so deadlines pass when a test advances it.
  vi.useFakeTimers()
  // Silences the log and records its calls, which the first test searches for the code.
  vi.spyOn(console, 'log').mockReturnValue()
})
afterEach(() => vi.useRealTimers())

const minutes = (count: number) => vi.advanceTimersByTime(count * 60_000)

/** Solves a picture and reads the text message that the phone then gets. */
function phoneOf(company: ReturnType<typeof testCompany>) {
  const outbox = join(company.folder, 'sms-outbox.txt')
  return {
    send(phone: string, type: 1 | 2, tryId?: string): string {
      // The key has to match `picture ${imageKey}` in Sms/Send. An answer is good for one message,
      // so each send stores it anew.
      keepCode(company.db, 'picture key', '0420')
      company.ask('Sms/Send', { phone, type, imageKey: 'key', imageCode: '0420', tryId })
      // The outbox collects all messages, so the last match is the newest; slice(3) drops the
      // three characters before the six digits.
      return readFileSync(outbox, 'utf8')
        .match(/验证码(\d{6})/g)!
        .at(-1)!
        .slice(3)
    },
    outbox,
  }
}

test('a text message costs one right picture answer, goes out once a minute, and the log does not tell its code', () => {
  const company = testCompany()
  const { ask } = company
  const { send, outbox } = phoneOf(company)
  const phone = '13700000001'
  keepCode(company.db, 'picture key', '0420')
  expect(() => ask('Sms/Send', { phone, imageKey: 'key', imageCode: '0421' })).toThrow('图片验证码错误')
  // The right answer fails now because the wrong one has used the picture up.
  expect(() => ask('Sms/Send', { phone, imageKey: 'key', imageCode: '0420' })).toThrow('图片验证码错误')
  expect(existsSync(outbox)).toBe(false)

  const code = send(phone, 1)
  expect(vi.mocked(console.log).mock.calls.flat().join()).not.toContain(code)
  expect(() => send(phone, 1)).toThrow('太频繁')
  // The minute is counted for each purpose: a code for a new password goes out although one for
  // registering was just sent.
  send(phone, 2)
  minutes(1)
  send(phone, 1)
})

test('the code of the text message opens one company, for its own phone and in its own time', () => {
  const company = testCompany()
  const { ask } = company
  const { send } = phoneOf(company)
  const register = (userPhone: string, checkCode: string) =>
    ask('Register/Register', { userPhone, checkCode, password: 'new one' })
  const phone = '13700000002'

  const late = send(phone, 1)
  // Ten minutes to the dot are already too late.
  minutes(10)
  expect(() => register(phone, late)).toThrow('已失效')

  const code = send(phone, 1)
  expect(() => register('13700000003', code)).toThrow('已失效')
  // A wrong code does not use up the right one, which works on the next line.
  expect(() => register(phone, code + '0')).toThrow('短信验证码错误')
  register(phone, code)
  const session = ask('Login/Login', { loginName: phone, passWord: 'new one' })
  expect(session).toMatchObject({ isAdmin: 1, registerType: 0, isModifyPwd: 1 })
  const first = company.as(session.currentUserId)
  for (const needed of ['Custom', 'Warehouse', 'Account', 'Unit'])
    expect(first(`${needed}/PageQuery`).total, needed).toBeGreaterThan(0)
  // The code has not run out, but after the sign-in above it no longer sets a password.
  expect(() => register(phone, code)).toThrow('该手机号已注册')
  minutes(1)
  expect(() => register(phone, send(phone, 1))).toThrow('该手机号已注册')
})

test('whoever hears no answer presses again, and is not told that his code is no longer valid', () => {
  const company = testCompany()
  const { db, ask } = company
  const userPhone = '13700000006'
  const checkCode = phoneOf(company).send(userPhone, 1, 'sends')
  const picture = { phone: userPhone, type: 1, imageKey: 'key', imageCode: '0420' }
  // The same tryId counts as the same press: Sms/Send returns early, before the spent picture or
  // the one-minute limit could refuse it. Another tryId is refused.
  ask('Sms/Send', { ...picture, tryId: 'sends' })
  expect(() => ask('Sms/Send', { ...picture, tryId: 'another' })).toThrow('图片验证码错误')
  const register = (password: string, code = checkCode) =>
    company.ask('Register/Register', { userPhone, checkCode: code, password })
  const signIn = (passWord: string) => company.ask('Login/Login', { loginName: userPhone, passWord })
  register('frist')
  // Even while the password can still be corrected, each repeat has to bring the right code.
  expect(() => register('stranger', checkCode + '0')).toThrow('短信验证码错误')
  register('first')
  // The company of testCompany and the new one: the repeat replaced the password and opened no
  // third.
  expect(db.value(sql`SELECT count(*) FROM Company`)).toBe(2)
  expect(() => signIn('frist')).toThrow('账号或密码错误')
  signIn('first')
  // From now on it is somebody's account, and no code for a new one touches it.
  expect(() => register('stranger')).toThrow('该手机号已注册')
  signIn('first')

  const proof = { userPhone, checkCode: phoneOf(company).send(userPhone, 2) }
  company.ask('FindPassword/GetLicenseCode', proof)
  // The same code is accepted twice, and the licence from the second answer is the one used below.
  const lienceCode = ask('FindPassword/GetLicenseCode', proof)
  const passwords = { password: 'second', confirmPassword: 'second' }
  company.ask('FindPassword/ResetPassword', { userPhone, lienceCode, ...passwords })
  signIn('second')
})

test('after ten wrong codes the right one has to wait too', () => {
  const company = testCompany()
  const phone = '13700000004'
  const code = phoneOf(company).send(phone, 1)
  const register = (checkCode: string) =>
    company.ask('Register/Register', { userPhone: phone, checkCode, password: 'new one' })
  // The tenth wrong code is still answered as wrong. From then on the count is checked before the
  // code is compared, so the right one is refused as well.
  for (let tries = 0; tries < 10; tries++) expect(() => register('none')).toThrow('短信验证码错误')
  expect(() => register(code)).toThrow('错误次数过多')
})

test('a forgotten password is replaced once, and every open session ends', () => {
  const company = testCompany()
  const { ask } = company
  const { send } = phoneOf(company)
  const userPhone = '13900000000'
  const reset = (lienceCode: string, confirmPassword = 'new one') =>
    ask('FindPassword/ResetPassword', { userPhone, lienceCode, password: 'new one', confirmPassword })
  // Uses up the sign-in tries. If the reset did not clear them, the last sign-in with the new
  // password would be refused too.
  for (let tries = 0; tries < 10; tries++)
    expect(() => ask('Login/Login', { loginName: userPhone, passWord: 'forgotten' })).toThrow()

  const licence: string = ask('FindPassword/GetLicenseCode', { userPhone, checkCode: send(userPhone, 2) })
  // The two passwords are compared before the licence is spent, so a typing error does not cost
  // it.
  expect(() => reset(licence, 'other')).toThrow('两次输入的密码不一致')
  reset(licence)
  expect(() => reset(licence)).toThrow('已失效')
  expect(() => ask('AppParam/List')).toThrow('请重新登录')
  ask('Login/Login', { loginName: userPhone, passWord: 'new one' })

  const stranger = '13700000005'
  // The message does go out to an unknown number; that it has no account is told only to who can
  // read the code.
  expect(() =>
    ask('FindPassword/GetLicenseCode', { userPhone: stranger, checkCode: send(stranger, 2) }),
  ).toThrow('该手机号未注册')
})
