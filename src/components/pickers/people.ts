import { $appUrl } from '@/common/request/appUrl'
import { getBranchInfo, isMultiStore, ownBranch } from '@/common/session/scope'
import type { PickerKind } from './kind'

interface Staff {
  userId: string
  userName: string
}

const staff = {
  id: 'userId',
  name: 'userName',
  url: $appUrl.URL_User_PageQuery,
  all: () => '全部',
} satisfies Partial<PickerKind<Staff>>

const inWork = { status: 0, isLock: 0 }
const oneself = (people: Staff[]) => people.filter(({ userId }) => userId === getBranchInfo().userId)

/** Who handles a document. Whoever may not write documents for others finds only himself. */
export const kvoBusiUser: PickerKind<Staff> = {
  ...staff,
  title: '选择经手人',
  query: addReceipt => ({ ...inWork, ...ownBranch(addReceipt) }),
  visible: people => {
    const { isAdmin, branchAdmin, billPower } = getBranchInfo()
    const forOthers = isAdmin === 1 || billPower || (isMultiStore() && branchAdmin === 1)
    return forOthers ? people : oneself(people)
  },
  preset: people => oneself(people)[0],
}

/** Who wrote a document, for filters. */
export const kvoCreateUser: PickerKind<Staff> = {
  ...staff,
  title: '选择制单人',
  query: () => ({ ...inWork, ...ownBranch() }),
  visible: people => {
    const { isAdmin, branchAdmin } = getBranchInfo()
    return isAdmin === 1 || branchAdmin === 1 ? people : oneself(people)
  },
}

/** Who approves a pre-order. It loads with the page, whose `@empty` hides the choice where nobody has to approve. */
export const kvoAuditUser: PickerKind<{ auditUserId: string; auditUserName: string }> = {
  title: '选择审核人',
  id: 'auditUserId',
  name: 'auditUserName',
  url: $appUrl.URL_UserAudit_PageQuery,
  query: () => ({ chooseUserId: getBranchInfo().userId, ...ownBranch(true) }),
  eager: true,
}
