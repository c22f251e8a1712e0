/*
 * Builds the history lists of daily income and daily expense with one function, so that both share
 * their query address, filters, cards and totals. What differs comes from the DailyFlow that is
 * passed in: the nouns, the financeType that narrows the query, the document to open, and the
 * right, page and flag for adding.
 */
import { byAccount, byContact, byHandler, byMaker, byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { openDocument } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import { states } from '@/documents/list'
import { expense, income, type DailyFlow } from '.'

interface DailyFlowRow {
  financeId: string
  financeCode: string
  financeDate: string
  financeAmt: Numeric
  financeClassName: string
  supplierCustomName: string
  isWriteBack: number
  remark: string | null
}

/**
 * The same financeType goes to the query and to the category filter, so the categories on offer
 * belong to the flows that are listed.
 */
const dailyFlowList = (kind: DailyFlow): ListKind<DailyFlowRow> => ({
  title: kind.noun,
  noun: kind.noun,
  url: $appUrl.URL_FinanceFlow_PageQuery,
  failed: `获取${kind.noun}失败！`,
  id: 'financeId',
  date: 'financeDate',
  asks: { financeType: kind.financeType },
  searchHint: '单号/整单备注',
  period: { all: '所有' },
  forgetsPeriod: 'onSearch',
  menus: [states()],
  filters: [
    byStore,
    byContact,
    {
      label: `${kind.class}分类`,
      field: 'financeClassId',
      tree: 'FinanceClass',
      financeType: kind.financeType,
    },
    byAccount,
    byHandler,
    byMaker,
  ],
  // An empty supplierCustomName stays an empty note, so that the partner's label never stands
  // there without a name. Void needs exactly 1 in isWriteBack, for the tag and for isVoid alike.
  card: flow => ({
    title: flow.financeClassName,
    label: flow.financeCode,
    amount: flow.financeAmt,
    tags: [flow.isWriteBack === 1 && ['已作废', 'danger']],
    notes: [flow.supplierCustomName && `${kind.partner} ${flow.supplierCustomName}`, flow.remark],
    isVoid: flow.isWriteBack === 1,
  }),
  totals: { url: $appUrl.URL_FinanceFlow_PageQueryTotal, bar: ({ sum }) => [['合计', sum]] },
  open: ({ financeId }) => openDocument(kind.busiType, financeId),
  add: { right: `${kind.subject}.add`, page: `${kind.pages}/Add` },
  flag: kind.flags[0],
  leavesTo: '/pages/home/invoice/invoice',
})

export const incomeList = dailyFlowList(income)
export const expenseList = dailyFlowList(expense)
