import { byAccount, byHandler, byStore } from '@/components/list/filters'
import type { ListCard, ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { storeScope } from '@/common/session/dataScope'
import { openDocument, type BusinessType } from '@/common/trade/businessType'
import { toNumber, type Numeric } from '@/common/values/numbers'
import type { Query } from '@/shell/pages'

interface Entry {
  moveId: string
  busiDate: string
  busiType: number
  busiName: string
  busiId: string | null
  busiCode: string | null
}

interface PartnerEntry extends Entry {
  arrearsAmt: Numeric
  receiveAmt?: Numeric
  payAmt?: Numeric
  discountAmt: Numeric
}

const byType = (...choices: [text: string, value: number][]) => ({
  label: '业务类型',
  field: 'busiType',
  choices: [{ text: '全部', value: '' }, ...choices.map(([text, value]) => ({ text, value: String(value) }))],
})

const flow = {
  noun: '流水',
  empty: '还没有流水',
  id: 'moveId',
  date: 'busiDate',
  forgetsPeriod: 'always',
  leavesTo: 'below',
} as const

const partnerFlow = {
  ...flow,
  failed: '获取欠款流水失败！',
  searchHint: '单号',
  scope: () => ({}),
}

const size = (amount: Numeric) => Math.abs(toNumber(amount))

/** What a document did to a customer's debt, in the words of its kind. */
function figures({ busiType, arrearsAmt, receiveAmt, discountAmt }: PartnerEntry): ListCard['figures'] {
  switch (busiType) {
    case 901:
      return [['期初应收', arrearsAmt]]
    case 902:
      return [['期初预收', receiveAmt]]
    case 103:
      return [
        ['收款', receiveAmt],
        ['收款优惠', discountAmt],
      ]
    case 200:
      return [['定金', size(arrearsAmt)]]
    case 201:
      return [
        ['应收', arrearsAmt],
        ['实收', receiveAmt],
        ['整单优惠', discountAmt],
      ]
    case 202:
      return [
        ['应退', size(arrearsAmt)],
        ['实退', size(receiveAmt)],
      ]
  }
}

export const receivableFlow = ({ customId, customName }: Query): ListKind<PartnerEntry> => ({
  ...partnerFlow,
  title: `${customName}-欠款流水`,
  url: $appUrl.URL_CustomReceivable_Flow,
  asks: { correspondingUnitId: customId },
  filters: [
    byType(['预售单', 200], ['销售单', 201], ['销售退货', 202], ['收款单', 103], ['日常收入', 105]),
    byAccount,
    byHandler,
  ],
  card: entry => ({ title: entry.busiName, label: entry.busiCode, figures: figures(entry) }),
})

export const payableFlow = ({ supplierId, supplierName }: Query): ListKind<PartnerEntry> => ({
  ...partnerFlow,
  title: `${supplierName}-欠款流水`,
  url: $appUrl.URL_SupplierHandle_Flow,
  asks: { correspondingUnitId: supplierId },
  filters: [
    byType(['预购单', 300], ['进货单', 301], ['进货退货', 302], ['付款单', 104], ['日常支出', 106]),
    byAccount,
    byHandler,
  ],
  card: entry => ({
    title: entry.busiName,
    label: entry.busiCode,
    figures: [
      ['欠款金额', entry.arrearsAmt],
      ['付款金额', entry.payAmt],
      ['优惠金额', entry.discountAmt],
    ],
  }),
})

interface MoneyEntry extends Entry {
  inComeAmt: Numeric
  outComeAmt: Numeric
  financeType: number
  accountName: string
  supplierCustomName: string | null
}

export const cashFlow: ListKind<MoneyEntry> = {
  ...flow,
  title: '资金流水',
  url: $appUrl.URL_CapitalFlow_PageQuery,
  failed: '获取资金流水失败！',
  searchHint: '单号/往来单位',
  scope: storeScope,
  filters: [
    byStore,
    {
      label: '收支类型',
      field: 'financeType',
      choices: [
        { text: '全部', value: '' },
        { text: '收入', value: '1' },
        { text: '支出', value: '2' },
      ],
    },
    byType(
      ...([
        ['收款单', 103],
        ['付款单', 104],
        ['日常收入', 105],
        ['日常支出', 106],
        ['储值', 107],
        ['寄存', 108],
        ['预售单', 200],
        ['销售单', 201],
        ['销售退货', 202],
        ['预购单', 300],
        ['进货单', 301],
        ['进货退货', 302],
        ['期初余额', 900],
      ] as [string, number][]),
    ),
    byAccount,
    byHandler,
  ],
  card: entry => ({
    title: entry.busiName,
    label: entry.busiCode,
    amount: entry.financeType === 1 ? entry.inComeAmt : -toNumber(entry.outComeAmt),
    isIn: entry.financeType === 1,
    caption: entry.financeType === 1 ? '收入' : '支出',
    notes: [`账户 ${entry.accountName}`, entry.supplierCustomName],
  }),
  open: ({ busiType, busiId }) => busiId && openDocument(busiType as BusinessType, busiId),
  count: total => `合计 ${total} 笔`,
}
