import { toNumber, type Numeric } from '@/common/values/numbers'
import { storage } from '@/shell/storage'

/** Who the user is and what he may see, for the pages. */
interface BranchInfo {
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

/** Whoever writes documents under today's date only has to leave it as it is. */
export function maySetDate(): boolean {
  const { isAdmin, isSetBusinessDate } = getBranchInfo()
  return isAdmin === 1 || !isSetBusinessDate
}

/** Which store something belongs to matters to who sees several. */
export const seesStores = () => isMultiStore() && storage.get('isAdmin') === 1

/** The name of a record's store, where that is another than the user's own: two stores may call theirs alike. */
export const otherStore = ({ branchId, branchName }: { branchId: string; branchName: string }) =>
  isMultiStore() && branchId !== getBranchInfo().branchId ? branchName : undefined

/** What another store has a hand in can be read; only the main account changes it, takes it back or sends it off. */
export function isOfOtherStore(record: { branchId: string; isBetweenStores?: Numeric }): boolean {
  const { isAdmin, branchId } = getBranchInfo()
  const concernsOthers = record.branchId !== branchId || toNumber(record.isBetweenStores) === 1
  return isMultiStore() && isAdmin !== 1 && concernsOthers
}

/** Narrows a query to the user's own store; the main account sees every store unless it writes a document for its own. */
export function ownBranch(mainToo = false): { queryBranchId?: string } {
  const { isAdmin, branchId } = getBranchInfo()
  return isMultiStore() && (mainToo || isAdmin !== 1) ? { queryBranchId: branchId } : {}
}

/** Cost figures are for the main account alone. */
export const noCostPrice = () => storage.get('isAdmin') !== 1
