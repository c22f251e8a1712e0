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
  /** Goods among which some are picked. */
  | 'isDorefreshProduct'
  | 'isDorefreshPrice'
  | 'isDorefreshSaleInvoicing'
  | 'isDorefreshBuyInvoicing'
  /** Customers, and what they owe. */
  | 'isDorefreshReceivable'
  /** Suppliers, and what we owe them. */
  | 'isDorefreshPay'
  | 'isAddLoca'
  | 'isDorefreshUser'
  | 'isDorefreshBranch'
  | 'isDorefreshWarehouse'
  | 'isDayIncomeAdd'
  | 'isDayeExpensesAdd'
  | 'isCustomReceiveAdd'
  | 'isSupplierPayAdd'
  | 'isPreOrderAdd'
  | 'isPurchaseReturnOrderAdd'
  | 'isDorefreshAccountTrans'
  | 'isDorefreshCustomCz'
  | 'isDorefreshStoreOrder'
  | 'isDorefreshVisit'

const marks = (flag: RefreshFlag) => storage.get<number>(flag) ?? 0

/** Whoever changed a record marks the lists that show it. */
export function markChanged(...flags: RefreshFlag[]): void {
  for (const flag of flags) storage.set(flag, marks(flag) + 1)
}

const written = new Map<RefreshFlag, string>()

/** Whoever wrote a record of that day finds it in its list, whatever days that one shows: also a payment of last month. */
export function markWritten(time: string, ...flags: RefreshFlag[]): void {
  for (const flag of flags) written.set(flag, time.slice(0, 10))
  markChanged(...flags)
}

/** The day that a list has to show now, told once. */
export function writtenDay(flags: RefreshFlag | RefreshFlag[]): string | undefined {
  const days = [flags].flat().map(flag => {
    const day = written.get(flag)
    written.delete(flag)
    return day
  })
  return days.find(Boolean)
}

/**
 * Reloads a page when it is shown again and one of its lists was marked since; every page on the stack sees the mark.
 * A page that changes records itself looks for the mark by `refresh`, or tells by `isUpToDate` that it has loaded what it
 * changed.
 */
export function useRefreshFlag(flags: RefreshFlag | RefreshFlag[], reload: () => unknown) {
  const marked = () => [flags].flat().map(marks).join()
  let seen = marked()
  const isUpToDate = () => void (seen = marked())
  const refresh = () => {
    if (seen === marked()) return
    isUpToDate()
    return reload()
  }
  onShow(refresh)
  return { isUpToDate, refresh }
}
