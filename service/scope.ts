import { Where } from './query.ts'
import type { User } from './session.ts'

/**
 * The documents that a user may see. In a single store that is everything for the main account and for whoever may see
 * others' documents; in several stores everything for the main account and his own store for a manager. All others see
 * what they handle themselves.
 */
export function visibleDocuments(user: User): Where {
  const where = new Where('Doc.companyId = ?', user.companyId)
  if (user.isAdmin || (!user.isMultiStore && user.seesOthersDocuments)) return where
  if (user.isMultiStore) where.and('Doc.branchId = ?', user.branchId)
  return user.isMultiStore && user.branchAdmin ? where : where.and('Doc.busiUserId = ?', user.userId)
}
