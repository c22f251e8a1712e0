import type { Conditions, ListKind } from '@/components/list/kind'
import { openDocument, type BusinessType } from '@/common/trade/businessType'
import { navigateTo, type Query } from '@/shell/pages'
import { marks, sources, type Source } from './report'

interface Bill {
  busiId: string
  busiType: BusinessType
  busiCode: string
  busiDate: string
  amt: number
  partnerName: string | null
  busiUserName: string
}

/** Leads from a figure to the documents that it is the sum of; `name` is whose figure it is. */
export const openBills = (
  source: Source,
  { caption, figure, name = '' }: { caption: string; figure: string; name?: string },
  asks: Conditions,
) => navigateTo('/pages/reportModule/bill/List', { source, caption, name, ...asks, figure })

/** Those documents, each with its part of the figure. */
export function billsBehind({ source = 'sale', caption = '单据', name: _, ...asks }: Query): ListKind<Bill> {
  const { url, total } = sources[source as Source]
  return {
    title: caption,
    noun: '单据',
    url,
    failed: '获取单据失败！',
    id: 'busiId',
    date: 'busiDate',
    period: false,
    asks,
    scope: () => ({}),
    card: ({ busiCode, partnerName, busiUserName, amt }) => ({
      title: partnerName ?? busiUserName,
      label: busiCode,
      amount: amt,
      notes: [partnerName && busiUserName],
    }),
    open: ({ busiType, busiId }) => openDocument(busiType, busiId),
    totals: { url: total, bar: ({ sum }) => [['合计', sum]] },
    flag: marks,
    leavesTo: 'below',
  }
}
