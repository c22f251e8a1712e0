import type { Custom } from '@/common/trade/partners'
import type { Numeric } from '@/common/values/numbers'

/** A customer with all that is noted down about him. */
export interface SavedCustom extends Custom {
  /** Where he is; null until somebody has told. */
  loti: string | null
  lati: string | null
  belongUserId: string | null
  belongUserName: string | null
  labelId: string | null
  labelText: string | null
  gradeId: string | null
  gradeName: string | null
  accPeriodType: number | null
  /** 1: everybody in his store may see him, or in every store. */
  branchShareFlag: number
  shareFlag: number
  totalPoints: Numeric
  branchId: string
}
