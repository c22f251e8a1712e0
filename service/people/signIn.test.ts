/*
 * Tests signing in from end to end: one-tap tokens, limits on guessed passwords, the queue for
 * hashing, demo accounts and how long a session lasts. Most tests make their own company with
 * testCompany and send actions by name, so a refusal shows up as a thrown message. Stubbed
 * variables and fake timers outlive a test, so those that set them put them back at their end.
 */
import { createHmac } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { answer } from '../answer.ts'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'
import { hashPasswordAside } from './secrets.ts'

/** What the carrier's number service hands to the phone. */
function vouch(phone: string, openId: string, key: string, until = Date.now() + 60_000) {
  const words = `${phone}.${until}`
  const signature = createHmac('sha256', key).update(`${words}.${openId}`).digest('base64url')
  // The openId is signed but is no part of the token, so the same token sent with another openId
  // fails.
  return { accessToken: `${words}.${signature}`, openId }
}

test('one tap signs in the phone that the carrier vouches for, and a new account sets its password once', () => {
  const { ask, as } = testCompany()
  const sent = vouch('13700000000', 'open', 'shared')
  expect(() => ask('Login/OneKeyLogin', sent)).toThrow('一键登录未开通')

  vi.stubEnv('NUMBER_SERVICE_KEY', 'shared')
  expect(() => ask('Login/OneKeyLogin', vouch('13700000000', 'open', 'guessed'))).toThrow('验证失败')
  expect(() => ask('Login/OneKeyLogin', { ...sent, openId: 'other' })).toThrow('验证失败')
  // The signature is right here; only the time, one millisecond after 1970 began, is past.
  expect(() => ask('Login/OneKeyLogin', vouch('13700000000', 'open', 'shared', 1))).toThrow('已过期')
  const session = ask('Login/OneKeyLogin', sent)
  expect(session).toMatchObject({ loginName: '13700000000', isAdmin: 1, registerType: 1, isModifyPwd: 0 })
  // The phone has an account by now, so no second company is opened.
  expect(ask('Login/OneKeyLogin', sent).currentUserId).toBe(session.currentUserId)
  vi.unstubAllEnvs()

  const owner = as(session.currentUserId)
  // Until then the account has none, and whoever knows the phone number types none.
  expect(() => ask('Login/Login', { loginName: '13700000000', passWord: '' })).toThrow('账号或密码错误')
  expect(() => owner('SysReset/Reset', { passWord: '' })).toThrow('密码错误')

  const passwords = (password: string, confirmPassword = password) => ({
    userPhone: '13900000000',
    password,
    confirmPassword,
  })
  expect(() => owner('FindPassword/ResetOnceLoginInitPassword', passwords('a', 'b'))).toThrow('不一致')
  owner('FindPassword/ResetOnceLoginInitPassword', passwords('mine'))
  expect(() => owner('FindPassword/ResetOnceLoginInitPassword', passwords('again'))).toThrow('初始密码已修改')
  // The phone in the body names another company's account: it keeps its password.
  expect(ask('Login/Login', { loginName: '13900000000', passWord: 'secret' })).toBeTruthy()
  expect(ask('Login/Login', { loginName: '13700000000', passWord: 'mine' })).toMatchObject({ isModifyPwd: 1 })
})

test('a stranger who guesses is stopped, and locks out neither the owner’s phone nor other addresses', () => {
  const { db, folder } = testCompany()
  const signIn = (passWord: string, sender: string, phoneKey = '') =>
    answer(db, folder, 'Login/Login', '', { loginName: '13900000000', passWord, phoneKey }, sender)
  signIn('secret', 'shop', 'owner’s phone')
  // These use up the ten tries of the address "shop" and also count towards the account's hundred.
  for (let tries = 0; tries < 10; tries++) expect(() => signIn('guess', 'shop')).toThrow('账号或密码错误')
  // Even the right password is refused, since refuseTried runs before any hash is compared.
  expect(() => signIn('secret', 'shop')).toThrow('错误次数过多')
  // The loop below expects a hundred more guesses to be heard although ten are spent, so this
  // success has to clear the account's count.
  expect(signIn('secret', 'home')).toBeTruthy()

  // From many addresses at once he has a hundred tries, and the owner's phone still gets in.
  for (let tries = 0; tries < 100; tries++)
    expect(() => signIn('guess', `bot ${tries}`)).toThrow('账号或密码错误')
  expect(() => signIn('secret', 'home')).toThrow('错误次数过多')
  // As an address "shop" is spent, but this key was noted in KnownPhone at the first sign-in and
  // has tries of its own.
  expect(signIn('secret', 'shop', 'owner’s phone')).toBeTruthy()
})

test('one address that signs in again and again keeps nobody else waiting at the door', async () => {
  const signIns = Array.from({ length: 21 }, () => hashPasswordAside('guess', null, 'bot'))
  // Twenty may wait for one address. Taking the refused one out of the list lets Promise.all
  // succeed below.
  await expect(signIns.pop()).rejects.toThrow('登录的人太多')
  expect(await hashPasswordAside('secret', null, 'shop')).toBeTruthy()
  await Promise.all(signIns)
})

test('demo accounts open without a password only where the service offers them', () => {
  const { ask, db } = testCompany()
  const demo = { loginName: '13900000000' }
  expect(() => ask('Login/DemoLogin', demo)).toThrow('演示账号未开放')
  vi.stubEnv('DEMO_ACCOUNTS', '1')
  expect(() => ask('Login/DemoLogin', demo)).toThrow('演示账号不存在')
  db.run(sql`UPDATE Company SET isDemo = 1`)
  expect(ask('Login/DemoLogin', demo)).toMatchObject({ isDemo: 1 })
  vi.unstubAllEnvs()
})

test('whoever works stays signed in, also if he only reads; a phone that lay for a month signs in again', () => {
  vi.useFakeTimers()
  const { ask } = testCompany()
  const days = (count: number) => vi.advanceTimersByTime(count * 86_400_000)
  // Seventy days pass, more than the 30 that a session lasts: each weekly read moves its end to 30
  // days ahead.
  for (let week = 0; week < 10; week++) {
    days(7)
    ask('Company/Detail')
  }
  days(31)
  expect(() => ask('Company/Detail')).toThrow('登录已失效')
  vi.useRealTimers()
})
