import { kvoAccount, kvoBranch, kvoBusiUser, kvoCreateUser, kvoWarehouse } from '@/components/pickers'
import type { PickerKind } from '@/components/pickers/kind'

/** A row of the filter panel behind which a record is chosen; its id goes into the query under `field`. */
export interface FilterCell {
  label: string
  field: string
  // Each row of the panel has records of its own, and hands over no more than id and caption.
  kind: PickerKind<any> // eslint-disable-line @typescript-eslint/no-explicit-any
}

export const byStore: FilterCell = { label: '门店', field: 'queryBranchId', kind: kvoBranch }
export const byWarehouse: FilterCell = { label: '仓库', field: 'warehouseId', kind: kvoWarehouse }
export const byAccount: FilterCell = { label: '结算账户', field: 'accountId', kind: kvoAccount }
export const byHandler: FilterCell = { label: '经手人', field: 'busiUserId', kind: kvoBusiUser }
export const byMaker: FilterCell = { label: '制单人', field: 'createUserId', kind: kvoCreateUser }
