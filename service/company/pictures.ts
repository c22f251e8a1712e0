import { createReadStream } from 'node:fs'
import { mkdir, rm, stat, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import type { Database } from '../database.ts'
import { userOf } from '../people/session.ts'
import { raw, sql } from '../sql.ts'

const largestPicture = 10 * 1024 * 1024
const types: Record<string, string> = { png: 'image/png', webp: 'image/webp' }

/** Keys as the app makes them: "karvo/phoneImg/2026/05/01/…jpg". Nothing else is ever written or read. */
export const isPictureKey = (key: string) =>
  /^karvo\/\w+\/\d{4}\/\d\d\/\d\d\/[\w-]{1,100}\.(?:jpe?g|png|webp)$/.test(key)

/** What a picture file begins with: the ending alone proves nothing. */
const isPicture = (bytes: Uint8Array) =>
  ['ffd8ff', '89504e47', '52494646'].some(mark =>
    Buffer.from(bytes.subarray(0, 4)).toString('hex').startsWith(mark),
  )

/** Where pictures are shown but on `Annex`: few places, some with several keys and ";" between them. */
const places = raw`
  SELECT companyLogo AS keys, companyId FROM Company
  UNION ALL SELECT storeImage || ';' || shareImage || ';' || storeInfo, companyId FROM StoreInfo
  UNION ALL SELECT headImage, companyId FROM Shopper
  UNION ALL SELECT imageUrl, companyId FROM CustomVisit
  UNION ALL SELECT imageUrl, companyId FROM Combo`

/** The pictures that are shown anywhere; of one company, or of all. */
export const shownPictures = (db: Database, companyId: string | null = null) =>
  new Set(
    db
      .all<{ keys: string }>(
        sql`SELECT keys FROM (SELECT relativePath AS keys, companyId FROM Annex UNION ALL ${places})
          WHERE keys IS NOT NULL AND companyId = coalesce(${companyId}, companyId)`,
      )
      .flatMap(({ keys }) => keys.split(';'))
      .filter(isPictureKey),
  )

const isShown = (db: Database, key: string) =>
  db.one(sql`SELECT 1 FROM Annex WHERE relativePath = ${key}`) ??
  db.one(sql`SELECT 1 FROM (${places}) WHERE instr(keys, ${key})`)

/** How long a form may lie open between its pictures and its saving. */
const day = 86_400_000

/**
 * Keeps pictures under the key that the phone made, and shows them to whoever knows the key, as long as a record has them.
 * A stored picture never changes. Wishes for a smaller size are ignored: the phone makes pictures small before it sends them.
 */
export function pictures(db: Database, folder: string) {
  const root = join(folder, 'files')
  const app = new Hono()

  app.post('/', bodyLimit({ maxSize: largestPicture }), async context => {
    const form = await context.req.formData().catch(() => new FormData())
    // The access key of this storage is the sender's session.
    if (!userOf(db, String(form.get('accessKeyId')))) return context.text('请先登录', 403)
    const key = String(form.get('key'))
    const file = form.get('file')
    if (!isPictureKey(key) || !(file instanceof File)) return context.text('不是图片', 400)
    const bytes = new Uint8Array(await file.arrayBuffer())
    if (!isPicture(bytes)) return context.text('不是图片', 400)
    const path = join(root, key)
    await mkdir(dirname(path), { recursive: true })
    try {
      await writeFile(path, bytes, { flag: 'wx' })
    } catch (cause) {
      if ((cause as NodeJS.ErrnoException).code === 'EEXIST') return context.text('图片已存在', 409)
      await rm(path, { force: true })
      throw cause
    }
    return context.text('')
  })

  app.get('/:key{.+}', async context => {
    const key = context.req.param('key')
    const path = join(root, key)
    const file = isPictureKey(key) && (await stat(path).catch(() => undefined))
    if (!file || (Date.now() - file.mtimeMs > day && !isShown(db, key))) return context.notFound()
    return new Response(Readable.toWeb(createReadStream(path)) as ReadableStream, {
      headers: {
        'content-type': types[key.split('.').pop()!] ?? 'image/jpeg',
        'content-length': String(file.size),
        'cache-control': 'public, max-age=31536000, immutable',
        'x-content-type-options': 'nosniff',
      },
    })
  })
  return app
}
