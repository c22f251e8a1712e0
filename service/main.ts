import { existsSync, mkdirSync } from 'node:fs'
import { createServer, type RequestListener } from 'node:http'
import { join, resolve } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import type { Context } from 'hono'
import { compress } from 'hono/compress'
import { Database } from './database.ts'
import { openBooks } from './ledger/check.ts'
import { sampleCompany } from './sample/company.ts'
import { createService } from './server.ts'

const { PORT = '8080', HOST = '127.0.0.1', DATA_DIR = 'data' } = process.env
const folder = resolve(DATA_DIR)
const dist = join(import.meta.dirname, '../dist')

if (!existsSync(folder)) mkdirSync(folder, { recursive: true, mode: 0o700 })
const db = new Database(join(folder, 'karvo.db'))
const account = sampleCompany(db, folder)
openBooks(db)
const service = createService(db, folder)

let listener: RequestListener
const server = createServer((request, response) => listener(request, response))
if (process.argv.includes('--dev')) {
  // The app comes from its sources, and a change shows at once.
  const { createServer: createVite } = await import('vite')
  const vite = await createVite({ server: { middlewareMode: true, hmr: { server } } })
  const answer = getRequestListener(service.fetch)
  listener = (request, response) =>
    /^\/(api|files|cloud)\//.test(request.url ?? '') || request.url === '/files'
      ? void answer(request, response)
      : vite.middlewares(request, response)
} else {
  const onFound = (_path: string, context: Context) => {
    // What the build names after its content never changes.
    const isForGood = context.req.path.startsWith('/assets/')
    context.header('cache-control', isForGood ? 'public, max-age=31536000, immutable' : 'no-cache')
  }
  service.use('*', compress(), serveStatic({ root: dist, onFound }))
  listener = getRequestListener(service.fetch)
}

server.on('error', cause => {
  console.error(
    'code' in cause && cause.code === 'EADDRINUSE'
      ? `端口${PORT}已被占用，可用 PORT=${Number(PORT) + 1} npm start 换一个`
      : cause,
  )
  process.exit(1)
})
server.listen(Number(PORT), HOST, () => {
  const { port } = server.address() as { port: number }
  console.log(`http://localhost:${port}/`)
  console.log(`账号 ${account.loginName}`)
  console.log(`密码 ${account.password}`)
})

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    server.close()
    db.close()
    process.exit(0)
  })
}
