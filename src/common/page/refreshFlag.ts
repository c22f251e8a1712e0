import { onShow } from '@/shell/pages'
import { storage } from '@/shell/storage'

/** The lists that other pages can mark as changed; the names are keys in the device's storage. */
export type RefreshFlag =
  | 'isDorefreshSaleList'
  | 'isDorefreshSalePer'
  | 'isDorefreshExchaList'
  | 'isDorefreshSaleReturn'
  | 'isDorefreshPurchaseOrder'
  | 'isDorefreshInstorage'
  | 'isDorefreshOutstorage'
  | 'isDorefreshTransfer'
  | 'isDorefreshAssembly'
  | 'isDorefreshInventory'
  | 'isDorefreshPrice'
  | 'isDorefreshSaleInvoicing'
  | 'isDorefreshBuyInvoicing'
  /** Customers, and what they owe. */
  | 'isDorefreshReceivable'
  /** Suppliers, and what we owe them. */
  | 'isDorefreshPay'
  | 'isAddLoca'
  | 'isDayIncomeAdd'
  | 'isDayeExpensesAdd'
  | 'isCustomReceiveAdd'
  | 'isSupplierPayAdd'
  | 'isPreOrderAdd'
  | 'isPurchaseReturnOrderAdd'
  | 'isDorefreshAccountTrans'
  | 'isDorefreshCustomCz'
  | 'isDorefreshStoreOrder'

const marks = (flag: RefreshFlag) => storage.get<number>(flag) ?? 0

/** Whoever changed a record marks the lists that show it. */
export function markChanged(...flags: RefreshFlag[]): void {
  for (const flag of flags) storage.set(flag, marks(flag) + 1)
}

/** Reloads a list when it is shown again and was marked since; every list on the stack sees the mark. */
export function useRefreshFlag(flag: RefreshFlag, reload: () => unknown): void {
  let seen = marks(flag)
  onShow(() => {
    if (seen === marks(flag)) return
    seen = marks(flag)
    return reload()
  })
}
