/*
 * Builds the app and the bare page into a temporary folder, serves both from this process and runs
 * the measurements on one database. pages gets the two addresses and drives them in a browser,
 * while service works on the database directly with a token from openSession. pages has to come
 * first, because service adds a year of documents and ends by resetting the company. Whatever
 * happens in between, the finally block closes the servers and the database and removes the
 * folder.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import vue from '@vitejs/plugin-vue'
import { Hono } from 'hono'
import { chromium } from 'playwright-core'
import { build } from 'vite'
import { Database } from '../service/database.ts'
import { sampleCompany } from '../service/sample/company.ts'
import { createService } from '../service/server.ts'
import { openSession } from '../service/people/session.ts'
import { browser as installed } from '../tests/browser.ts'
import { fillGoods } from './goods.ts'
import { pages } from './pages.ts'
import { service } from './service.ts'
import { sql } from '../service/sql.ts'

/** `npm run bench pages` or `npm run bench service`: one half alone. */
const only = process.argv[2]

const folder = mkdtempSync(join(tmpdir(), 'karvo-bench-'))
const built = (name: string) => join(folder, name)
/**
 * The output lies outside the project root, where Vite doesn't empty a folder unless told to.
 */
const quiet = { logLevel: 'error', build: { emptyOutDir: true } } as const

// As it is delivered, but any page can be opened from outside.
await build({
  ...quiet,
  define: { 'import.meta.env.DEV': 'true' },
  build: { ...quiet.build, outDir: built('app') },
})
// Without configFile: false the app's own Vite settings could be applied here; that's why the Vue
// plugin is named again.
await build({
  ...quiet,
  configFile: false,
  root: join(import.meta.dirname, 'bare'),
  plugins: [vue()],
  build: { ...quiet.build, outDir: built('bare') },
})

const db = new Database(join(folder, 'karvo.db'))
const account = sampleCompany(db, folder)
fillGoods(db)

/** Serves a built page, with or without the service behind it, at an address of its own. */
async function serve(app: Hono, root: string) {
  // Added last, since Hono asks handlers in the order they were added: the routes of the service
  // come before the files.
  app.use('*', serveStatic({ root }))
  const server = createServer(getRequestListener(app.fetch))
  // Port 0 lets the system choose a free port, which is read back below.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () => server.close(),
  }
}
const app = await serve(createService(db, folder), built('app'))
const bare = await serve(new Hono(), built('bare'))

const browser = await chromium.launch(installed())
try {
  const saleId = db.value<string>(sql`SELECT docId FROM Doc WHERE type = 201`)
  if (only !== 'service') await pages(browser, app.address, bare.address, account, saleId)
  // Closed before the service is measured, so that the browser takes no processor time from it.
  await browser.close()
  const { token } = openSession(db, db.value(sql`SELECT userId FROM User WHERE isAdmin = 1`))
  if (only !== 'pages') await service(db, folder, token, account.password)
} finally {
  await browser.close()
  app.close()
  bare.close()
  db.close()
  // Comes after db.close(), as the database file lies in this folder.
  rmSync(folder, { recursive: true })
}
