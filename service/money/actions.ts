/*
 * Gathers the action tables of the money modules into one list, each table kept separate.
 */
import type { Actions } from '../action.ts'
import { accounts } from './accounts.ts'
import { balanceLists } from './balances.ts'
import { flows } from './flows.ts'
import { invoice } from './invoice.ts'
import { reconciliation } from './reconciliation.ts'

export const moneyActions: Actions[] = [accounts, balanceLists, flows, invoice, reconciliation]
