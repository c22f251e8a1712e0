import type { Call } from '../action.ts'
import { Where } from '../query.ts'

/** Whose stock a query counts, as a condition on `warehouseId`: the warehouse it names, else all that the user may use. */
export function stockScope({ user, body }: Call, field = 'stockQueryWarehouseId'): Where {
  const where = new Where('1').andIf(body.text(field), 'warehouseId = ?')
  const { warehouses } = user
  return warehouses === 'all' ? where : where.in('warehouseId', warehouses)
}
