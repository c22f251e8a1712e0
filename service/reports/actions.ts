/*
 * Joins the action tables of the neighbouring modules in one list; a new table has to be added
 * here to belong to it.
 */
import type { Actions } from '../action.ts'
import { buyReport } from './buyReport.ts'
import { dailyReport } from './dailyReport.ts'
import { goodsReport } from './goodsReport.ts'
import { profitReport } from './profitReport.ts'
import { saleReport } from './saleReport.ts'
import { todo } from './todo.ts'

export const reportsActions: Actions[] = [buyReport, dailyReport, goodsReport, profitReport, saleReport, todo]
