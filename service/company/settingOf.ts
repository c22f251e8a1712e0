import type { Database } from '../database.ts'
import { sql } from '../sql.ts'
import type { Tables } from '../tables.ts'

/** One of the company's settings; a missing one has a meaning of its own. A `paramStatus` of 0 says that it is on. */
export const settingOf = (db: Database, companyId: string, code: string) =>
  db.one<Tables['AppParam']>(
    sql`SELECT * FROM AppParam WHERE companyId = ${companyId} AND paramCode = ${code}`,
  )
