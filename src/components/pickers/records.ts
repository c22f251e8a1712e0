import { $appUrl } from '@/common/request/appUrl'
import { otherStore, ownBranch } from '@/common/session/scope'
import type { PickerKind } from './kind'

interface Account {
  accountId: string
  accountName: string
  /** 1 = new documents begin with it. */
  isDefault: number
  branchId: string
  branchName: string
}

/** The account that takes in or pays out a document's money. */
export const kvoAccount: PickerKind<Account> = {
  title: '选择结算账户',
  id: 'accountId',
  name: 'accountName',
  note: otherStore,
  url: $appUrl.URL_Account_PageQuery,
  query: addReceipt => ({ status: 0, ...(addReceipt && ownBranch(true)) }),
  all: () => '全部',
  preset: accounts => accounts.findLast(({ isDefault }) => isDefault === 1) ?? accounts[0],
  empty: '还没有结算账户\n请在应用的“账户”中新增',
}

export const kvoBranch: PickerKind<{ branchId: string; branchName: string }> = {
  title: '选择门店',
  id: 'branchId',
  name: 'branchName',
  url: $appUrl.URL_Branch_List,
  query: () => ({ status: 0 }),
  all: () => '全部',
}

/** Online shops, the first one chosen at once. No page lets choose one as yet: a company has one shop. */
export const kvoStore: PickerKind<{ storeId: string; storeName: string }> = {
  title: '选择网店',
  id: 'storeId',
  name: 'storeName',
  url: $appUrl.URL_StoreInfo_PageQuery,
  query: () => ({ storeStatus: 0, ...ownBranch() }),
  preset: stores => stores[0],
  eager: true,
}

/** Areas of the warehouse that the page gives as `query`, or of all warehouses, where many are called alike. */
export const kvoArea: PickerKind<{ areaId: string; areaCode: string; warehouseName: string }> = {
  title: '选择库区',
  id: 'areaId',
  name: 'areaCode',
  note: ({ warehouseName }) => warehouseName,
  url: $appUrl.URL_WarehouseArea_PageQuery,
  all: () => '全部',
}

interface SkuLocation {
  skuId: string
  locationId: string
  locationCode: string
}

/** Where a line's goods lie in the document's warehouse; the line knows these places, so the page gives them as `rows`. */
export const kvoSkuLoaction: PickerKind<SkuLocation> = {
  title: '选择库位',
  id: 'locationId',
  name: 'locationCode',
}

interface StorageType {
  typeId: string
  typeName: string
}

const storageTypes = (storageType: 1 | 2): PickerKind<StorageType> => ({
  title: '选择业务类型',
  id: 'typeId',
  name: 'typeName',
  url: $appUrl.URL_StorageType_PageQuery,
  query: () => ({ storageType }),
  all: () => '全部',
  preset: types => types[0],
  empty: '还没有业务类型\n请在应用的“出入类型”中新增',
})

/** What other stock-ins are for, and other stock-outs. */
export const kvoInType = storageTypes(1)
export const kvoOutType = storageTypes(2)
