/*
 * Answers the paged customer list. visibleCustoms first builds the conditions on which rows the
 * caller may see, and the page query then adds the filters of the form to the same Where, so they
 * narrow that set. The debt is worked out in SQL from PartnerMove rather than read from a stored
 * column.
 */
import { signedIn, type Actions, type Call } from '../action.ts'
import { pageOf, Where } from '../query.ts'
import { classWithSubclasses } from './classTree.ts'

/** What the customer owes now: opening balance and everything since. */
const totalAmt = `(c.initAmt - c.prepaidAmt + coalesce((
  SELECT sum(arrearsAmt - paidAmt - discountAmt) FROM PartnerMove WHERE partnerId = c.customId AND isWriteBack = 0), 0))`

const columns = `customId, customCode, customName, c.classId, className, c.phone, address, loti, lati, c.remark, c.status,
  isDefault, c.initAmt / 1e4 AS initAmt, c.prepaidAmt / 1e4 AS prepaidAmt, ${totalAmt} / 1e4 AS totalAmt, belongUserId,
  userName AS belongUserName, accPeriodType, maxArrears / 1e4 AS maxArrears, repaymentDate, labelId, shareFlag,
  branchShareFlag, c.branchId`

const from = 'Custom c JOIN ClassNode USING (classId) LEFT JOIN User ON userId = belongUserId'

/** Customers that the caller may see: his own, the shared ones and the default one; all for whoever bills for others. */
export function visibleCustoms({ user, body }: Call): Where {
  const where = new Where('c.companyId = ?', user.companyId)
  if (user.isAdmin) return where
  // With several stores both limits must hold: a customer of another store needs shareFlag or
  // isDefault, while branchShareFlag opens him to colleagues within his own store.
  if (user.isMultiStore) where.and('c.branchId = ? OR c.shareFlag = 1 OR c.isDefault = 1', user.branchId)
  // The value sent only switches this on; the id compared below is the caller's own.
  const ownOnly =
    body.text('beglongUserId') || !(user.billsForOthers || user.seesOthersDocuments || user.branchAdmin)
  if (ownOnly)
    where.and('belongUserId = ? OR c.branchShareFlag = 1 OR c.shareFlag = 1 OR c.isDefault = 1', user.userId)
  return where
}

export const custom: Actions = {
  'Custom/PageQuery': signedIn(call => {
    const { db, body } = call
    const where = visibleCustoms(call)
      .and('c.isDel = ?', body.flag('isDel'))
      .andIf(body.text('status'), 'c.status = ?')
      .andIf(body.text('isDefault'), 'c.isDefault = ?')
      .andIf(body.text('labelId'), 'c.labelId = ?')
      .andIf(body.text('queryBranchId'), 'c.branchId = ?')
      .search(body.text('searchKey'), 'c.customCode', 'c.customName', 'c.phone')
      .search(body.text('phone'), 'c.phone')
      .search(body.text('address'), 'c.address')
    const classId = body.text('classId')
    if (classId) where.in('c.classId', classWithSubclasses(db, classId))
    // The customId settles the order of customers created at the same moment, so that paging
    // neither repeats nor skips one.
    return pageOf(db, body, { select: columns, from, where, order: 'c.createTime DESC, customId' })
  }),
}
