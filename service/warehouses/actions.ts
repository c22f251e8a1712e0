/*
 * Gathers the action tables of the warehouse modules into one list; a module that is not entered
 * here is not part of it.
 */
import type { Actions } from '../action.ts'
import { batches } from './batches.ts'
import { locations } from './locations.ts'
import { serials } from './serials.ts'
import { stock } from './stock.ts'
import { stockWarning } from './stockWarning.ts'
import { storageTypes } from './storageType.ts'
import { warehouses } from './warehouses.ts'

export const warehousesActions: Actions[] = [
  batches,
  locations,
  serials,
  stock,
  stockWarning,
  storageTypes,
  warehouses,
]
