import { createServer, type RequestListener } from 'node:http'
import { join } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import type { Context } from 'hono'
import { compress } from 'hono/compress'
import { Database } from './database.ts'
import { isSharedPage } from './links/links.ts'
import { createService } from './server.ts'

const { PORT = '8080', HOST = '127.0.0.1' } = process.env
const dist = join(import.meta.dirname, '../dist')

/** Serves the app and its service in this process until it is told to end. */
export async function listen(folder: string, isDev: boolean): Promise<{ port: number; stop(): void }> {
  const db = new Database(join(folder, 'karvo.db'))
  const service = createService(db, folder)
  let listener: RequestListener
  // Phones ask again within a minute: a call that meets the end of its connection would be lost.
  const server = createServer({ keepAliveTimeout: 60_000 }, (request, response) => {
    // Nobody lays the app under a page of his own, where its buttons would be pressed unseen.
    response.setHeader('content-security-policy', "frame-ancestors 'none'")
    listener(request, response)
  })

  if (isDev) {
    // The app comes from its sources, and a change shows at once. Whatever else lies beside them, above all the shop's
    // data, is nobody's who finds this address.
    const { createServer: createVite } = await import('vite')
    const vite = await createVite({
      server: { middlewareMode: true, hmr: { server }, fs: { allow: ['index.html', 'src', 'node_modules'] } },
    })
    const answer = getRequestListener(service.fetch)
    listener = (request, response) =>
      /^\/(api|files|cloud)\//.test(request.url ?? '') ||
      request.url === '/files' ||
      isSharedPage(request.url ?? '')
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
        ? `端口${PORT}已被占用：在文件 .env 里写一行 PORT=${Number(PORT) + 1}，再重新启动`
        : cause,
    )
    process.exit(1)
  })
  await new Promise<void>(resolve => server.listen(Number(PORT), HOST, resolve))
  return {
    port: (server.address() as { port: number }).port,
    stop() {
      server.close()
      db.close()
      process.exit(0)
    },
  }
}
