import { onShow } from '@/shell/pages'
import { storage } from '@/shell/storage'

/** The lists that other pages can mark as changed; the names are keys in the device's storage. */
export type RefreshFlag =
  | 'isDorefreshSaleList'
  | 'isDorefreshSalePer'
  | 'isDorefreshExchaList'
  | 'isDorefreshPurchaseOrder'
  | 'isDorefreshPrice'
  | 'isDorefreshSaleInvoicing'
  | 'isDorefreshBuyInvoicing'
  | 'isDorefreshReceivable'
  | 'isDorefreshPay'
  | 'isAddLoca'
  | 'isDayIncomeAdd'
  | 'isDayeExpensesAdd'
  | 'isCustomReceiveAdd'
  | 'isSupplierPayAdd'
  | 'isPreOrderAdd'
  | 'isPurchaseReturnOrderAdd'

/** Whoever changed a record marks the list that shows it. */
export const markChanged = (flag: RefreshFlag) => storage.set(flag, 1)

/** A list clears its mark when it opens and reloads whenever it is shown with the mark set. */
export function useRefreshFlag(flag: RefreshFlag, reload: () => unknown): void {
  storage.set(flag, 0)
  onShow(() => {
    if (storage.get(flag) !== 1) return
    storage.set(flag, 0)
    return reload()
  })
}
