import { createHash, randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Database } from '../database.ts'
import { Refusal, refuseIf, WrongGuess } from '../refusal.ts'
import { sql } from '../sql.ts'

const length = 32
const joined = (salt: Buffer, digest: Buffer) =>
  `${salt.toString('base64url')}.${digest.toString('base64url')}`

/** The salt of a kept hash, or a new one. */
const saltOf = (known?: string | null) =>
  known ? Buffer.from(known.split('.')[0]!, 'base64url') : randomBytes(16)

/**
 * Passwords are kept as a salted hash that is slow to guess. With the hash of an account, this one has its salt and can
 * be compared; for an account that does not exist it takes as long, so that nobody learns which ones do.
 */
export function hashPassword(password: string, known?: string | null): string {
  const salt = saltOf(known)
  return joined(salt, scryptSync(password, salt, length))
}

/** Together, and from one address: a single one does not keep all others out. */
const mostWaiting = { all: 100, sender: 20 }
/** The addresses that those who wait for their sign-in come from. */
const waiting: string[] = []
let last = Promise.resolve('')

/** The same off the main thread, one after the other: whoever signs in waits for those before him, and nobody else does. */
export async function hashPasswordAside(
  password: string,
  known: string | null | undefined,
  sender: string,
): Promise<string> {
  const isFull =
    waiting.length >= mostWaiting.all ||
    waiting.filter(other => other === sender).length >= mostWaiting.sender
  refuseIf(isFull, '登录的人太多，请稍后再试')
  const salt = saltOf(known)
  const hashed = () =>
    new Promise<string>((resolve, reject) =>
      scrypt(password, salt, length, (cause, digest) =>
        cause ? reject(cause) : resolve(joined(salt, digest)),
      ),
    )
  waiting.push(sender)
  last = last.then(hashed, hashed).finally(() => waiting.splice(waiting.indexOf(sender), 1))
  return last
}

/** An account that has no password yet opens with none, and an empty one is none. */
export function isSameHash(given: string, known: string | null): boolean {
  if (!known) return false
  const [a, b] = [Buffer.from(given), Buffer.from(known)]
  return a.length === b.length && timingSafeEqual(a, b)
}

export const isPassword = (password: string, hash: string | null) =>
  isSameHash(hashPassword(password, hash), hash)

export const newToken = () => randomBytes(32).toString('base64url')

/** Tokens and codes are long or short-lived: a plain hash is enough to keep them out of the file. */
export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url')

const pause = 15 * 60_000

/** Who guesses, and how many wrong guesses he has within a quarter of an hour. Then he has to wait, even if he is right. */
export type Tries = Record<string, number>

export function refuseTried(db: Database, tries: Tries): void {
  for (const [subject, most] of Object.entries(tries)) {
    const tried = db.one(
      sql`SELECT 1 FROM WrongTry WHERE subject = ${subject} AND count >= ${most} AND until > ${Date.now()}`,
    )
    if (tried) throw new Refusal('错误次数过多，请15分钟后再试')
  }
}

/** Guards a secret that could be guessed. */
export function guess(db: Database, tries: Tries, isRight: boolean, message: string): void {
  refuseTried(db, tries)
  if (isRight) {
    for (const subject of Object.keys(tries)) forgetTries(db, subject)
    return
  }
  db.run(sql`DELETE FROM WrongTry WHERE until <= ${Date.now()}`)
  for (const subject of Object.keys(tries))
    db.run(
      sql`INSERT INTO WrongTry VALUES (${subject}, 1, ${Date.now() + pause})
        ON CONFLICT DO UPDATE SET count = count + 1, until = excluded.until`,
    )
  throw new WrongGuess(message)
}

/** Forgets the wrong guesses of a subject and of all whose names begin with it. */
export const forgetTries = (db: Database, subject: string) =>
  void db.run(sql`DELETE FROM WrongTry WHERE substr(subject, 1, length(${subject})) = ${subject}`)
