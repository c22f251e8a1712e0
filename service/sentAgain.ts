import type { Call } from './action.ts'
import { hashToken } from './people/secrets.ts'

/** How much longer than the first call the second one may have been on its way. */
const travel = 10_000

/**
 * Where a reply gets lost, the user does not know that all is done and presses again: nobody is to be written down twice
 * for that, or told that his name is taken. The phone says for how long (`lostFor`) it has been sending the very same
 * without an answer. If that was the last thing done in the session, and still holds, it is answered again and not done
 * again.
 */
export function doOnce(
  call: Call,
  /** With the token, so that nobody who reads the database can try out the passwords in it. */
  sent: [token: string, path: string, fields: unknown],
  lostFor: number | undefined,
  run: () => unknown,
  stillHolds?: (call: Call) => void,
): unknown {
  const { db, user } = call
  const doneTime = Date.now()
  const doneHash = hashToken(JSON.stringify(sent))
  const done =
    lostFor &&
    db.one<{ doneReply: string }>(
      'SELECT doneReply FROM Session WHERE tokenHash = ? AND doneHash = ? AND doneTime >= ?',
      user.session,
      doneHash,
      doneTime - lostFor - travel,
    )
  if (done) {
    stillHolds?.(call)
    return JSON.parse(done.doneReply)
  }
  const reply = run() ?? null
  const doneReply = JSON.stringify(reply)
  db.update('Session', { doneHash, doneTime, doneReply }, { tokenHash: user.session })
  return reply
}

/** What was written down in this session by the id that the phone gave it, and what its form said. */
export const writtenBefore = ({ db, user }: Call, newId: string) =>
  db.one<{ recordId: string; sent: string }>(
    'SELECT recordId, sent FROM NewRecord WHERE tokenHash = ? AND newId = ?',
    user.session,
    newId,
  )

/** … and notes it, for when the same form comes again. */
export function noteWritten(
  { db, user, body }: Call,
  recordId: string,
  newId = body.text('newId', 50),
  sent = '{}',
): void {
  if (!newId) return
  const key = { tokenHash: user.session, newId }
  if (!db.update('NewRecord', { recordId, sent }, key)) db.insert('NewRecord', { ...key, recordId, sent })
}
