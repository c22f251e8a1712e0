import type { Actions } from './action.ts'
import { combos } from './combos/combos.ts'
import { companyActions } from './company/actions.ts'
import { documentsActions } from './documents/actions.ts'
import { goodsActions } from './goods/actions.ts'
import { links } from './links/links.ts'
import { moneyActions } from './money/actions.ts'
import { partnersActions } from './partners/actions.ts'
import { peopleActions } from './people/actions.ts'
import { printActions } from './print/actions.ts'
import { reportsActions } from './reports/actions.ts'
import { shopActions } from './shop/actions.ts'
import { warehousesActions } from './warehouses/actions.ts'

/** Every action that the service answers, room by room; a path that is not here is refused. */
export const actions: Actions = together(
  ...peopleActions,
  ...companyActions,
  ...goodsActions,
  combos,
  ...warehousesActions,
  ...partnersActions,
  ...documentsActions,
  ...moneyActions,
  ...shopActions,
  ...reportsActions,
  ...printActions,
  links,
)

/** Two actions with one path would hide one of them. */
function together(...rooms: Actions[]): Actions {
  const paths = rooms.flatMap(Object.keys)
  const twice = paths.find((path, i) => paths.indexOf(path) !== i)
  if (twice) throw new Error(`Two actions answer ${twice}`)
  return Object.assign({}, ...rooms)
}
