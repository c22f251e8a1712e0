import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import type { AfterCount } from './action.ts'
import { answer } from './answer.ts'
import { createCompany } from './people/newCompany.ts'
import { Database } from './database.ts'
import { openSession } from './people/session.ts'
import { Refusal } from './refusal.ts'
import { sampleCompany } from './sample/company.ts'
import { sql } from './sql.ts'

type Ask = <T = any>(path: string, body?: object, afterCount?: AfterCount) => T // eslint-disable-line @typescript-eslint/no-explicit-any

export interface TestCompany {
  db: Database
  /** Runs an action as its main account, or as whom `as` names. */
  ask: Ask
  as: (userId: string) => Ask
  userId: string
  folder: string
}

/** For tests: an empty company in a database of its own, or the sample company with documents of every kind. */
export function testCompany(isSample = false): TestCompany {
  const folder = mkdtempSync(join(tmpdir(), 'karvo-unit-'))
  const db = new Database(':memory:')
  onTestFinished(() => {
    db.close()
    rmSync(folder, { recursive: true })
  })
  if (isSample) sampleCompany(db, folder)
  else createCompany(db, { phone: '13900000000', password: 'secret' })
  const userId = db.value<string>(sql`SELECT userId FROM User WHERE isAdmin = 1`)
  const as = (userId: string): Ask => {
    const { token } = openSession(db, userId)
    return <T>(path: string, body = {}, afterCount?: AfterCount) =>
      answer(db, folder, path, token, body, '', afterCount) as T
  }
  return { db, ask: as(userId), as, userId, folder }
}

/** A body that holds something for whatever field an action reads; what is undefined was not sent. */
export const bodyOf = (fieldOf: (name: string) => unknown) =>
  new Proxy(
    {},
    {
      get: (_, name) => fieldOf(String(name)),
      getOwnPropertyDescriptor(_, name) {
        const value = fieldOf(String(name))
        return value === undefined ? undefined : { value, configurable: true }
      },
    },
  )

class Undone extends Error {}

/** Does something and takes back whatever it did, after a look at it; answers the reply, or the refusal. */
export function undone<T>(db: Database, act: () => T, what = '', look = (_reply: T) => {}): T | Refusal {
  let reply: T
  try {
    db.write(() => {
      reply = act()
      look(reply)
      throw new Undone()
    })
  } catch (cause) {
    if (cause instanceof Refusal) return cause
    if (!(cause instanceof Undone)) throw new Error(`${what} fails: ${cause}`, { cause })
  }
  return reply!
}
