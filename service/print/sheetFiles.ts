import { Hono } from 'hono'
import type { Database } from '../database.ts'
import { linkOf } from '../links/link.ts'
import { paperOf } from '../documents/paper.ts'
import { sheetOf } from './sheet.ts'

/** What a file can be called everywhere. */
export const fileName = (text: string) => text.replace(/[^\p{L}\d_-]+/gu, '-').slice(0, 100)

/** The document behind a code as a PDF. */
export function sheetBehind(db: Database, code: string): Uint8Array<ArrayBuffer> | undefined {
  return db.read(() => {
    const link = linkOf(db, code)
    const paper = link && paperOf(db, link.companyId, link.recordId)
    return paper && sheetOf(db, link.companyId, paper)
  })
}

/** Files are written when they are read: "/<code>/2026-05-01_XS001.pdf", whose name is for whoever keeps it. */
export function sheets(db: Database) {
  const app = new Hono()
  app.get('/:code/:name', context => {
    const file = sheetBehind(db, context.req.param('code'))
    if (!file) return context.notFound()
    return context.body(file, 200, {
      'content-type': 'application/pdf',
      'cache-control': 'no-store',
      'x-content-type-options': 'nosniff',
    })
  })
  return app
}
