import type { PageResult } from '@/common/request/request'
import type { Numeric } from '@/common/values/numbers'

/** A customer's points: what he began with, gained and spent, and what he has left. */
export interface Points {
  customId: string
  customName: string
  initPoints: Numeric
  addPoints: Numeric
  subPoints: Numeric
  totalPoints: Numeric
}

/** What changed them. */
export interface PointEntry {
  /** A sale, a return, an exchange, or what he began with. */
  busiType: number
  busiId: string | null
  busiCode: string
  busiName: string
  busiDate: string
  addPoints: Numeric
  subPoints: Numeric
  /** What he had then. */
  currentPoints: Numeric
  remark: string
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_CustomPoint_PageQuery: PageResult<Points>
    URL_CustomPoint_PageQueryFlow: PageResult<PointEntry>
  }
}
