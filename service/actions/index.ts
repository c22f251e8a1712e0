import type { Actions } from '../action.ts'
import { billNumber } from './billNumber.ts'
import { custom } from './custom.ts'
import { register } from './register.ts'
import { settings } from './settings.ts'
import { signIn } from './signIn.ts'

/** Every action that the service answers; a path that is not here is refused. */
export const actions: Actions = {
  ...signIn,
  ...register,
  ...settings,
  ...billNumber,
  ...custom,
}
