/*
 * Sets up the list of account transfers: what it queries and filters by, how a row becomes a card,
 * and where a tap or the add button leads. The detail page takes over the same row type, so both
 * depend on its fields.
 */
import { byAccount, byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { storeScope } from '@/common/session/dataScope'
import type { Numeric } from '@/common/values/numbers'
import { states } from '@/documents/list'
import { navigateTo } from '@/shell/pages'

export interface AccountTransferRow {
  transId: string
  transCode: string
  transDate: string
  sourceAccountName: string
  destAccountName: string
  transAmt: Numeric
  feeAmt: Numeric
  isWriteBack: number
  branchId: string
  isBetweenStores: number
}

export const accountTransferList: ListKind<AccountTransferRow> = {
  title: '账户转账',
  noun: '转账',
  url: $appUrl.URL_AccountTrans_PageQuery,
  failed: '获取转账历史失败！',
  id: 'transId',
  date: 'transDate',
  searchHint: '完整单号',
  searchAs: 'transCode',
  period: false,
  scope: storeScope,
  menus: [states()],
  filters: [byStore, { ...byAccount, label: '转出账户', field: 'sourceAccount' }],
  // The amount leaves the fee out: 100 moved at a fee of 2 shows 100, with the 2 as a figure of
  // its own.
  card: transfer => ({
    title: `${transfer.sourceAccountName} → ${transfer.destAccountName}`,
    label: transfer.transCode,
    amount: transfer.transAmt,
    caption: '转出金额',
    tags: [transfer.isWriteBack === 1 && ['已作废', 'danger']],
    figures: [['手续费', transfer.feeAmt]],
    isVoid: transfer.isWriteBack === 1,
  }),
  // The whole row travels as page parameters, not just its id, because the detail has no url to
  // fetch the rest from.
  open: transfer => navigateTo('/pages/financeModule/transfer/Detail', { ...transfer }),
  add: { right: 'account.add', page: '/pages/financeModule/transfer/Add' },
  flag: 'isDorefreshAccountTrans',
  leavesTo: '/pages/home/invoice/invoice',
}
