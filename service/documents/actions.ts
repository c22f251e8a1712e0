import { allowed, signedIn, type Actions } from '../action.ts'
import { approvals } from './approval.ts'
import { stockLater, voidDocument } from './change.ts'
import { documentDetail } from './detail.ts'
import type { DocumentKind } from './kind.ts'
import { kinds } from './kinds/index.ts'
import { lastPriceActions } from './lastPrices.ts'
import { documentPage } from './list.ts'
import { withSeenAmounts } from './prices.ts'
import { saveDocument } from './save.ts'
import { writeOffs } from './writeOffs.ts'

/** What every kind of document can do; its own actions go before the common ones. */
function actionsOf(kind: DocumentKind): Actions {
  const { name, right, stocked } = kind
  return {
    [`${name}/Save`]: allowed(`${right}A`, call => saveDocument(call, kind)),
    [`${name}/Detail`]: signedIn(call => withSeenAmounts(call, kind, documentDetail(call, kind))),
    [`${name}/PageQuery`]: allowed([`${right}V`, `${right}A`], call =>
      withSeenAmounts(call, kind, documentPage(call, kind)),
    ),
    [`${name}/WriteBack`]: allowed(`${right}W`, call => voidDocument(call, kind)),
    ...(stocked && { [`${name}/${stocked.action}`]: signedIn(call => stockLater(call, kind)) }),
    ...kind.actions,
  }
}

export const documents: Actions[] = [...kinds.map(actionsOf), lastPriceActions, writeOffs, approvals]
