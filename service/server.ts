import type { HttpBindings } from '@hono/node-server'
import { Hono, type Context } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { cors } from 'hono/cors'
import { afterCounts, Bare } from './action.ts'
import { answerSoon } from './answer.ts'
import { cloud } from './company/cloud.ts'
import type { Database } from './database.ts'
import { sharedPages } from './links/links.ts'
import { pictures } from './company/pictures.ts'
import { editionOf, sessionOver, userOf } from './people/session.ts'
import { sheets } from './print/sheetFiles.ts'
import { AlreadySaved, Question, Refusal, sessionGone } from './refusal.ts'

/** For who is signed in, and for strangers, who have little to say. */
const [largestBody, largestOfStrangers] = [8 * 1024 * 1024, 16 * 1024]

/** The service over one company database and one folder for files. */
export function createService(db: Database, folder: string) {
  const app = new Hono()
  const no = (refusal: Refusal) => Response.json(refused(refusal))
  const tooLarge = () => no(new Refusal('提交的内容过大'))
  const tokenOf = (context: Context) => context.req.header('token') ?? ''
  const ofUser = bodyLimit({ maxSize: largestBody, onError: tooLarge })
  const ofStranger = bodyLimit({
    maxSize: largestOfStrangers,
    async onError(context) {
      const token = tokenOf(context)
      if (!token) return tooLarge()
      // A long bill of a session that is over leads to the sign-in page as all else does. It passes by unread, since only
      // who has sent all of it hears the answer.
      await context.req.raw.body?.pipeTo(new WritableStream()).catch(() => {})
      return no(sessionGone(sessionOver(db, token)))
    },
  })

  // The app may run on an address of its own (a phone's shell); its token travels in a header, never in a cookie.
  app.use('/api/*', cors({ origin: '*', allowHeaders: ['content-type', 'token'] }))
  app.post(
    '/api/:area/:controller/:action',
    (context, next) => (userOf(db, tokenOf(context)) ? ofUser : ofStranger)(context, next),
    async context => {
      const { area, controller, action } = context.req.param()
      const path = `${area === 'api' ? '' : `${area}/`}${controller}/${action}`
      const token = tokenOf(context)
      const told = (envelope: object) =>
        context.json({ ...envelope, invEdition: token ? editionOf(db, token) : undefined })
      try {
        const reply = await answerSoon(
          db,
          folder,
          path,
          token,
          parse(await context.req.text()),
          sender(context),
          afterCounts.find(known => known === context.req.query('afterCount')),
        )
        if (reply instanceof Bare) return context.json(reply.reply)
        return told({
          invStaus: true,
          invState: '',
          invMessage: '',
          returnData: reply ?? null,
          ossPrefix: `${ownAddress(context)}/files`,
        })
      } catch (cause) {
        if (!(cause instanceof Refusal)) console.error(`${path}:`, cause)
        return told(refused(cause))
      }
    },
  )
  app.use('/files/*', cors({ origin: '*' }))
  app.route('/files/pdf', sheets(db))
  app.route('/files', pictures(db, folder))
  app.use('/cloud/*', cors({ origin: '*' }))
  app.route('/cloud', cloud(db))
  app.route('/', sharedPages(db))

  return app
}

const remoteAddress = (context: Context) =>
  ((context.env ?? {}) as Partial<HttpBindings>).incoming?.socket.remoteAddress ?? ''

/** What a proxy on this machine says of the call that it hands on. Nobody else is believed. */
function handedOn(context: Context, what: 'for' | 'proto' | 'host'): string[] {
  const isProxied = /^(::1|(::ffff:)?127\..*)$/.test(remoteAddress(context))
  const said = (isProxied && context.req.header(`x-forwarded-${what}`)) || ''
  return said.split(',').map(part => part.trim())
}

/** The address that a call came from. Behind a proxy it is the one that the proxy names last. */
const sender = (context: Context) => handedOn(context, 'for').at(-1) || remoteAddress(context)

/** Where the caller finds this service: behind a proxy with https, files with http would not open. */
function ownAddress(context: Context): string {
  const { protocol, host } = new URL(context.req.url)
  const [scheme] = handedOn(context, 'proto')
  const [name] = handedOn(context, 'host')
  return `${scheme ? `${scheme}:` : protocol}//${name || host}`
}

function parse(text: string): unknown {
  try {
    return text ? JSON.parse(text) : {}
  } catch {
    throw new Refusal('请求格式不正确')
  }
}

/** Always HTTP 200: the app reads only the envelope. Causes stay in the log, out of the user's sight. */
function refused(cause: unknown) {
  const { message, state, field } = cause instanceof Refusal ? cause : new Refusal('服务出错了，请稍后再试')
  const invSaved = cause instanceof AlreadySaved ? cause.id : undefined
  const invAsks = cause instanceof Question ? cause.asks : undefined
  return {
    invStaus: false,
    invState: state,
    invMessage: message,
    invField: field,
    invSaved,
    invAsks,
    returnData: null,
  }
}
