import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import type { MoneyKind } from '@/documents/entry/money'

/** Money that comes in or goes out beside the trade in goods: packaging that is sold, freight that is paid. */
export interface DailyFlow extends MoneyKind {
  financeType: 1 | 2
  subject: 'income' | 'expense'
  noun: '日常收入' | '日常支出'
  /** Who paid, or was paid. */
  partner: string
  class: '收入' | '支出'
  amount: string
  /** Its pages. */
  pages: string
}

const dailyFlow = {
  code: 'financeCode',
  date: 'financeDate',
  dateLabel: '业务日期',
  showsCode: true,
  save: $appUrl.URL_FinanceFlow_Save,
} as const

export const income: DailyFlow = {
  ...dailyFlow,
  title: '新增日常收入',
  busiType: $businessType.FinanceInCome,
  flags: ['isDayIncomeAdd'],
  financeType: 1,
  subject: 'income',
  noun: '日常收入',
  partner: '付款单位',
  class: '收入',
  amount: '实收金额',
  pages: '/pages/financeModule/dayIncome',
}

export const expense: DailyFlow = {
  ...dailyFlow,
  title: '新增日常支出',
  busiType: $businessType.FinanceExpenditure,
  flags: ['isDayeExpensesAdd'],
  financeType: 2,
  subject: 'expense',
  noun: '日常支出',
  partner: '收款单位',
  class: '支出',
  amount: '实付金额',
  pages: '/pages/financeModule/dayeExpenses',
}
