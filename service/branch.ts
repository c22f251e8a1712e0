import type { Call } from './action.ts'
import { found } from './refusal.ts'

/** The store that a written record belongs to: the main account of several stores names one, all others write for their own. */
export function branchOf({ db, user, body }: Call, otherwise = user.branchId): string {
  const chosen = user.isAdmin && user.isMultiStore ? body.text('belongBranchId') : ''
  if (!chosen) return otherwise
  return found(
    db.one<{ branchId: string }>(
      'SELECT branchId FROM Branch WHERE companyId = ? AND branchId = ? AND isDel = 0',
      user.companyId,
      chosen,
    ),
    '门店不存在',
  ).branchId
}
