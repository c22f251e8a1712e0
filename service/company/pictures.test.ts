/*
 * Runs uploads and downloads through the real service, on a new test company and its folder for
 * each test. `send` posts a picture and gives back the status, `show` fetches one by its key. The
 * tests cover what is stored or refused, how long a picture can be opened, and which annexes a
 * company may touch.
 */
import { utimesSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { createCompany } from '../people/newCompany.ts'
import { createService } from '../server.ts'
import { openSession } from '../people/session.ts'
import { testCompany } from '../testing.ts'

/**
 * `isPicture` looks at no more than the first four bytes, so these seven pass for a picture. It
 * does not compare them with the ending of the key, which is .jpg here.
 */
const png = Uint8Array.from([0x89, 0x50, 0x4e, 0x47, 1, 2, 3])
const key = 'karvo/phoneImg/2026/05/01/17776000000000-a1.jpg'

let company: ReturnType<typeof testCompany>
let send: (fields: object, bytes?: Uint8Array<ArrayBuffer>) => Promise<number>
let show: (key: string) => Promise<Response>

beforeEach(() => {
  company = testCompany()
  const service = createService(company.db, company.folder)
  const { token } = openSession(company.db, company.userId)
  // `fields` come last and replace the defaults, so a test names only what differs from an upload
  // that would pass.
  send = async (fields, bytes = png) => {
    const form = new FormData()
    for (const [name, value] of Object.entries({ key, accessKeyId: token, ...fields })) form.set(name, value)
    form.set('file', new File([bytes], 'a.jpg'))
    return (await service.request('/files', { method: 'POST', body: form })).status
  }
  show = async key => await service.request(`/files/${key}`)
})

test('a picture is shown under its key and never replaced', async () => {
  expect(await send({})).toBe(200)
  // The same key with one more byte: the file is opened with `wx`, which fails if it exists. The
  // comparison below proves that the first bytes are still there.
  expect(await send({}, Uint8Array.from([...png, 4]))).toBe(409)
  const shown = await show(`${key}?x-oss-process=image/resize,m_lfit,w_300,h_300`)
  expect(new Uint8Array(await shown.arrayBuffer())).toEqual(png)
  expect((await show('karvo/phoneImg/2026/05/01/none.jpg')).status).toBe(404)
  expect((await show('%2e%2e/karvo.db')).status).toBe(404)
})

// Each row spoils one thing. The size of 11e6 bytes is above the limit of 10,485,760, which is
// checked before the form is read, hence 413 and not 400.
test.each([
  ['a key that leaves the folder', { key: 'karvo/phoneImg/2026/05/01/../../../../../x.jpg' }, png, 400],
  ['a key of another make', { key: 'index.jpg' }, png, 400],
  ['a page instead of a picture', {}, new TextEncoder().encode('<html>'), 400],
  ['too large a file', {}, Uint8Array.from([...png, ...new Uint8Array(11e6)]), 413],
  ['somebody without a session', { accessKeyId: '' }, png, 403],
])('refused: %s', async (_, fields, bytes, status) => {
  expect(await send(fields, bytes)).toBe(status)
  expect((await show(key)).status).toBe(404)
})

test('a picture opens as long as a record has it, and while a form may still be open', async () => {
  const { ask, folder } = company
  const [{ customId }] = ask('Custom/PageQuery').list
  const record = { busiId: customId, detailId: customId }
  const isFound = async () => (await show(key)).status === 200
  await send({})
  expect(await isFound()).toBe(true)
  // `utimesSync` takes seconds, not milliseconds. The age of a file is read from its modification
  // time, and seven days are well past the one day for which a picture opens without a record.
  const lastWeek = Date.now() / 1000 - 7 * 86_400
  utimesSync(join(folder, 'files', key), lastWeek, lastWeek)
  expect(await isFound()).toBe(false)

  ask('Annex/Append', { ...record, busiType: 101, annexName: 'a.jpg', relativePath: key })
  expect(await isFound()).toBe(true)
  // This deletes the row and leaves the file on disk, which is why the picture can open again
  // below, once it is the company's logo.
  ask('Annex/Remove', { annexId: ask('Annex/List', record)[0].annexId })
  expect(await isFound()).toBe(false)
  ask('Company/Update', { companyLogo: key })
  expect(await isFound()).toBe(true)
})

test('pictures are added to and taken from records of the own company alone', () => {
  const { ask, as, db } = company
  const stranger = as(createCompany(db, { phone: '13900000001', password: 'secret' }))
  const [{ customId }] = ask('Custom/PageQuery').list
  const record = { busiId: customId, detailId: customId }
  const picture = { ...record, busiType: 101, annexName: 'a.jpg', relativePath: key }
  ask('Annex/Append', picture)
  // Both rows share one `relativePath`, so the removal below has to go by `annexId`: the second
  // row must outlive the first.
  ask('Annex/Append', { ...picture, annexName: 'b.jpg' })
  const [first] = ask('Annex/List', record)
  ask('Annex/Remove', { annexId: first.annexId })
  expect(ask('Annex/List', record)).toMatchObject([{ annexName: 'b.jpg', relativePath: key }])

  const [{ annexId }] = ask('Annex/List', record)
  expect(() => stranger('Annex/List', record)).toThrow('记录不存在')
  // The id is a real one, but `Annex/Remove` matches it together with the company, so nothing is
  // deleted and the answer is that of an unknown record.
  expect(() => stranger('Annex/Remove', { annexId })).toThrow('记录不存在')
  expect(() => stranger('Annex/Append', picture)).toThrow('记录不存在')
})
