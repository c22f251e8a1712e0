/*
 * Makes the invoicing list for sales out of the ordinary sale list, with its own title and flag.
 */
import { $businessType } from '@/common/trade/businessType'
import { invoicingOf } from '@/documents/invoicing'
import { saleList } from './list'

export const saleInvoicing = invoicingOf(saleList, {
  title: '销售开票',
  busiType: $businessType.Sale,
  flag: 'isDorefreshSaleInvoicing',
  leavesTo: '/pages/home/invoice/invoice',
})
