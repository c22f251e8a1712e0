import type { Database } from '../database.ts'

/** A class stands for itself and all classes below it, wherever a list is narrowed by one. */
export function classWithSubclasses(db: Database, classId: string): string[] {
  const rows = db.all<{ classId: string }>(
    `WITH RECURSIVE below (classId) AS (
       VALUES (?) UNION SELECT ClassNode.classId FROM ClassNode JOIN below ON parentId = below.classId)
     SELECT classId FROM below`,
    classId,
  )
  return rows.map(row => row.classId)
}
