/*
 * Gathers the actions for cloud printers and templates into one list.
 */
import type { Actions } from '../action.ts'
import { cloudPrinters } from './cloudPrinters.ts'
import { templates } from './templates.ts'

export const printActions: Actions[] = [cloudPrinters, templates]
