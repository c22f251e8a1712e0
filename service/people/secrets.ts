import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { Refusal } from '../refusal.ts'

/** Passwords are kept as a salted hash that is slow to guess. */
export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${scryptSync(password, salt, 32).toString('base64url')}`
}

export function isPassword(password: string, hash: string | null): boolean {
  // A missing account takes as long as a wrong password, so that nobody learns which accounts exist.
  const [salt = '', digest = ''] = (hash ?? `${'A'.repeat(22)}.${'A'.repeat(43)}`).split('.')
  const given = scryptSync(password, Buffer.from(salt, 'base64url'), 32)
  return timingSafeEqual(given, Buffer.from(digest, 'base64url')) && hash !== null
}

export const newToken = () => randomBytes(32).toString('base64url')

/** Tokens and codes are long or short-lived: a plain hash is enough to keep them out of the file. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url')

const mostTries = 10
const pause = 15 * 60_000
const wrongTries = new Map<string, { count: number; until: number }>()

/**
 * Guards a secret that could be guessed: after ten wrong tries within a quarter of an hour
 * the subject (an account, a phone) has to wait, whoever asks. `isRight` is not even asked then.
 */
export function guardTries(subject: string, isRight: () => boolean): boolean {
  const now = Date.now()
  const wrong = wrongTries.get(subject)
  if (wrong && wrong.until > now && wrong.count >= mostTries)
    throw new Refusal('错误次数过多，请15分钟后再试')
  if (isRight()) {
    wrongTries.delete(subject)
    return true
  }
  for (const [old, { until }] of wrongTries) if (until <= now) wrongTries.delete(old)
  wrongTries.set(subject, { count: (wrongTries.get(subject)?.count ?? 0) + 1, until: now + pause })
  return false
}

export const forgetTries = (subject: string) => void wrongTries.delete(subject)
