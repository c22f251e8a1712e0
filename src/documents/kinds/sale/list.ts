import { byAccount, byHandler, byMaker, byOpen, byStore, byWarehouse } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType, openDocument, type BusinessType } from '@/common/trade/businessType'
import { count, money } from '@/common/values/filters'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { isOpen, states } from '@/documents/list'

export interface SaleRow {
  saleId: string
  /** Among the bills that a customer owes there are others beside sales. */
  busiType: BusinessType
  saleCode: string
  saleDate: string
  branchId: string
  customName: string
  busiUserName: string
  handleAmt: Numeric
  receiveAmt: Numeric
  /** What is still to be paid of it. */
  openAmt: Numeric
  invoiceAmt: Numeric
  outStatus: number
  isWriteBack: number
  /** 0 wholesale, 1 retail; 2 and 3 pick up what was paid or deposited before. */
  saleType: number
  /** What a pick-up took: money, or pieces. */
  czAmount: Numeric
  isAnnexs: number
  isInvoice: number
  offerCode: string | null
  orderCode: string | null
  remark: string | null
}

/** The customer takes goods along that he had paid for (2) or left here (3) before. */
export const isPickUp = ({ saleType }: Pick<SaleRow, 'saleType'>) => saleType === 2 || saleType === 3

/** What a pick-up took, of the money or of the goods that the customer had here. */
export const pickedUp = ({ saleType, czAmount }: Pick<SaleRow, 'saleType' | 'czAmount'>) =>
  saleType === 2 ? `${money(czAmount)}/元` : `${count(czAmount)}/件`

/** Nothing is due for what a customer picks up: he sees what it took. */
const worth = ({ saleType, handleAmt, czAmount }: SaleRow) => {
  if (saleType === 2) return { amount: czAmount, caption: '储值抵扣' }
  if (saleType === 3) return { count: `${toNumber(czAmount)}件`, caption: '寄存提货' }
  return { amount: handleAmt }
}

export const saleList: ListKind<SaleRow> = {
  title: '销售历史',
  noun: '销售单',
  url: $appUrl.URL_Sale_PageQuery,
  failed: '获取销售单失败！',
  id: 'saleId',
  date: 'saleDate',
  asks: { sortType: 'desc', sortOrder: 'sale_date' },
  searchHint: '单号/客户/商品/整单备注',
  period: { week: '近7天', all: '所有' },
  menus: [
    states('出库', 'outStatus', '默认'),
    {
      choices: [
        { text: '批发', asks: { saleType: 0, saleTypeQueryRange: null } },
        { text: '零售', asks: { saleType: 1, saleTypeQueryRange: null, isNeedHx: 0 } },
        { text: '提货', asks: { saleType: null, saleTypeQueryRange: 1, isNeedHx: 0 } },
        { text: '全部', asks: { saleType: null, saleTypeQueryRange: null } },
      ],
      standard: 3,
      holdsOnSearch: true,
    },
  ],
  filters: [byStore, byCustom, byWarehouse, byAccount, byOpen('SaleWriteOff'), byHandler, byMaker],
  card: sale => ({
    title: sale.customName,
    label: sale.saleCode,
    ...worth(sale),
    open: isOpen('SaleWriteOff', sale) && '未结清',
    tags: [
      sale.isWriteBack === 1 && ['已作废', 'danger'],
      sale.isWriteBack === 0 && sale.outStatus === 0 && ['待出库', 'warning'],
      sale.saleType > 1 && ['提'],
      sale.offerCode !== null && ['预售转'],
      sale.orderCode !== null && ['订单转'],
      sale.isAnnexs === 1 && ['附件'],
    ],
    notes: [sale.remark],
    isVoid: sale.isWriteBack === 1,
  }),
  totals: {
    url: $appUrl.URL_Sale_PageQueryTotal,
    betweenDays: true,
    bar: ({ saleAmt }) => [['合计销售额', saleAmt]],
    more: ({ saleAmt, otherFee, discountAmt, depositAmt, handleAmt, receiveAmt, openAmt }) => [
      ['合计销售额', saleAmt, 'amount'],
      otherFee !== 0 && ['其他费用', otherFee, 'amount'],
      discountAmt !== 0 && ['合计折扣', discountAmt, 'amount'],
      depositAmt !== 0 && ['使用定金', depositAmt, 'amount'],
      ['应收合计', handleAmt, 'amount'],
      ['实收合计', receiveAmt, 'amount'],
      ['欠款合计', openAmt, 'amount'],
    ],
  },
  open: sale => openDocument($businessType.Sale, sale.saleId),
  add: { right: 'sale.add', page: '/pages/saleModule/sale/Add' },
  flag: 'isDorefreshSaleList',
}

/** The same after a sale across the counter, where the next customer waits. */
export const salesAtCounter: ListKind<SaleRow> = {
  ...saleList,
  add: { right: 'sale.add', page: '/pages/saleModule/sale/Retail' },
}
