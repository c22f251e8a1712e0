/*
 * Describes three lists of entries: the movements of one customer's debt, of one supplier's debt,
 * and of money in the accounts. All of them spread `flow`, and the two about debts also
 * `partnerFlow`. Those two are functions, since the partner comes from the query of the page that
 * shows them; the cash flow is a constant. Their cards differ most: each picks from an entry's
 * several amounts the one that leads, and puts its direction into words.
 */
import { byAccount, byHandler, byKind, byStore } from '@/components/list/filters'
import type { ListCard, ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { storeScope } from '@/common/session/dataScope'
import { $businessType, openDocument, type BusinessType } from '@/common/trade/businessType'
import { toNumber, type Numeric } from '@/common/values/numbers'
import type { Query } from '@/shell/pages'

interface Entry {
  moveId: string
  busiDate: string
  busiType: BusinessType
  busiName: string
  busiId: string | null
  busiCode: string | null
}

export interface PartnerEntry extends Entry {
  arrearsAmt: Numeric
  receiveAmt?: Numeric
  payAmt?: Numeric
  discountAmt: Numeric
}

/**
 * `as const` keeps values such as 'always' and 'below' as literal types; without it they would
 * widen to plain strings when they are spread into a kind.
 */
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
  title: '欠款流水',
  failed: '获取欠款流水失败！',
  searchHint: '单号',
  // Adds no limit of store or person: `asks` already names the partner whose entries are wanted.
  // The cash flow has no partner and takes `storeScope` instead.
  scope: () => ({}),
}

/**
 * Drops the sign where the caption or `isIn` already tells the direction.
 */
const size = (amount: Numeric) => Math.abs(toNumber(amount))

/** What a document did to a customer's debt, in the words of its kind. What he paid lowers it. */
function worth({ busiType, arrearsAmt, receiveAmt, discountAmt }: PartnerEntry): Partial<ListCard> {
  switch (busiType) {
    case $businessType.CustomInit:
      return { amount: arrearsAmt }
    case $businessType.CustomPreInit:
      return { amount: receiveAmt, isIn: true }
    case $businessType.CustomReceive:
      // The discount stands apart from what was received, as a figure of its own below the amount.
      return { amount: receiveAmt, isIn: true, figures: [['收款优惠', discountAmt]] }
    case $businessType.SaleOffer:
      return { amount: size(arrearsAmt), isIn: true, caption: '定金' }
    case $businessType.Sale:
    case $businessType.SaleReturn:
    case $businessType.saleExcha: {
      const due = toNumber(arrearsAmt) < 0 ? '应退' : '应收'
      // The last bill of an order may pay back what is left of its deposit.
      const paid = toNumber(receiveAmt || arrearsAmt) < 0 ? '实退' : '实收'
      const discount: [string, Numeric] = ['整单优惠', discountAmt]
      // The words carry the sign, so both amounts lose theirs. With `arrearsAmt` -80 and
      // `receiveAmt` -30 the card reads 应退 80 and 实退 30. If `receiveAmt` is the number 0, the sign
      // of `arrearsAmt` chooses the word, so the same return reads 实退 0.
      return { amount: size(arrearsAmt), caption: due, figures: [[paid, size(receiveAmt)], discount] }
    }
  }
  // Kinds without a case, such as 日常收入 from the filter below, show their name and code without an
  // amount.
  return {}
}

export const receivableFlow = ({ customId }: Query): ListKind<PartnerEntry> => ({
  ...partnerFlow,
  url: $appUrl.URL_CustomReceivable_Flow,
  asks: { correspondingUnitId: customId },
  filters: [
    byKind(
      ['预售单', $businessType.SaleOffer],
      ['销售单', $businessType.Sale],
      ['销售退货', $businessType.SaleReturn],
      ['销售换货', $businessType.saleExcha],
      ['收款单', $businessType.CustomReceive],
      ['日常收入', $businessType.FinanceInCome],
    ),
    byAccount,
    byHandler,
  ],
  card: entry => ({ title: entry.busiName, label: entry.busiCode, ...worth(entry) }),
})

export const payableFlow = ({ supplierId }: Query): ListKind<PartnerEntry> => ({
  ...partnerFlow,
  url: $appUrl.URL_SupplierHandle_Flow,
  asks: { correspondingUnitId: supplierId },
  filters: [
    byKind(
      ['预购单', $businessType.BuyOffer],
      ['进货单', $businessType.Buy],
      ['进货退货', $businessType.BuyReturn],
      ['付款单', $businessType.SupplierPay],
      ['日常支出', $businessType.FinanceExpenditure],
    ),
    byAccount,
    byHandler,
  ],
  card({ busiName, busiCode, arrearsAmt, payAmt, discountAmt }) {
    // The order counts: the first amount that is not zero leads the card.
    const amounts: [caption: string, amount: Numeric][] = [
      ['欠款金额', arrearsAmt],
      ['付款金额', payAmt],
      ['优惠金额', discountAmt],
    ]
    // With 0 owed, 200 paid and 5 of discount, 付款金额 200 leads and 优惠金额 5 is the one figure left.
    // Zeros are not shown at all.
    const [lead, ...figures] = amounts.filter(([, amount]) => toNumber(amount) !== 0)
    // When all three amounts are zero there is no lead, so caption and amount stay undefined and
    // the figures are empty.
    return { title: busiName, label: busiCode, caption: lead?.[0], amount: lead?.[1], figures }
  },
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
    byKind(
      ['收款单', $businessType.CustomReceive],
      ['付款单', $businessType.SupplierPay],
      ['日常收入', $businessType.FinanceInCome],
      ['日常支出', $businessType.FinanceExpenditure],
      ['储值', $businessType.CustomCZ],
      ['寄存', $businessType.CustomJC],
      ['预售单', $businessType.SaleOffer],
      ['销售单', $businessType.Sale],
      ['销售退货', $businessType.SaleReturn],
      ['销售换货', $businessType.saleExcha],
      ['预购单', $businessType.BuyOffer],
      ['进货单', $businessType.Buy],
      ['进货退货', $businessType.BuyReturn],
      ['账户转出', $businessType.TransCode_Out],
      ['账户转入', $businessType.TransCode_In],
      ['调拨单', $businessType.Transfer],
      ['期初余额', $businessType.AccountInit],
    ),
    byAccount,
    byHandler,
  ],
  // `financeType` decides which of the two amounts counts: 1 takes `inComeAmt`, and whatever else
  // takes `outComeAmt` with its sign turned, so that 30 spent shows as -30. With a partner, his
  // name is the title and the kind moves down beside the code; without one, the kind is the title.
  card: entry => ({
    title: entry.supplierCustomName || entry.busiName,
    label: entry.supplierCustomName ? `${entry.busiName} ${entry.busiCode}` : entry.busiCode,
    amount: entry.financeType === 1 ? entry.inComeAmt : -toNumber(entry.outComeAmt),
    isIn: entry.financeType === 1,
    caption: entry.financeType === 1 ? '收入' : '支出',
    notes: [`账户 ${entry.accountName}`],
  }),
  // An entry without a document has no `busiId`, and a tap on it opens nothing.
  open: ({ busiType, busiId }) => busiId && openDocument(busiType, busiId),
  count: total => `合计 ${total} 笔`,
}
