import type { ListCard, Menu } from '@/components/list/kind'
import type { Numeric } from '@/common/values/numbers'

export interface PreOrderRow {
  offerId: string
  offerCode: string
  offerDate: string
  handleAmt: Numeric
  depositAmt: Numeric
  auditStatus: number
  offerStatus: number
  isWriteBack: number
  isAnnexs: number
  remark: string | null
}

const state = (
  text: string,
  auditStatus: number | '',
  offerStatus: number | null = null,
  isWriteBack = 0,
) => ({
  text,
  asks: { auditStatus, offerStatus, isWriteBack },
})

/** The states of pre-orders; `open` are those that wait to be turned. The home tab opens the first one and the fifth. */
export const states = (...open: [text: string, offerStatus: number][]): Menu => ({
  choices: [
    state('待审核', 0),
    state('已审核', 1),
    state('审核拒绝', 2),
    state('已作废', '', null, 1),
    ...open.map(([text, offerStatus]) => state(text, 1, offerStatus)),
    state('全部', ''),
  ],
  standard: 4 + open.length,
})

/** The one state that matters of a row; what is turned as a whole waits for nothing any more. */
export function stateTags(row: PreOrderRow, bill: '销售' | '进货'): ListCard['tags'] {
  const { isWriteBack, auditStatus, offerStatus } = row
  if (isWriteBack === 1) return [['已作废', 'danger']]
  if (auditStatus !== 1) return [auditStatus === 0 ? ['待审核', 'warning'] : ['审核拒绝', 'danger']]
  return [offerStatus === 0 && [`待转${bill}`, 'success'], offerStatus === 1 && [`部分转${bill}`, 'success']]
}
