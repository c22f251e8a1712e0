import type { Numeric } from '@/common/values/numbers'
import { toNumber } from '@/common/values/numbers'
import type { Query } from '@/shell/pages'

/** A cash box, bank account or wallet. Every document that moves money names one. */
export interface Account {
  accountId: string
  accountCode: string
  accountName: string
  bankName: string | null
  /** What it held before the business was kept here. */
  initAmt: Numeric
  currentAmt: Numeric
  isDefault: number
  /** 1: stopped, no document can take it any more. */
  status: number
  isDel: number
  branchId: string
  branchName: string
}

/** An account as a page was opened with it: routes carry texts. */
export function accountFrom(query: Query): Account {
  const numbers = ['initAmt', 'currentAmt', 'isDefault', 'status', 'isDel'].map(name => [
    name,
    toNumber(query[name]),
  ])
  return { bankName: '', ...query, ...Object.fromEntries(numbers) }
}
