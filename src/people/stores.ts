import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { toNumber } from '@/common/values/numbers'
import { navigateTo, type Query } from '@/shell/pages'

/** One of the stores that a company works in. */
export interface Store {
  branchId: string
  branchCode: string
  branchName: string
  branchPhone: string
  branchManager: string
  branchAddress: string
  /** 1: the head store, which is always there. */
  isMain: number
  isDefault: number
  /** 1: stopped, nothing new belongs to it. */
  status: number
}

/** A store as a page was opened with it, where it was: routes carry texts. */
export function storeFrom(query: Query): Partial<Store> {
  const numbers = ['isMain', 'isDefault', 'status'].map(name => [name, toNumber(query[name])])
  return { ...query, ...Object.fromEntries(numbers) }
}

export const storeList = (): ListKind<Store> => ({
  title: '门店管理',
  noun: '门店',
  url: $appUrl.URL_Branch_List,
  failed: '查询失败！',
  id: 'branchId',
  scope: () => ({}),
  period: false,
  card: store => ({
    title: store.branchName,
    label: store.branchCode,
    tags: [
      store.isMain === 1 && ['总店', 'primary'],
      store.isDefault === 1 && ['默认', 'primary'],
      store.status === 1 ? ['已停用'] : ['启用中', 'success'],
    ],
    notes: [
      store.branchManager && `店长：${store.branchManager}`,
      store.branchPhone && `电话：${store.branchPhone}`,
      store.branchAddress && `地址：${store.branchAddress}`,
    ],
    isVoid: store.status === 1,
  }),
  open: store => navigateTo('/pages/setModule/store/AddAndEdit', { ...store }),
  add: { page: '/pages/setModule/store/AddAndEdit' },
  flag: 'isDorefreshBranch',
  leavesTo: 'below',
})
