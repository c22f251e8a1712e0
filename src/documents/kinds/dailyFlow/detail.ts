/*
 * Builds the detail pages of daily income and expenses from one template. Both load from the same
 * url and are made void through the same one; the kind passed in supplies the business type, the
 * captions of amount and partner, the refresh flags and the key for voiding.
 */
import { $appUrl } from '@/common/request/appUrl'
import { time } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { makeVoid } from '@/documents/detail/actions'
import type { DetailKind, SavedDocument } from '@/documents/detail/kind'
import { expense, income, type DailyFlow } from '.'

interface SavedDailyFlow extends SavedDocument {
  financeId: string
  financeCode: string
  financeDate: string
  financeAmt: Numeric
  financeClassName: string
  accountName: string | null
  supplierCustomName: string
}

/**
 * What differs but is not held by the kind, the title and the failure message, comes in as
 * arguments.
 */
const dailyFlowDetail = (kind: DailyFlow, title: string, failed: string): DetailKind<SavedDailyFlow> => ({
  title,
  busiType: kind.busiType,
  names: { id: 'financeId' },
  param: 'financeId',
  url: $appUrl.URL_FinanceFlow_Detail,
  failed,
  flags: kind.flags,

  head: doc => ['账目类型', doc.financeClassName],
  stamp: doc => (doc.isWriteBack ? ['已作废', 'void'] : undefined),
  figures: doc => [[kind.amount, doc.financeAmt]],
  // An entry with an empty partner name gets no partner row: the first item is then false.
  facts: doc => [
    doc.supplierCustomName !== '' && [kind.partner, doc.supplierCustomName],
    ['结算账户', doc.accountName],
    ['单号', doc.financeCode],
    ['业务日期', time(doc.financeDate)],
    ['经手人', doc.busiUserName],
  ],
  // The key is put together from the kind's subject, so income and expenses can each have their
  // own.
  actions: doc => [
    doc.isWriteBack === 0 && makeVoid(`${kind.subject}.void`, $appUrl.URL_FinanceFlow_WriteBack),
  ],
})

export const incomeDetail = dailyFlowDetail(income, '日常收入详情', '获取收入单详情失败！')
export const expenseDetail = dailyFlowDetail(expense, '支出单详情', '获取支出单详情失败！')
