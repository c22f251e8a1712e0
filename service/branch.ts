import type { Call } from './action.ts'
import { ownRecord } from './masterRecords.ts'

/** The store that a written record belongs to: the main account of several stores names one, all others write for their own. */
export function branchOf(call: Call, otherwise = call.user.branchId): string {
  const { user, body } = call
  const chosen = user.isAdmin && user.isMultiStore ? body.text('belongBranchId') : ''
  return chosen ? ownRecord(call, 'Branch', chosen, '门店不存在').branchId : otherwise
}
