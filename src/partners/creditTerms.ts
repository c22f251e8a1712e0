import type { Custom } from '@/common/trade/partners'
import { toNumber } from '@/common/values/numbers'

/** How long a customer may owe: up to a limit ("0"), until a day of each month ("1"), or without terms ("2"). */
export interface CreditTerms {
  type: '0' | '1' | '2'
  maxArrears: string
  day: number
}

export function termsOf(custom?: Pick<Custom, 'maxArrears' | 'repaymentDate'>): CreditTerms {
  const { maxArrears = null, repaymentDate = null } = custom ?? {}
  if (maxArrears !== null) return { type: '0', maxArrears: String(maxArrears), day: 1 }
  if (repaymentDate === null) return { type: '2', maxArrears: '', day: 1 }
  return { type: '1', maxArrears: '', day: Number(String(repaymentDate).slice(8, 10)) }
}

/** Sales obey whichever figure is there: the one of other terms goes. Of the date only the day counts. */
export const termsToSend = ({ type, maxArrears, day }: CreditTerms) => ({
  accPeriodType: type === '2' ? null : Number(type),
  maxArrears: type === '0' ? toNumber(maxArrears) : null,
  repaymentDate: type === '1' ? `2023-01-${String(day).padStart(2, '0')}` : null,
})

/** Why the terms cannot be saved, and the field at fault. */
export function termsFault({
  type,
  maxArrears,
  day,
}: CreditTerms): [field: string, text: string] | undefined {
  if (type === '0' && maxArrears === '') return ['maxArrears', '请输入账期额度！']
  if (type === '0' && toNumber(maxArrears) < 0) return ['maxArrears', '账期额度不能为负数']
  if (type === '1' && !day) return ['repaymentDate', '请输入账期月结日期！']
}
