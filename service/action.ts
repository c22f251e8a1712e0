import type { Body } from './body.ts'
import type { Database } from './database.ts'
import type { Menu, Right } from './people/menus.ts'
import type { User } from './people/session.ts'

/**
 * What becomes of stock that was counted since the goods of a document may have moved: the count stands, or they move
 * only now. A void bill may have been copied before, and the copy takes its place. Phones that can ask their user say
 * `ask`.
 */
export const afterCounts = ['stands', 'moves', 'copied', 'ask'] as const
export type AfterCount = (typeof afterCounts)[number]

/** What every action works with. All of it runs in one transaction: a refusal leaves nothing behind. */
export interface Call {
  db: Database
  /** The action that is asked for. */
  path: string
  body: Body
  /** Who asks: company, store and rights come from here, never from the body. */
  user: User
  /** The data folder, for the few actions that keep files. */
  folder: string
  /** The address that the call came from. */
  sender: string
  /** The hash of the password that the action takes (`withPassword`). */
  passwordHash: string
  /** What the user says of goods that were counted since; clients that can't ask him say nothing. */
  afterCount?: AfterCount
}

type OpenCall = Omit<Call, 'user'>

/** The password in a body; with the hash of an account it is hashed to be compared, otherwise to be kept. */
export interface Typed {
  password: string
  known?: string | null
}

/** An action reads, beside all others and beside whoever writes; one that changes something says so (`writing`). */
export type Action = {
  writes?: true
  typed?: (call: Call) => Typed
  /** One of these is asked for. */
  rights?: Right[]
  /** Refuses where somebody else has undone it since: who heard no answer is not told then that it is done. */
  stillHolds?: (call: Call) => void
} & (
  | { open: true; run: (call: OpenCall) => unknown }
  | { open?: false; may: (user: User) => boolean; run: (call: Call) => unknown }
)

/** Actions by their path below /api/api/, or below /api/ for those of the maker's own area. */
export type Actions = Record<string, Action>

/** For everyone, signed in or not. */
export const open = (run: (call: OpenCall) => unknown): Action => ({ open: true, run })

/** For every signed-in user: pickers and lookups that all work depends on. */
export const signedIn = (run: (call: Call) => unknown): Action => ({ may: () => true, run })

/** For the company's main account. */
export const mainOnly = (run: (call: Call) => unknown): Action => ({ may: user => user.isAdmin, run })

/** For users who hold one of the rights, and always for the main account. */
export const allowed = (rights: Right | Right[], run: (call: Call) => unknown): Action => ({
  rights: [rights].flat(),
  may: user => user.may(...[rights].flat()),
  run,
})

/** For users whose work has to do with one of the menu entries. */
export const concerned = (menus: Menu[], run: (call: Call) => unknown): Action => ({
  may: user => user.worksWith(menus),
  run,
})

const thatWrites =
  <Asked extends unknown[]>(kind: (...asked: Asked) => Action) =>
  (...asked: Asked): Action => ({ ...kind(...asked), writes: true })

/** The same for actions that change something: `writing.allowed('sale.add', …)`. They come one after the other. */
export const writing = {
  open: thatWrites(open),
  signedIn: thatWrites(signedIn),
  mainOnly: thatWrites(mainOnly),
  allowed: thatWrites(allowed),
  concerned: thatWrites(concerned),
}

/** Hashing a password is slow on purpose, so that is done before the action begins and holds nobody up. */
export const withPassword = (typed: NonNullable<Action['typed']>, action: Action): Action => ({
  ...action,
  typed,
})

/** A reply without the envelope, which the picture code alone is. */
export class Bare {
  readonly reply: object
  constructor(reply: object) {
    this.reply = reply
  }
}
