import type { Database } from '../database.ts'
import type { Where } from '../query.ts'
import { sql } from '../sql.ts'

/** What documents are counted by as they are written. */
const known = /\b(Doc\.)?(companyId|type|isWriteBack|isDraft|isStocked|branchId|busiUserId)\b/g

/** How many documents these are. Nobody looks at them where the condition names only what they are counted by. */
export function countDocuments(db: Database, where: Where): number {
  const isKnown = !/[a-z]/.test(where.text.replace(known, ''))
  const count = isKnown ? sql`coalesce(sum(count), 0) FROM DocCount AS Doc` : sql`count(*) FROM Doc`
  return db.value(sql`SELECT ${count} WHERE ${where}`)
}
