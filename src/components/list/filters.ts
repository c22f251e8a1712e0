import { kvoAccount, kvoBranch, kvoBusiUser, kvoCreateUser, kvoWarehouse } from '@/components/pickers'
import type { PickerKind } from '@/components/pickers/kind'
import type { PartnerChoice } from '@/components/pickers/partners'
import type { ClassTree } from '@/common/page/classTree'
import { seesStores } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import type { BusinessType } from '@/common/trade/businessType'
import { thisPage } from '@/shell/pages'

/**
 * A row of the filter panel: a partner, or else what is chosen or typed goes into the query under `field`. That is the
 * id of a master record or of a class, one of a few fixed values, or a text.
 */
export type FilterCell = PartnerChoice | FieldCell

export type FieldCell = {
  label: string
  field: string
  /** Where it does not make sense for everyone. */
  isShown?: () => boolean
} & (
  | { kind: PickerKind<any> } // eslint-disable-line @typescript-eslint/no-explicit-any
  | { tree: ClassTree; financeType?: 1 | 2 }
  | { choices: { text: string; value: string }[] }
  /** The name of a customer or a supplier. */
  | { contact: true }
  /** A part of a name is enough; `partner` looks the whole one up. */
  | { hint: string; type?: 'tel'; refuses?: (text: string) => string | false; partner?: PartnerChoice }
)

/** The rows that make sense for whoever is signed in. */
export const forUser = (cells: FilterCell[]) =>
  cells.filter(cell => !('isShown' in cell) || (cell.isShown?.() ?? true))

/** What a filter panel asks for, and the captions of chosen records, by field. */
export interface PanelFilter {
  panel: Record<string, string>
  names: Record<string, string>
}

/** What a page is narrowed by when it opens: the store that the user looked at before. */
export function storeBefore(): PanelFilter {
  const { queryBranchId, branchName = '' } = thisPage().query
  return queryBranchId
    ? { panel: { queryBranchId }, names: { queryBranchId: branchName } }
    : { panel: {}, names: {} }
}

/** Only who sees several stores chooses one. */
export const byStore: FieldCell = {
  label: '门店',
  field: 'queryBranchId',
  kind: kvoBranch,
  isShown: seesStores,
}
export const byWarehouse: FieldCell = { label: '仓库', field: 'warehouseId', kind: kvoWarehouse }
export const byAccount: FieldCell = { label: '结算账户', field: 'accountId', kind: kvoAccount }
export const byHandler: FieldCell = { label: '经手人', field: 'busiUserId', kind: kvoBusiUser }
export const byMaker: FieldCell = { label: '制单人', field: 'createUserId', kind: kvoCreateUser }

/** Flows hold records of many kinds. */
export const byKind = (...choices: [text: string, busiType: BusinessType][]) => ({
  label: '业务类型',
  field: 'busiType',
  choices: [{ text: '全部', value: '' }, ...choices.map(([text, value]) => ({ text, value: String(value) }))],
})

export const byContact: FieldCell = { label: '往来单位', field: 'supplierCustomName', contact: true }

/** Bills on which something is owed, where the company writes them off singly. */
export const byOpen = (writeOff: 'SaleWriteOff' | 'BuyWriteOff'): FieldCell => ({
  label: '单据状态',
  field: 'isNeedHx',
  choices: [
    { text: '全部', value: '' },
    { text: '未结清', value: '1' },
  ],
  isShown: () => isOn(writeOff),
})
