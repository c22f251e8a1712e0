import type { AfterCount, Call } from './action.ts'
import { actions } from './actions.ts'
import { Body } from './body.ts'
import type { Database } from './database.ts'
import { hiding } from './hidden.ts'
import { hashPassword, hashPasswordAside } from './people/secrets.ts'
import { sessionOver, stayOpen, userOf, type User } from './people/session.ts'
import { Refusal, refuseIf, sessionGone, WrongGuess } from './refusal.ts'
import { addOnce, newRecords } from './newRecords.ts'
import { doOnce } from './sentAgain.ts'

type Question = [
  db: Database,
  folder: string,
  path: string,
  token: string,
  fields: unknown,
  sender?: string,
  afterCount?: AfterCount,
]

/** Runs one action for whoever holds the token, all or nothing, and answers what the app calls `returnData`. */
export function answer(...question: Question): unknown {
  const { typed, run } = prepare(...question)
  return run(typed?.password && hashPassword(typed.password, typed.known))
}

/** The same for many at once: a password is hashed while others are answered. */
export async function answerSoon(...question: Question): Promise<unknown> {
  const { typed, sender, run } = prepare(...question)
  return run(typed?.password && (await hashPasswordAside(typed.password, typed.known, sender)))
}

/** What a stocktaking gained and lost: pieces at what they cost on average. */
const countedAmounts = ['surplusAmt', 'lostAmt']

/**
 * Goods, their units and lines of documents all go out with their prices; no action has to remember whose eyes see them.
 */
function asSeenBy(user: User, reply: unknown): unknown {
  const hidden = new Set([
    ...(user.seesBuyPrices ? [] : ['buyPrice']),
    ...(user.seesBuyPrices && user.seesCost ? [] : countedAmounts),
    ...user.hiddenSalePrices,
  ])
  return hidden.size ? hiding(hidden, reply) : reply
}

function prepare(...[db, folder, path, token, fields, sender = '', afterCount]: Question) {
  const action = Object.hasOwn(actions, path) ? actions[path] : undefined
  if (!action) throw new Refusal('没有此操作')
  const body = new Body(fields)

  function call(passwordHash = ''): Call {
    const user = token && !action!.open ? userOf(db, token) : undefined
    if (!action!.open) {
      if (!user) throw sessionGone(sessionOver(db, token))
      refuseIf(!action!.may(user), '无此操作权限')
    }
    // Open actions have no user, and their type keeps them from asking for one.
    return { db, path, body, folder, sender, passwordHash, afterCount, user: user! }
  }

  return {
    sender,
    typed: action.typed && db.read(() => action.typed!(call())),
    run(passwordHash?: string): unknown {
      if (!action.open) stayOpen(db, token)
      const work = () => {
        const asked = call(passwordHash)
        if (action.open) return action.run(asked)
        const reply = () => asSeenBy(asked.user, newRecords[path] ? addOnce(asked, path) : action.run(asked))
        return action.writes ? doOnce(asked, reply, action.stillHolds) : reply()
      }
      if (!action.writes) return db.read(work)
      const reply = db.write(() => {
        try {
          return work()
        } catch (cause) {
          if (cause instanceof WrongGuess) return cause
          throw cause
        }
      })
      if (reply instanceof WrongGuess) throw reply
      return reply
    },
  }
}
