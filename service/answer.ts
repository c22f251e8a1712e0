import type { Action } from './action.ts'
import { actions } from './actions.ts'
import { Body } from './body.ts'
import type { Database } from './database.ts'
import { Refusal, refuseIf, sessionGone } from './refusal.ts'
import { userOf } from './people/session.ts'

/** Runs one action for whoever holds the token, all or nothing, and answers what the app calls `returnData`. */
export function answer(db: Database, folder: string, path: string, token: string, fields: unknown): unknown {
  const action: Action | undefined = Object.hasOwn(actions, path) ? actions[path] : undefined
  if (!action) throw new Refusal('没有此操作')
  const body = new Body(fields)
  return db.write(() => {
    if (action.open) return action.run({ db, body, folder })
    const user = token ? userOf(db, token) : undefined
    if (!user) throw sessionGone()
    refuseIf(!action.may(user), '无此操作权限')
    return action.run({ db, body, folder, user })
  })
}
