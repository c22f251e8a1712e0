import { expect, test } from 'vitest'
import { raw, sql } from './sql.ts'

test('values go with their part of a query, and none of them gets lost', () => {
  const [docId, branchId]: string[] = ['a', 'b']
  const ofStore = sql`branchId = ${branchId!} OR ${raw`type = ${850}`}`
  expect(sql`SELECT * FROM Doc WHERE (${ofStore}) AND docId = ${docId!}`).toEqual({
    text: 'SELECT * FROM Doc WHERE (branchId = ? OR type = 850) AND docId = ?',
    values: ['b', 'a'],
  })
  expect(() => `SELECT * FROM Doc WHERE ${ofStore}`).toThrow('lost')
})

test('SQL that nobody marked is not taken for a value', () => {
  const column = 'docId'
  // @ts-expect-error: no document has the id "docId".
  expect(sql`SELECT * FROM Doc WHERE ${column} IS NOT NULL`.values).toEqual([column])
  expect(sql`SELECT * FROM Doc WHERE ${raw(column)} IS NOT NULL`.values).toEqual([])
})
