import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { answer } from './answer.ts'
import { createCompany } from './people/newCompany.ts'
import { Database } from './database.ts'
import { openSession } from './people/session.ts'

type Ask = <T = any>(path: string, body?: object) => T // eslint-disable-line @typescript-eslint/no-explicit-any

/** For tests: an empty company in a database of its own; `ask` runs an action as its main account. */
export function testCompany(): {
  db: Database
  ask: Ask
  as: (userId: string) => Ask
  userId: string
  folder: string
} {
  const folder = mkdtempSync(join(tmpdir(), 'karvo-unit-'))
  const db = new Database(':memory:')
  onTestFinished(() => {
    db.close()
    rmSync(folder, { recursive: true })
  })
  const userId = createCompany(db, { phone: '13900000000', password: 'secret' })
  const as = (userId: string): Ask => {
    const { token } = openSession(db, userId)
    return <T>(path: string, body = {}) => answer(db, folder, path, token, body) as T
  }
  return { db, ask: as(userId), as, userId, folder }
}
