import type { Warehouse as UsableWarehouse } from '@/components/pickers'

export { seesStores } from '@/common/session/scope'

/** A warehouse as it is kept, and as the pages about it hand it on: then every field is a text. */
export interface Warehouse extends UsableWarehouse {
  warehouseCode: string
  address: string
  remark: string
  /** 1: documents no longer take it. */
  status: number
  isDel: number
  branchName: string
}

type Marks = Pick<Warehouse, 'isDefault' | 'isLock' | 'status'>

/** What can be said of a warehouse besides its name, in the order of all pages. */
export const marksOf = ({ isDefault, isLock, status }: Marks) =>
  [
    Number(isDefault) === 1 && (['默认仓库', 'primary'] as const),
    Number(isLock) === 1 && (['已锁定', 'warning'] as const),
    Number(status) === 1 && (['已停用'] as const),
  ].filter(mark => mark !== false)
