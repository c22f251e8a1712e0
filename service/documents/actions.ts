import { allowed, signedIn, type Actions } from '../action.ts'
import { stockLater, voidDocument } from './change.ts'
import { kinds, type DocumentKind } from './kind.ts'
import { lastPriceActions } from './lastPrices.ts'
import { documentDetail } from './detail.ts'
import { documentPage } from './list.ts'
import { saveDocument } from './save.ts'
import { sales } from './sales.ts'
import { writeOffs } from './writeOffs.ts'

/** What every kind of document can do. */
function actionsOf(kind: DocumentKind): Actions {
  const { name, right, stocked } = kind
  return {
    [`${name}/Save`]: allowed(`${right}A`, call => saveDocument(call, kind)),
    [`${name}/Detail`]: signedIn(call => documentDetail(call, kind)),
    [`${name}/PageQuery`]: allowed([`${right}V`, `${right}A`], call => documentPage(call, kind)),
    [`${name}/WriteBack`]: allowed(`${right}W`, call => voidDocument(call, kind)),
    ...(stocked && { [`${name}/${stocked.action}`]: signedIn(call => stockLater(call, kind)) }),
  }
}

export const documents: Actions = Object.assign(
  {},
  ...kinds.map(actionsOf),
  sales,
  lastPriceActions,
  writeOffs,
)
