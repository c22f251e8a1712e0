import type { Actions } from './action.ts'
import { documents } from './documents/actions.ts'
import { accounts } from './money/accounts.ts'
import { annex } from './company/annex.ts'
import { balanceLists } from './money/balances.ts'
import { flows } from './money/flows.ts'
import { batches } from './warehouses/batches.ts'
import { billNumber } from './company/billNumber.ts'
import { branches } from './people/branches.ts'
import { buyReport } from './reports/buyReport.ts'
import { classTrees } from './goods/classTree.ts'
import { combos } from './combos/combos.ts'
import { cloudPrinters } from './print/cloudPrinters.ts'
import { company } from './company/company.ts'
import { custom } from './partners/custom.ts'
import { customAddress } from './partners/customAddress.ts'
import { customGrade } from './partners/customGrade.ts'
import { dailyReport } from './reports/dailyReport.ts'
import { dealers } from './company/dealers.ts'
import { dictionary } from './company/dictionary.ts'
import { goodsReport } from './reports/goodsReport.ts'
import { invites } from './people/invites.ts'
import { invoice } from './money/invoice.ts'
import { links } from './links/links.ts'
import { locations } from './warehouses/locations.ts'
import { maker } from './company/maker.ts'
import { map } from './partners/map.ts'
import { points } from './partners/points.ts'
import { printSettings } from './company/printSettings.ts'
import { product } from './goods/product.ts'
import { profitReport } from './reports/profitReport.ts'
import { reconciliation } from './money/reconciliation.ts'
import { register } from './people/register.ts'
import { reset } from './company/reset.ts'
import { roles } from './people/roles.ts'
import { saleReport } from './reports/saleReport.ts'
import { serials } from './warehouses/serials.ts'
import { settings } from './company/settings.ts'
import { shop } from './shop/shop.ts'
import { shopOrders } from './shop/orders.ts'
import { shoppers } from './shop/shoppers.ts'
import { signIn } from './people/signIn.ts'
import { stock } from './warehouses/stock.ts'
import { stockWarning } from './warehouses/stockWarning.ts'
import { templates } from './print/templates.ts'
import { todo } from './reports/todo.ts'
import { users } from './people/users.ts'
import { spec } from './goods/specPresets.ts'
import { storageTypes } from './warehouses/storageType.ts'
import { supplier } from './partners/supplier.ts'
import { unit } from './goods/unit.ts'
import { visit } from './partners/visit.ts'
import { warehouses } from './warehouses/warehouses.ts'

/** Every action that the service answers; a path that is not here is refused. */
export const actions: Actions = together(
  signIn,
  register,
  settings,
  points,
  printSettings,
  templates,
  cloudPrinters,
  annex,
  billNumber,
  company,
  users,
  roles,
  branches,
  reset,
  maker,
  dealers,
  invites,
  todo,
  saleReport,
  buyReport,
  profitReport,
  goodsReport,
  dailyReport,
  classTrees,
  custom,
  unit,
  spec,
  product,
  combos,
  customAddress,
  customGrade,
  dictionary,
  supplier,
  balanceLists,
  flows,
  reconciliation,
  invoice,
  warehouses,
  locations,
  accounts,
  serials,
  stock,
  stockWarning,
  storageTypes,
  batches,
  shop,
  shopOrders,
  shoppers,
  visit,
  map,
  links,
  ...documents,
)

/** Two actions with one path would hide one of them. */
function together(...rooms: Actions[]): Actions {
  const paths = rooms.flatMap(Object.keys)
  const twice = paths.find((path, i) => paths.indexOf(path) !== i)
  if (twice) throw new Error(`Two actions answer ${twice}`)
  return Object.assign({}, ...rooms)
}
