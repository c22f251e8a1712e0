import { choicePage } from '@/common/page/choice'
import type { Numeric } from '@/common/values/numbers'

/** A member grade: 90 means that its customers pay 90 % of the price. */
export interface Grade {
  gradeId: string
  gradeName: string
  precent: Numeric
  pfPrecent: Numeric
  /** 1: stopped, its prices are no longer offered. */
  status: number
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_CustomGrade_List: Grade[]
  }
}

export const selectGrade = choicePage<Grade, { selectGradeName: true }>('/pages/saleModule/memPrice/List')
