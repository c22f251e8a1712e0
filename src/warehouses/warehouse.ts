import type { Warehouse as UsableWarehouse } from '@/components/pickers'
import { markChanged } from '@/common/page/refreshFlag'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { getBranchInfo, isMultiStore } from '@/common/session/scope'
import { toast } from '@/shell/feedback'

/** A warehouse as it is kept, and as the pages about it hand it on: then every field is a text. */
export interface Warehouse extends UsableWarehouse {
  warehouseCode: string
  address: string
  remark: string
  /** 1: documents no longer take it. */
  status: number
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

/** Whose store a warehouse is matters to who sees several. */
export const seesStores = () => isMultiStore() && getBranchInfo().isAdmin === 1

/**
 * Changes these fields alone: what a colleague did to the others since the page opened, such as locking the warehouse to
 * count it, stays.
 */
export async function changeWarehouse(
  {
    warehouseId,
    warehouseCode,
    warehouseName,
  }: Pick<Warehouse, 'warehouseId' | 'warehouseCode' | 'warehouseName'>,
  changes: object,
  done = '保存成功',
): Promise<boolean> {
  const reply = await post($appUrl.URL_Warehouse_Update, {
    ...{ warehouseId, warehouseCode, warehouseName },
    ...changes,
  })
  toast(reply.invStaus ? done : reply.invMessage || '保存失败')
  if (reply.invStaus) markChanged('isDorefreshWarehouse')
  return reply.invStaus
}
