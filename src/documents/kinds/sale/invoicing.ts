import { byAccount, byHandler, byMaker, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { byCustom } from '@/components/pickers/partners'
import { $businessType } from '@/common/trade/businessType'
import { money } from '@/common/values/filters'
import { navigateTo } from '@/shell/pages'
import { saleList, type SaleRow } from './list'

const isInvoiced = (sale: SaleRow) => sale.isInvoice === 2

/** Valid sales for which an invoice was asked, with the way to their invoices. */
export const saleInvoicing: ListKind<SaleRow> = {
  ...saleList,
  title: '销售开票',
  asks: { isWriteBack: 0 },
  period: undefined,
  forgetsPeriod: 'always',
  menus: [
    {
      choices: [
        { text: '需开票', asks: { isInvoice: 1 } },
        { text: '已开票', asks: { isInvoice: 2 } },
      ],
      standard: 0,
    },
  ],
  filters: [byStore, byCustom, byWarehouse, byAccount, byHandler, byMaker],
  card: sale => ({
    title: sale.customName,
    label: sale.saleCode,
    amount: sale.handleAmt,
    [isInvoiced(sale) ? 'caption' : 'open']: '应开票',
    notes: [isInvoiced(sale) ? `已开票：￥${money(sale.invoiceAmt)}` : `经手人：${sale.busiUserName}`],
  }),
  action: sale => ({
    text: isInvoiced(sale) ? '流水' : '开票',
    run: () => navigateTo('/pages/common/invoice/List', { ...sale, busiType: $businessType.Sale }),
  }),
  totals: undefined,
  flag: 'isDorefreshSaleInvoicing',
  leavesTo: '/pages/home/invoice/invoice',
}
