import { getBranchInfo } from '@/common/session/scope'
import type { Numeric } from '@/common/values/numbers'

/** The prices that goods are listed at, in the order of all pages, each with the right to see it. */
export const listPrices = [
  { name: 'salePrice', label: '零售价', right: 'salePermission' },
  { name: 'pfPrice', label: '批发价', right: 'pfPermission' },
  { name: 'lowerPrice', label: '最低售价', right: 'lowerPermission' },
  { name: 'buyPrice', label: '进货价', right: 'buyPermission' },
] as const

export type ListPrices = Record<(typeof listPrices)[number]['name'], Numeric>

/** Those that the user may see. */
export function seenPrices() {
  const { pricePerm } = getBranchInfo()
  return listPrices.filter(({ right }) => pricePerm[right])
}
