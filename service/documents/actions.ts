import { allowed, concerned, signedIn, type Action, type Actions, type Call } from '../action.ts'
import { refuseIf } from '../refusal.ts'
import { approvals } from './approval.ts'
import { stockLater, voidDocument } from './change.ts'
import { documentDetail } from './detail.ts'
import type { DocumentKind } from './kind.ts'
import { expense, income } from './kinds/dailyFlow.ts'
import { kinds } from './kinds/index.ts'
import { lastPriceActions } from './lastPrices.ts'
import { documentPage } from './list.ts'
import { withSeenAmounts } from './prices.ts'
import { readable } from './reach.ts'
import { saveDocument } from './save.ts'
import { writeOffs } from './writeOffs.ts'

/** What every kind of document can do; its own actions go before the common ones. */
function actionsOf(kind: DocumentKind): Actions {
  const { name, right, stocked } = kind
  return {
    [`${name}/Save`]: allowed(`${right}A`, call => saveDocument(call, kind)),
    [`${name}/Detail`]: readable(right, call => withSeenAmounts(call, kind, documentDetail(call, kind))),
    [`${name}/PageQuery`]: allowed([`${right}V`, `${right}A`], call =>
      withSeenAmounts(call, kind, documentPage(call, kind)),
    ),
    [`${name}/WriteBack`]: allowed(`${right}W`, call => voidDocument(call, kind)),
    ...(stocked && { [`${name}/${stocked.action}`]: concerned([right], call => stockLater(call, kind)) }),
    ...kind.actions,
  }
}

/**
 * Daily income and expense share their controller: a saved document tells which of them is meant, else `financeType`
 * does, and each has rights of its own.
 */
function dailyFlows(incomes: Actions, expenses: Actions): Actions {
  const isExpense = ({ db, body }: Call) => {
    const saved = body.text('financeId') || body.text('financeIds')
    return saved
      ? db.one('SELECT 1 FROM Doc WHERE docId = ? AND type = 106', saved)
      : body.text('financeType') === '2'
  }
  const either = (path: string): Action =>
    signedIn(call => {
      const action = (isExpense(call) ? expenses : incomes)[path]!
      refuseIf(!action.open && !action.may(call.user), '无此操作权限')
      return action.run(call)
    })
  return Object.fromEntries(Object.keys(incomes).map(path => [path, either(path)]))
}

export const documents: Actions[] = [
  ...kinds.filter(({ name }) => name !== income.name).map(actionsOf),
  dailyFlows(actionsOf(income), actionsOf(expense)),
  lastPriceActions,
  writeOffs,
  approvals,
]
