/*
 * Checks that `read` passes on the first error when its transaction has already ended.
 */
import { expect, onTestFinished, test } from 'vitest'
import { Database } from './database.ts'
import { sql } from './sql.ts'

test('a report for which the disk has no room fails with its cause, and the next save goes through', () => {
  const db = new Database(':memory:')
  onTestFinished(() => db.close())
  const report = () =>
    db.read(() => {
      // So does SQLite, when there is no room left.
      db.run(sql`ROLLBACK`)
      throw new Error('database or disk is full')
    })
  expect(report).toThrow('disk is full')
  // This needs `query_only` switched off again and no transaction left open.
  expect(db.write(() => db.run(sql`INSERT INTO CheckCode VALUES ('next', '', 0)`))).toBe(1)
})
