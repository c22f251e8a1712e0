/*
 * Gathers the action tables of the company's own data, from bill numbers to settings, into the one
 * list that is exported as `companyActions`.
 */
import type { Actions } from '../action.ts'
import { billNumber } from './billNumber.ts'
import { company } from './company.ts'
import { dealers } from './dealers.ts'
import { dictionary } from './dictionary.ts'
import { maker } from './maker.ts'
import { printSettings } from './printSettings.ts'
import { reset } from './reset.ts'
import { settings } from './settings.ts'

export const companyActions: Actions[] = [
  billNumber,
  company,
  dealers,
  dictionary,
  maker,
  printSettings,
  reset,
  settings,
]
