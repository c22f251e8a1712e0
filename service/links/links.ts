import { Hono } from 'hono'
import { writing, type Actions } from '../action.ts'
import { Body } from '../body.ts'
import type { Database } from '../database.ts'
import { Refusal } from '../refusal.ts'
import { documentLink } from './documentLink.ts'
import { gone, headers, pageOf } from './frame.ts'
import { linkOf, newLink, type LinkKind } from './link.ts'
import { statementLink } from './statementLink.ts'

const kinds: LinkKind[] = [documentLink, statementLink]
const pages = Object.assign({}, ...kinds.map(kind => kind.pages)) as LinkKind['pages']

/** Whether a request is for one of the pages that people read without signing in. */
export const isSharedPage = (url: string) => Object.hasOwn(pages, url.slice(1).replace(/\?.*/, ''))

export const links: Actions = {
  /**
   * Answers the code behind which a record can be read. What the text says is only a wish: the company is the caller's,
   * and the record one that he may see.
   */
  'ShortUrl/GenCode': writing.signedIn(call => {
    const body = recordFrom(call.body.text('soureCode', 5000))
    for (const kind of kinds) {
      const recordId = kind.recordOf({ ...call, body })
      if (!recordId) continue
      const dayOf = (field: string) => body.text(field).slice(0, 10)
      return newLink(call, recordId, [dayOf('busiDateStart'), dayOf('busiDateEnd')])
    }
    throw new Refusal('没有可分享的内容')
  }),
}

/** The app writes the record as JSON, encoded like a part of an address. */
function recordFrom(text: string): Body {
  try {
    return new Body(JSON.parse(decodeURIComponent(text)))
  } catch {
    throw new Refusal('分享的内容不正确')
  }
}

/** The pages behind the codes: "/s.html?code". Messengers add fields of their own behind the code. */
export function sharedPages(db: Database) {
  const app = new Hono()
  for (const [name, draw] of Object.entries(pages))
    app.get(`/${name}`, context => {
      const code = new URL(context.req.url).search.slice(1).split(/[&=]/)[0]!
      const page = db.read(() => {
        const link = linkOf(db, code)
        const shown = link && draw(db, link)
        return shown && pageOf(db, link.companyId, shown)
      })
      return context.html(page ?? gone, page ? 200 : 404, headers)
    })
  return app
}
