import { getBranchInfo, isMultiStore } from './scope'
import { isOn } from './settings'

/**
 * What a query is narrowed to for the signed-in user. Spread it last into the body: it overrides the page's own
 * filter. `chosenBranch` is the store picked in that filter.
 */

interface Scope {
  busiUserId?: string
  queryBranchId?: string
  searchType?: number
}

/**
 * With several stores the main account sees all or the chosen one, a manager his own, other staff their own documents
 * in it. `ownOnly` tells whether a sub-account of a single store sees nothing but his own.
 */
function narrowed(chosenBranch: string, ownOnly: boolean): Scope {
  const { isAdmin, branchAdmin, userId, branchId } = getBranchInfo()
  if (!isMultiStore()) return ownOnly && isAdmin !== 1 ? { busiUserId: userId, searchType: 2 } : {}
  if (isAdmin === 1) return chosenBranch ? { queryBranchId: chosenBranch } : {}
  return branchAdmin === 1 ? { queryBranchId: branchId } : { queryBranchId: branchId, busiUserId: userId }
}

/** Lists of documents: the right to see others' documents counts in a single store. */
export const dataScope = (chosenBranch = '') => narrowed(chosenBranch, !getBranchInfo().billPermission)

/** Reports: that right does not count. */
export const reportScope = (chosenBranch = '') => narrowed(chosenBranch, true)

/** Account transfers, funds flow and payables, which belong to a store and to nobody in it. */
export const storeScope = (chosenBranch = '') => narrowed(chosenBranch, false)

/** Lists of pre-orders; `approval` is the setting that has them approved by named users. */
export function offerScope(
  approval: 'SaleApproval' | 'BuyApproval',
  chosenBranch = '',
): Scope & { auditUserIdOrBusiUserId?: string } {
  const { isAdmin, branchAdmin, billPermission, userId } = getBranchInfo()
  if (isAdmin !== 1 && billPermission) return isMultiStore() && branchAdmin === 1 ? dataScope() : {}
  const scope = dataScope(chosenBranch)
  if (isAdmin === 1 || !isOn(approval)) return scope
  return { ...scope, busiUserId: '', auditUserIdOrBusiUserId: userId }
}

/** Handler and store of finance and report queries that name them themselves. */
export function employeePermissions(): { busiUserId: string; queryBranchId?: string } {
  const { userId, branchId, branchAdmin, billPermission } = getBranchInfo()
  const seesAll = billPermission || (isMultiStore() && branchAdmin === 1)
  return { busiUserId: seesAll ? '' : userId, ...(isMultiStore() && { queryBranchId: branchId }) }
}

/** The store that the page's filter names, where there are several. */
const chosen = (branch: string) => (isMultiStore() && branch ? { queryBranchId: branch } : {})

/** Receivables and statements: what the user's own customers owe. */
export function receivableScope(chosenBranch = ''): { beglongUserId?: string; queryBranchId?: string } {
  if (getBranchInfo().isAdmin === 1) return chosen(chosenBranch)
  const { busiUserId, ...store } = employeePermissions()
  return { beglongUserId: busiUserId, ...store }
}

/** Customers and visits: who may not bill for others sees his own customers. */
export function customScope(chosenBranch = ''): { beglongUserId?: string; queryBranchId?: string } {
  const { isAdmin, billPower, userId } = getBranchInfo()
  return { ...chosen(chosenBranch), ...(isAdmin !== 1 && !billPower && { beglongUserId: userId }) }
}
