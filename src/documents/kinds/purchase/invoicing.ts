/*
 * Builds the invoicing of purchases on their list, with a title and flag of its own.
 */
import { $businessType } from '@/common/trade/businessType'
import { invoicingOf } from '@/documents/invoicing'
import { purchaseList } from './list'

export const purchaseInvoicing = invoicingOf(purchaseList, {
  title: '进货开票',
  busiType: $businessType.Buy,
  flag: 'isDorefreshBuyInvoicing',
  leavesTo: 'below',
})
