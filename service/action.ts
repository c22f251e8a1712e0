import type { Body } from './body.ts'
import type { Database } from './database.ts'
import type { User } from './people/session.ts'

/** What every action works with. All of it runs in one transaction: a refusal leaves nothing behind. */
export interface Call {
  db: Database
  body: Body
  /** Who asks: company, store and rights come from here, never from the body. */
  user: User
  /** The data folder, for the few actions that keep files. */
  folder: string
}

type OpenCall = Omit<Call, 'user'>

export type Action =
  | { open: true; run: (call: OpenCall) => unknown }
  | { open?: false; may: (user: User) => boolean; run: (call: Call) => unknown }

/** Actions by their path below /api/api/, or below /api/ for those of the maker's own area. */
export type Actions = Record<string, Action>

/** For everyone, signed in or not. */
export const open = (run: (call: OpenCall) => unknown): Action => ({ open: true, run })

/** For every signed-in user: pickers and lookups that all work depends on. */
export const signedIn = (run: (call: Call) => unknown): Action => ({ may: () => true, run })

/** For the company's main account. */
export const mainOnly = (run: (call: Call) => unknown): Action => ({ may: user => user.isAdmin, run })

/** For users who hold one of the permission codes, and always for the main account. */
export const allowed = (codes: string | string[], run: (call: Call) => unknown): Action => ({
  may: user => [codes].flat().some(code => user.may(code)),
  run,
})

/** A reply without the envelope, which the picture code alone is. */
export class Bare {
  readonly reply: object
  constructor(reply: object) {
    this.reply = reply
  }
}
