/*
 * Takes uploaded pictures over HTTP, writes them below the folder "files" and serves them back. An
 * upload has to pass the size limit, the pattern for its key and the check of its first bytes
 * before anything is written. Reading tests the key by the same pattern, and since a key is
 * written only once, browsers may cache the answer for a year.
 */
import { createReadStream } from 'node:fs'
import { mkdir, stat, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'

const largestPicture = 10 * 1024 * 1024
/** Dated keys as the app makes them; no "..", no other endings. */
const pictureKey = /^(?:[\w-]+\/)+[\w-]+\.(?:jpe?g|png|webp)$/i
/**
 * JPEG is left out because it is the fallback for both of its endings.
 */
const types: Record<string, string> = { png: 'image/png', webp: 'image/webp' }

/** What a picture file begins with: the ending alone proves nothing. */
const isPicture = (bytes: Uint8Array) =>
  ['ffd8ff', '89504e47', '52494646'].some(mark =>
    Buffer.from(bytes.subarray(0, 4)).toString('hex').startsWith(mark),
  )

/** Keeps pictures under the key that the phone made, and shows them again. A stored picture never changes. */
export function pictures(folder: string) {
  const root = join(folder, 'files')
  const app = new Hono()

  app.post('/', bodyLimit({ maxSize: largestPicture }), async context => {
    // A body that cannot be read as a form becomes an empty one and so ends in the 400 below.
    const form = await context.req.formData().catch(() => new FormData())
    const key = String(form.get('key') ?? '')
    const file = form.get('file')
    if (!pictureKey.test(key) || !(file instanceof File)) return context.text('不是图片', 400)
    const bytes = new Uint8Array(await file.arrayBuffer())
    if (!isPicture(bytes)) return context.text('不是图片', 400)
    const path = join(root, key)
    await mkdir(dirname(path), { recursive: true })
    try {
      // The flag wx fails if the path exists, which keeps a stored picture from being replaced.
      await writeFile(path, bytes, { flag: 'wx' })
    } catch {
      return context.text('图片已存在', 409)
    }
    return context.text('', 200)
  })

  app.get('/*', async context => {
    const key = decodeURIComponent(context.req.path.replace(/^\/files\//, ''))
    const path = join(root, key)
    // False for a key that does not fit, 0 for a missing or empty file: both end as not found.
    const size =
      pictureKey.test(key) &&
      (await stat(path).then(
        file => file.size,
        () => 0,
      ))
    if (!size) return context.notFound()
    const type = types[key.split('.').pop()!.toLowerCase()] ?? 'image/jpeg'
    return new Response(Readable.toWeb(createReadStream(path)) as ReadableStream, {
      headers: {
        'content-type': type,
        'content-length': String(size),
        'cache-control': 'public, max-age=31536000, immutable',
        'x-content-type-options': 'nosniff',
      },
    })
  })
  return app
}
