import type { Call } from '../action.ts'
import type { Row } from '../database.ts'
import { found } from '../refusal.ts'
import { visibleDocuments } from '../scope.ts'

/** One document, if the caller may see it: it stands in his lists, or he wrote it for somebody else. */
export function documentInReach({ db, user }: Omit<Call, 'body'>, type: number, docId: string): Row {
  const visible = visibleDocuments(user)
  return found(
    db.one(
      `SELECT * FROM Doc WHERE docId = ? AND type = ? AND (${visible} OR createUserId = ?)`,
      docId,
      type,
      ...visible.values,
      user.userId,
    ),
  )
}
