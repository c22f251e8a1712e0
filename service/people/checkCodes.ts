import { randomInt } from 'node:crypto'
import { refuseIf, Refusal } from '../refusal.ts'
import { guardTries } from './secrets.ts'

const lifetime = 10 * 60_000
const pause = 60_000

/**
 * Codes that were given out and not used yet, by what they are for. They live ten minutes and only in memory:
 * nothing is left of them in the company's file, and after a restart one asks for a new code.
 */
const codes = new Map<string, { code: string; since: number }>()

export function keepCode(subject: string, code: string): void {
  const since = Date.now()
  // The oldest stand first.
  for (const [old, { since: then }] of codes) {
    if (then + lifetime > since) break
    codes.delete(old)
  }
  codes.delete(subject)
  codes.set(subject, { code, since })
}

/** Whether this is the code given out for the subject; asking once uses it up, right or wrong. */
export function spendCode(subject: string, code: string): boolean {
  const kept = codes.get(subject)
  codes.delete(subject)
  return kept !== undefined && kept.since + lifetime > Date.now() && kept.code === code
}

export const newDigits = (length: number) => String(randomInt(10 ** length)).padStart(length, '0')

/** What a text message's code is for; one for each purpose is valid at a time. */
type SmsPurpose = 1 | 2
const smsSubject = (phone: string, purpose: SmsPurpose) => `sms ${purpose} ${phone}`

/** A new code for a phone, at most one a minute. */
export function newSmsCode(phone: string, purpose: SmsPurpose): string {
  const subject = smsSubject(phone, purpose)
  refuseIf((codes.get(subject)?.since ?? 0) + pause > Date.now(), '短信发送太频繁，请一分钟后再试')
  const code = newDigits(6)
  keepCode(subject, code)
  return code
}

/** The phone's code from its text message: it may be mistyped, but not tried out, and is good for one use. */
export function spendSmsCode(phone: string, purpose: SmsPurpose, typed: string): void {
  const subject = smsSubject(phone, purpose)
  const kept = codes.get(subject)
  if (!kept || kept.since + lifetime <= Date.now()) throw new Refusal('短信验证码已失效，请重新获取')
  refuseIf(!guardTries(subject, () => kept.code === typed), '短信验证码错误')
  codes.delete(subject)
}
