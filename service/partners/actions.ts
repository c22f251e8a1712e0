/*
 * Joins the action tables of customers, suppliers and what goes with them, such as grades, points
 * and visits, into one list.
 */
import type { Actions } from '../action.ts'
import { custom } from './custom.ts'
import { customAddress } from './customAddress.ts'
import { customGrade } from './customGrade.ts'
import { map } from './map.ts'
import { points } from './points.ts'
import { supplier } from './supplier.ts'
import { visit } from './visit.ts'

export const partnersActions: Actions[] = [custom, customAddress, customGrade, map, points, supplier, visit]
