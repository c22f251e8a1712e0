import type { Actions } from '../action.ts'
import { billNumber } from './billNumber.ts'
import { branches } from './branches.ts'
import { company } from './company.ts'
import { custom } from './custom.ts'
import { maker } from './maker.ts'
import { product } from './product.ts'
import { register } from './register.ts'
import { reset } from './reset.ts'
import { roles } from './roles.ts'
import { saleReport } from './saleReport.ts'
import { settings } from './settings.ts'
import { signIn } from './signIn.ts'
import { todo } from './todo.ts'
import { users } from './users.ts'
import { spec } from './spec.ts'
import { unit } from './unit.ts'

/** Every action that the service answers; a path that is not here is refused. */
export const actions: Actions = {
  ...signIn,
  ...register,
  ...settings,
  ...billNumber,
  ...company,
  ...users,
  ...roles,
  ...branches,
  ...reset,
  ...maker,
  ...todo,
  ...saleReport,
  ...custom,
  ...unit,
  ...spec,
  ...product,
}
