import { signedIn, type Actions } from '../action.ts'
import { countDocuments } from '../documents/count.ts'
import { turned } from '../documents/sources.ts'
import { types } from '../recordTypes.ts'
import { visibleDocuments } from '../scope.ts'
import { raw, sql } from '../sql.ts'

const { salePreOrder, purchasePreOrder, sale, purchase } = types

/** The work that waits, each kind counted as the list that the home tab opens for it. */
const waiting = {
  saleOfferAuditCount: `type = ${salePreOrder} AND auditStatus = 0`,
  buyOfferAuditCount: `type = ${purchasePreOrder} AND auditStatus = 0`,
  saleOutStorageCount: `type = ${sale} AND isStocked = 0`,
  buyOutStorageCount: `type = ${purchase} AND isStocked = 0`,
  // Sales pre-orders wait until everything is sold, purchase pre-orders until the first purchase.
  saleOfferNoTurnCount: `type = ${salePreOrder} AND auditStatus = 1 AND ${turned} < 2`,
  buyOfferNoTurnCount: `type = ${purchasePreOrder} AND auditStatus = 1 AND ${turned} = 0`,
}

export const todo: Actions = {
  'Data/TodoCount': signedIn(({ db, body, user }) =>
    Object.entries(waiting).map(([typeCode, condition]) => {
      // Pre-orders wait for whoever has to approve them too, so a user's own are not asked for alone.
      const isPreOrder = typeCode.includes('Offer')
      const where = visibleDocuments(user, isPreOrder)
        .and(sql`isWriteBack = 0 AND isDraft = 0 AND ${raw(condition)}`)
        .andIf(sql`busiUserId = ${isPreOrder ? '' : body.text('busiUserId')}`)
        .andIf(sql`branchId = ${body.text('queryBranchId')}`)
      return { typeCode, count: countDocuments(db, where) }
    }),
  ),
}
