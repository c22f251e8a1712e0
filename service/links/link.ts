import { randomBytes } from 'node:crypto'
import type { HtmlEscapedString } from 'hono/utils/html'
import type { Call } from '../action.ts'
import type { Database } from '../database.ts'
import { hashToken } from '../people/secrets.ts'
import { sql } from '../sql.ts'
import { now } from '../time.ts'

/** What `html` makes of a template: texts in it are escaped. */
export type Html = HtmlEscapedString | Promise<HtmlEscapedString>

/** Something that one company lets a reader see who is not signed in. */
export interface Link {
  companyId: string
  /** Who shared it. */
  userId: string
  recordId: string
  /** The days that it covers, where it covers any: "2026-05-01". */
  dateStart: string
  dateEnd: string
}

/** What the reader gets. The company's name and logo stand above it. */
export interface SharedPage {
  title: string
  content: Html
}

/**
 * A sort of record that can be shared. `documentLink` is a whole one; a new one is added to the list in links.ts, and
 * its pages answer.
 */
export interface LinkKind {
  /** The id of the record that the body names, if it is one of this sort. Refuses what the caller may not see himself. */
  recordOf: (call: Call) => string | undefined
  /** Its pages by their names at the service's address, as the record is now; nothing where it is gone. */
  pages: Record<string, (db: Database, link: Link) => SharedPage | undefined>
}

/** A new code that opens the record to whoever has it. The caller makes sure that it is one of his company's. */
export function newLink(
  { db, user }: Pick<Call, 'db' | 'user'>,
  recordId: string,
  [dateStart, dateEnd] = ['', ''],
): string {
  const code = randomBytes(18).toString('base64url')
  const { companyId, userId } = user
  const link = { companyId, userId, recordId, dateStart, dateEnd }
  db.insert('ShortLink', { codeHash: hashToken(code), ...link, createTime: now() })
  return code
}

export const linkOf = (db: Database, code: string) =>
  db.one<Link>(sql`SELECT * FROM ShortLink WHERE codeHash = ${hashToken(code)}`)
