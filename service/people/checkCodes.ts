import { randomInt } from 'node:crypto'
import type { Call } from '../action.ts'
import type { Database } from '../database.ts'
import { refuseIf, Refusal, WrongGuess } from '../refusal.ts'
import { sql } from '../sql.ts'
import { guess, hashToken } from './secrets.ts'

const lifetime = 10 * 60_000
const pause = 60_000

interface Kept {
  codeHash: string
  since: number
}

/** The code that was given out for a subject, as long as it is good. */
const keptCode = (db: Database, subject: string) =>
  db.one<Kept>(
    sql`SELECT codeHash, since FROM CheckCode WHERE subject = ${subject} AND since > ${Date.now() - lifetime}`,
  )

const forgetCode = (db: Database, subject: string) =>
  db.run(sql`DELETE FROM CheckCode WHERE subject = ${subject}`)

/** Keeps a code until it is used, for ten minutes at most. */
export function keepCode(db: Database, subject: string, code: string): void {
  const since = Date.now()
  db.run(sql`DELETE FROM CheckCode WHERE since <= ${since - lifetime}`)
  db.run(sql`INSERT OR REPLACE INTO CheckCode VALUES (${subject}, ${hashToken(code)}, ${since})`)
}

type Asked = Pick<Call, 'db' | 'path' | 'body'>

const spent = (subject: string) => `spent ${subject}`

/**
 * Whether a code was spent by the same call before, whose answer got lost: then what it was for is done, and whoever presses
 * again is not told that his code is no longer valid.
 */
export function wasSpent(call: Asked, subject: string, code: string): boolean {
  const tryOfIt = tryWith(call, code)
  return !!tryOfIt && keptCode(call.db, spent(subject))?.codeHash === hashToken(tryOfIt)
}

/** A code opens nothing else than it was spent for, and for nobody else. */
function tryWith({ path, body }: Asked, code: string): string {
  const tryId = body.text('tryId', 50)
  return tryId && [path, tryId, code].join()
}

/** Refuses all but the code given out for the subject; asking once uses it up, right or wrong. */
export function spendCode(call: Asked, subject: string, code: string, message: string): void {
  const { db } = call
  const kept = keptCode(db, subject)
  forgetCode(db, subject)
  if (kept?.codeHash !== hashToken(code)) throw new WrongGuess(message)
  keepCode(db, spent(subject), tryWith(call, code))
}

export const newDigits = (length: number) => String(randomInt(10 ** length)).padStart(length, '0')

/** What a text message's code is for; one for each purpose is valid at a time. */
type SmsPurpose = 1 | 2
const smsSubject = (phone: string, purpose: SmsPurpose) => `sms ${purpose} ${phone}`

/** A new code for a phone, at most one a minute. */
export function newSmsCode(db: Database, phone: string, purpose: SmsPurpose): string {
  const subject = smsSubject(phone, purpose)
  refuseIf((keptCode(db, subject)?.since ?? 0) + pause > Date.now(), '短信发送太频繁，请一分钟后再试')
  const code = newDigits(6)
  keepCode(db, subject, code)
  return code
}

/** The phone's code from its text message: it may be mistyped, but not tried out. */
export function checkSmsCode(db: Database, phone: string, purpose: SmsPurpose, typed: string): void {
  const subject = smsSubject(phone, purpose)
  const kept = keptCode(db, subject)
  if (!kept) throw new Refusal('短信验证码已失效，请重新获取')
  guess(db, { [subject]: 10 }, kept.codeHash === hashToken(typed), '短信验证码错误')
}

/** The same code for what it is good for once. */
export function spendSmsCode(call: Asked, phone: string, typed: string): void {
  const subject = smsSubject(phone, 1)
  if (wasSpent(call, subject, typed)) return
  checkSmsCode(call.db, phone, 1, typed)
  forgetCode(call.db, subject)
  keepCode(call.db, spent(subject), tryWith(call, typed))
}

/** An account that was just registered is still being opened, until somebody signs in. */
const opening = (userId: string) => `opening ${userId}`
export const beginOpening = (db: Database, userId: string) => keepCode(db, opening(userId), '')
export const isOpening = (db: Database, userId: string) => !!keptCode(db, opening(userId))
export const endOpening = (db: Database, userId: string) => forgetCode(db, opening(userId))
