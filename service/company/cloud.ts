/*
 * Serves small JSON records by collection, without asking who calls. No collection is in both
 * lists: the readable one is not written here, and the writable ones cannot be read back.
 */
import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import type { Database } from '../database.ts'
import { raw, sql } from '../sql.ts'

const readable = ['appConfig']
const writable = ['sys_device_info', 'sys_tem_info']
const largestRecord = 8 * 1024
const mostRecords = 1000

/** The collections of the app's shell. Anyone may call, so records are small and the oldest make room. */
export function cloud(db: Database) {
  const app = new Hono()

  app.get('/:collection', context => {
    const collection = context.req.param('collection')
    const first = sql`SELECT content FROM CloudRecord WHERE collection = ${collection} ORDER BY recordId LIMIT 1`
    // The list is asked before the database, so a collection that is not readable gets the same
    // 404 as an empty one.
    const record = readable.includes(collection) && db.one(first)
    return record ? context.json(JSON.parse(record.content)) : context.notFound()
  })

  app.post('/:collection', bodyLimit({ maxSize: largestRecord }), async context => {
    const collection = context.req.param('collection')
    if (!writable.includes(collection)) return context.notFound()
    // A body that is not JSON becomes null and is refused below with 400, like a bare number or
    // string.
    const record: unknown = await context.req.json().catch(() => null)
    if (typeof record !== 'object' || !record) return context.text('不是记录', 400)
    // Offset 1000 from the newest finds the 1001st record, which goes with all older ones of its
    // collection. With 1000 or fewer the subquery is null and nothing is deleted.
    db.write(() => {
      db.insert('CloudRecord', { collection, content: JSON.stringify(record) })
      db.run(
        sql`DELETE FROM CloudRecord WHERE collection = ${collection} AND recordId <= (
          SELECT recordId FROM CloudRecord WHERE collection = ${collection}
          ORDER BY recordId DESC LIMIT 1 OFFSET ${raw(mostRecords)})`,
      )
    })
    return context.text('')
  })
  return app
}
