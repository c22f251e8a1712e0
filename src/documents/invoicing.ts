import { byOpen } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import { $businessType, type BusinessType } from '@/common/trade/businessType'
import { money } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { navigateTo, type Params, type Query } from '@/shell/pages'

/** An invoice that was written for a bill. */
export interface InvoiceRecord {
  invoiceRecordId: string
  busiUserId: string
  busiUserName: string
  invoiceAmt: number
  code: string | null
  invoiceDate: string
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_Invoice_List: InvoiceRecord[]
  }
}

/** What the rows of bills call their figures, and how those are captioned. */
const bills: Record<
  string,
  {
    names: [id: string, code: string, partner: string, paid: string]
    captions: [due: string, paid: string, open: string]
  }
> = {
  [$businessType.Sale]: {
    names: ['saleId', 'saleCode', 'customName', 'receiveAmt'],
    captions: ['应收', '实收', '本单欠款'],
  },
  [$businessType.Buy]: {
    names: ['buyId', 'buyCode', 'supplierName', 'payAmt'],
    captions: ['应付', '实付', '本单应付欠款'],
  },
}

/** The bill whose invoices a page shows: it was opened with the row of a list. */
export function invoicedBill({ busiType = String($businessType.Sale), ...row }: Query) {
  const { names, captions } = bills[busiType]!
  const [busiId, code, partner, paidAmt] = names.map(name => row[name])
  return { busiType: Number(busiType), busiId, code, partner, paidAmt, captions }
}

/** What bills tell of their invoices. */
interface Invoiced {
  /** 1: one was asked for, 2: there is one. */
  isInvoice: number
  invoiceAmt: Numeric
  handleAmt: Numeric
  busiUserName: string
}

const isInvoiced = (bill: Invoiced) => bill.isInvoice === 2

/** Valid bills of a list for which an invoice was asked, with the way to their invoices. */
export const invoicingOf = <Bill extends Invoiced>(
  bills: ListKind<Bill>,
  own: { title: string; busiType: BusinessType; flag: RefreshFlag; leavesTo: ListKind<Bill>['leavesTo'] },
): ListKind<Bill> => ({
  ...bills,
  ...own,
  empty: '没有需要开票的单据',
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
  filters: bills.filters?.filter(cell => !('field' in cell) || cell.field !== byOpen('SaleWriteOff').field),
  card: bill => ({
    title: bills.card(bill).title,
    label: bills.card(bill).label,
    amount: bill.handleAmt,
    [isInvoiced(bill) ? 'caption' : 'open']: '应开票',
    notes: [isInvoiced(bill) ? `已开票：￥${money(bill.invoiceAmt)}` : `经手人：${bill.busiUserName}`],
  }),
  action: bill => ({
    text: isInvoiced(bill) ? '流水' : '开票',
    run: () =>
      navigateTo('/pages/common/invoice/List', { ...(bill as object as Params), busiType: own.busiType }),
  }),
  totals: undefined,
})
