import type { Actions } from '../action.ts'
import { documents } from '../documents/actions.ts'
import { accounts } from './accounts.ts'
import { annex } from './annex.ts'
import { balanceLists } from './balances.ts'
import { batches } from './batches.ts'
import { billNumber } from './billNumber.ts'
import { branches } from './branches.ts'
import { buyReport } from './buyReport.ts'
import { classTrees } from './classTree.ts'
import { company } from './company.ts'
import { custom } from './custom.ts'
import { customAddress } from './customAddress.ts'
import { customGrade } from './customGrade.ts'
import { dictionary } from './dictionary.ts'
import { invoice } from './invoice.ts'
import { locations } from './locations.ts'
import { maker } from './maker.ts'
import { map } from './map.ts'
import { printSettings } from './printSettings.ts'
import { product } from './product.ts'
import { profitReport } from './profitReport.ts'
import { reconciliation } from './reconciliation.ts'
import { register } from './register.ts'
import { reset } from './reset.ts'
import { roles } from './roles.ts'
import { saleReport } from './saleReport.ts'
import { serials } from './serials.ts'
import { settings } from './settings.ts'
import { shop } from './shop.ts'
import { signIn } from './signIn.ts'
import { stock } from './stock.ts'
import { stockWarning } from './stockWarning.ts'
import { todo } from './todo.ts'
import { users } from './users.ts'
import { spec } from './spec.ts'
import { storageTypes } from './storageType.ts'
import { supplier } from './supplier.ts'
import { unit } from './unit.ts'
import { visit } from './visit.ts'
import { warehouses } from './warehouses.ts'

/** Every action that the service answers; a path that is not here is refused. */
export const actions: Actions = {
  ...signIn,
  ...register,
  ...settings,
  ...printSettings,
  ...annex,
  ...billNumber,
  ...company,
  ...users,
  ...roles,
  ...branches,
  ...reset,
  ...maker,
  ...todo,
  ...saleReport,
  ...buyReport,
  ...profitReport,
  ...classTrees,
  ...custom,
  ...unit,
  ...spec,
  ...product,
  ...customAddress,
  ...customGrade,
  ...dictionary,
  ...supplier,
  ...balanceLists,
  ...reconciliation,
  ...invoice,
  ...warehouses,
  ...locations,
  ...accounts,
  ...serials,
  ...stock,
  ...stockWarning,
  ...storageTypes,
  ...batches,
  ...shop,
  ...visit,
  ...map,
  ...documents,
}
