import { createReadStream } from 'node:fs'
import { mkdir, rm, stat, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import type { Database } from '../database.ts'
import { userOf } from '../people/session.ts'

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

/**
 * Keeps pictures under the key that the phone made, and shows them to whoever knows the key. A stored picture never
 * changes. Wishes for a smaller size are ignored: the phone makes pictures small before it sends them.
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
    if (!file) return context.notFound()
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
