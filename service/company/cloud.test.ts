/*
 * Checks the open collections over HTTP: which may be read, which may be written, how large a
 * record may be and how many are kept.
 */
import { expect, test } from 'vitest'
import { sql } from '../sql.ts'
import { cloud } from './cloud.ts'
import { testCompany } from '../testing.ts'

test('anyone may read the configuration and leave small records, and nobody reads what others left', async () => {
  const { db } = testCompany()
  const app = cloud(db)
  const add = async (collection: string, record: object) =>
    (await app.request(`/${collection}`, { method: 'POST', body: JSON.stringify(record) })).status

  expect(await (await app.request('/appConfig')).json()).toEqual({ isAppConFigAgreement: false })
  expect(await add('sys_device_info', { ClientId: 'a' })).toBe(200)
  expect((await app.request('/sys_device_info')).status).toBe(404)
  expect(await add('appConfig', { isAppConFigAgreement: true })).toBe(404)
  // 10,000 characters are more than the 8,192 bytes that a request may have.
  expect(await add('sys_device_info', { ClientId: 'a'.repeat(10_000) })).toBe(413)

  // With the record stored above these make 1006, so the six oldest have to go.
  for (let i = 0; i < 1005; i++) await add('sys_device_info', { i })
  const kept = db.value(sql`SELECT count(*) FROM CloudRecord WHERE collection != 'appConfig'`)
  expect(kept).toBe(1000)
})
