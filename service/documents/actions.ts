/*
 * Puts together the actions for all documents. Each kind yields the same basic paths under its own
 * name, guarded by its own rights, and may add or replace some. Where two kinds share a name, both
 * sets are built, and a wrapper chooses between them at each call.
 */
import { allowed, signedIn, writing, type Action, type Actions, type Call } from '../action.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'
import { annex } from './annex.ts'
import { approvals } from './approval.ts'
import { named, namedId, stockLater, voidDocument } from './change.ts'
import { documentDetail } from './detail.ts'
import type { DocumentKind } from './kind.ts'
import { expense, income } from './kinds/dailyFlow.ts'
import { kinds } from './kinds/index.ts'
import { deposit, remainders, storedValue } from './kinds/storedValue.ts'
import { lastPriceActions } from './lastPrices.ts'
import { documentPage } from './list.ts'
import { lastTries, saveOnce } from './once.ts'
import { withSeenAmounts } from './prices.ts'
import { readable } from './reach.ts'
import { writeOffs } from './writeOffs.ts'

/** What every kind of document can do; its own actions go before the common ones. */
function actionsOf(kind: DocumentKind): Actions {
  const { name, right, stocked } = kind
  return {
    [`${name}/Save`]: writing.allowed(`${right}.add`, call => saveOnce(call, kind)),
    [`${name}/Detail`]: readable(right, call => withSeenAmounts(call, kind, documentDetail(call, kind))),
    [`${name}/PageQuery`]: allowed([`${right}.see`, `${right}.add`], call =>
      withSeenAmounts(call, kind, documentPage(call, kind)),
    ),
    [`${name}/WriteBack`]: writing.allowed(`${right}.void`, call => voidDocument(call, kind)),
    ...(stocked && {
      [`${name}/${stocked.action}`]: {
        ...writing.concerned([right], call => stockLater(call, kind)),
        stillHolds: call => named(call, kind),
      },
    }),
    ...kind.actions,
  }
}

/**
 * Two kinds that share a controller: a saved document tells which of them is meant, else the field does, by 2 for the
 * second. Each has rights of its own.
 */
function eitherOf(field: string, first: DocumentKind, second: DocumentKind): Actions {
  const [ones, others] = [actionsOf(first), actionsOf(second)]
  // The saved document outweighs the field: if the id belongs to a document of the second type,
  // the second kind answers even when the field says 1 or is missing. An id that is not found
  // falls to the first kind.
  const isSecond = ({ db, body }: Call) => {
    const saved = namedId(body, first)
    return saved
      ? db.one(sql`SELECT 1 FROM Doc WHERE docId = ${saved} AND type = ${second.type}`)
      : body.text(field) === '2'
  }
  // Which kind is meant is known only once the call is there, so the wrapper asks just for a
  // signed-in user, and the chosen action's own right is checked inside. Whether the path writes
  // is read from the first kind.
  const either = (path: string): Action => {
    const kind = ones[path]!.writes ? writing.signedIn : signedIn
    return kind(call => {
      const action = (isSecond(call) ? others : ones)[path]!
      refuseIf(!action.open && !action.may(call.user), '无此操作权限')
      return action.run(call)
    })
  }
  // The paths come from the first kind alone; one that only the second had would not be served.
  return Object.fromEntries(Object.keys(ones).map(path => [path, either(path)]))
}

/**
 * Each name covers both kinds of its pair, so the filter below leaves both out and `eitherOf`
 * registers them instead.
 */
const sharing = [income.name, storedValue.name]

export const documentsActions: Actions[] = [
  ...kinds.filter(({ name }) => !sharing.includes(name)).map(actionsOf),
  eitherOf('financeType', income, expense),
  eitherOf('czType', storedValue, deposit),
  remainders,
  lastPriceActions,
  writeOffs,
  approvals,
  lastTries,
  annex,
]
