import { storage } from '@/shell/storage'

/** A setting of the company, as the service keeps it. */
export interface AppParam {
  paramId?: string
  paramCode: string
  paramName: string
  paramValue: string
  /** 0 = on; only the on/off settings ask for it. */
  paramStatus: number
}

/** Who the user is and what he may see, for the pages. */
export interface BranchInfo {
  branchId: string
  branchName: string
  currentBranchIsMain: number
  branchAdmin: number
  isDemo: number
  isAdmin: number
  warehousePerm: string[] | null
  pricePerm: Record<
    'salePermission' | 'pfPermission' | 'buyPermission' | 'lowerPermission' | 'costPermission',
    boolean
  >
  userId: string
  productType: number
  /** Sees other users' documents. */
  billPermission: boolean
  /** May not change a business date. */
  isSetBusinessDate: boolean
  /** May write documents for other users. */
  billPower: boolean
  /** May not change unit prices. */
  isProhibitPrice: boolean
}

const read = <T>(key: string) => storage.get<T>(key) as T

/** One setting out of the cache; null where the company has none, which has a meaning of its own. */
export function getSetParas(code: string): AppParam | null {
  return storage.get<AppParam[]>('setParasList')?.find(param => param.paramCode === code) ?? null
}

/** Whether an on/off setting is on; a missing one is off. */
export const isOn = (code: string) => getSetParas(code)?.paramStatus === 0

/** One of the "0,1,0" flags of a setting. */
export const flagOf = (code: string, position: number) =>
  getSetParas(code)?.paramValue.split(',')[position] === '1'

export const isMultiStore = () => storage.get('productType') === 4

export function getBranchInfo(): BranchInfo {
  const isAdmin = read<number>('isAdmin')
  const flags = read<string | null>('pricePerm')
  const warehouses = storage.get<string | null>('warehousePerm')
  const sees = (position: number) => isAdmin === 1 || flags?.[position] === '0'
  const has = (position: number) => flags?.[position] === '1'
  return {
    branchId: read('branchId'),
    branchName: read('branchName'),
    currentBranchIsMain: read('currentBranchIsMain'),
    branchAdmin: read('branchAdmin'),
    isDemo: read('isDemo'),
    isAdmin,
    warehousePerm: warehouses === null ? null : (warehouses ?? '').split(',').filter(Boolean),
    pricePerm: {
      salePermission: sees(0),
      pfPermission: sees(1),
      buyPermission: sees(2),
      lowerPermission: sees(3),
      costPermission: sees(4),
    },
    userId: read('currentUserId'),
    productType: read('productType'),
    billPermission: has(5),
    isSetBusinessDate: has(6),
    billPower: has(7),
    isProhibitPrice: has(8),
  }
}

/** Narrows a query to the user's own store; the main account sees every store unless it writes a document for its own. */
export function ownBranch(mainToo = false): { queryBranchId?: string } {
  const { isAdmin, branchId } = getBranchInfo()
  return isMultiStore() && (mainToo || isAdmin !== 1) ? { queryBranchId: branchId } : {}
}

/** Handler and store to which finance and report queries of this user are narrowed. */
export function employeePermissions(): { busiUserId: string; queryBranchId?: string } {
  const { userId, branchId, branchAdmin, billPermission } = getBranchInfo()
  const seesAll = billPermission || (isMultiStore() && branchAdmin === 1)
  return { busiUserId: seesAll ? '' : userId, ...(isMultiStore() && { queryBranchId: branchId }) }
}

interface Scope {
  busiUserId?: string
  queryBranchId?: string
  searchType?: number
}

/**
 * How lists of documents are narrowed for whoever is not the main account: single store, own documents unless he may
 * see others'; several stores, the manager sees his store and other staff their own documents in it.
 * `chosenBranch` is the store picked in the page's filter.
 */
export function dataScope(chosenBranch = ''): Scope {
  const { isAdmin, billPermission, branchAdmin, userId, branchId } = getBranchInfo()
  if (!isMultiStore()) return isAdmin === 1 || billPermission ? {} : { busiUserId: userId, searchType: 2 }
  if (isAdmin === 1) return chosenBranch ? { queryBranchId: chosenBranch } : {}
  return branchAdmin === 1 ? { queryBranchId: branchId } : { queryBranchId: branchId, busiUserId: userId }
}

/** Cost figures are for the main account alone. */
export const noCostPrice = () => storage.get('isAdmin') !== 1
