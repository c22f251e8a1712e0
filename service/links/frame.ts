import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { html, raw } from 'hono/html'
import { isPictureKey } from '../company/pictures.ts'
import type { Database } from '../database.ts'
import { sql } from '../sql.ts'
import type { Html, SharedPage } from './link.ts'

const style = readFileSync(join(import.meta.dirname, 'page.css'), 'utf8')
// Browsers take the style only as it was hashed, to the last blank.
const styleHash = createHash('sha256').update(style).digest('base64')

/** A page runs nothing, loads only pictures from here, and neither caches nor search engines keep it. */
export const headers = {
  'content-security-policy': `default-src 'none'; img-src 'self'; style-src 'sha256-${styleHash}'; base-uri 'none'; form-action 'none'; frame-ancestors 'none'`,
  'cache-control': 'no-store',
  'referrer-policy': 'no-referrer',
  'x-content-type-options': 'nosniff',
  'x-robots-tag': 'noindex, nofollow',
}

const frame = (title: string, content: Html) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover" />
        <meta name="format-detection" content="telephone=no" />
        <link rel="icon" href="/icon.svg" />
        <title>${title}</title>
        ${raw(`<style>${style}</style>`)}
      </head>
      <body>
        ${content}
      </body>
    </html>`

/** The whole page: who sent it, what it is, and how he can be reached. */
export function pageOf(db: Database, companyId: string, { title, content }: SharedPage): Html {
  const { companyName, companyLogo, companyPhone, companyAddress } = db.one(
    sql`SELECT * FROM Company WHERE companyId = ${companyId}`,
  )!
  return frame(
    `${companyName}-${title}`,
    html`<header>
        ${isPictureKey(companyLogo ?? '') && html`<img src="/files/${companyLogo}" alt="" />`}
        <div>
          <h1>${companyName}</h1>
          <p class="note">${title}</p>
        </div>
      </header>
      <main>${content}</main>
      <footer>
        ${companyPhone && html`<p><a href="tel:${companyPhone}">${companyPhone}</a></p>`}
        ${companyAddress && html`<p>${companyAddress}</p>`}
      </footer>`,
  )
}

/** The same for a code that never was, for one of a record that was removed, and for a wrong page. */
export const gone = frame(
  '链接已失效',
  html`<main class="gone">
    <h1>链接已失效</h1>
    <p>请联系发送人重新分享</p>
  </main>`,
)
