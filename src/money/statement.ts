/*
 * Puts together a customer's statement: the list of customers to choose from, the sums of a month,
 * and the tabs with what lies behind them. Most of it is borrowed: a kind from elsewhere is
 * spread, and its card and totals are replaced by plainer ones that put what is still open in
 * front. Whatever is not replaced, such as the way a row opens, stays as the borrowed kind has it,
 * so a change there shows here too. Only the discounts have a kind of their own.
 */
import type { ListCard, ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import type { MonthOfDebt } from '@/common/request/publicRequest'
import { receivableScope } from '@/common/session/dataScope'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { exchangeList } from '@/documents/kinds/exchange/list'
import { exchangeSums } from '@/documents/kinds/exchange/sums'
import { receiptList } from '@/documents/kinds/receipt/list'
import { pickedUp, saleList, type SaleRow } from '@/documents/kinds/sale/list'
import { saleReturnList, type SaleReturnRow } from '@/documents/kinds/saleReturn/list'
import { isOpen } from '@/documents/list'
import { difference } from '@/documents/money'
import { openStatement, receivableList } from './balances'

/** The customers who owe something, most first. The class is chosen beside them, and a keyword looks through it alone. */
export const statementList = (classId: () => string): typeof receivableList => ({
  ...receivableList,
  title: '客户对账单',
  failed: '获取客户列表失败！',
  empty: '没有欠款客户',
  searchHint: '客户名称',
  asks: { queryReceiveableType: 1, status: 0, sortOrder: 'total_amt', sortType: 'desc' },
  // The class is read at each call, which is why it comes as a function: a value would stay at
  // what was chosen when the list was made. `receivableScope` is spread last, so its fields win
  // over the class.
  scope: () => ({ classId: classId(), ...receivableScope() }),
  menus: [],
  filters: [],
  // The card of the debt list with two things changed; they must follow the spread, or the old
  // label and caption would come back.
  card: custom => ({ ...receivableList.card(custom), label: null, caption: '应收' }),
  totals: {
    url: $appUrl.URL_CustomReceivable_TotalSum,
    bar: ({ totalAmt }) => [['合计应收', totalAmt]],
  },
  open: openStatement,
  add: { right: 'custom.add', page: '/pages/saleModule/custom/Add' },
  leavesTo: 'below',
})

/** What of a month's sales has not been paid, and what is open of the month when its returns are taken off. */
export const unpaidOf = (month: MonthOfDebt) => difference(month.receviveArrearsAmt, month.saleHxAmount)
/**
 * With 1000 on credit of which 400 is settled, 600 is unpaid; returns of -200 with 50 settled take
 * off 150, which leaves 450. The sign of `payArrearsAmt` does not matter, as its absolute value is
 * taken.
 */
export const balanceOf = (month: MonthOfDebt) =>
  difference(unpaidOf(month), difference(Math.abs(toNumber(month.payArrearsAmt)), month.saleReturnHxAmount))

/**
 * A settled bill gives false in place of a tag.
 */
const openTag = (bill: { openAmt: Numeric }): ListCard['tags'] => [
  isOpen('SaleWriteOff', bill) && ['未结清', 'warning'],
]

const sales: ListKind<SaleRow> = {
  ...saleList,
  card(sale) {
    const { saleCode, saleType, handleAmt, openAmt } = sale
    // These rows leave early: they have no amount due and no tag for open ones, and tell just what
    // they deduct.
    if (saleType > 1)
      return {
        title: saleCode,
        tags: [['提']],
        notes: [`本次抵扣 ${pickedUp(sale)}`],
      }
    return {
      title: saleCode,
      amount: handleAmt,
      caption: '应收',
      tags: openTag(sale),
      figures: [['待收欠款', openAmt]],
    }
  },
  totals: {
    url: $appUrl.URL_Sale_PageQueryTotal,
    // The sums come from an address of their own, not from adding up the rows that are loaded.
    bar: ({ handleAmt, openAmt }) => [
      ['应收', handleAmt],
      ['待收欠款', openAmt],
    ],
  },
}

const returns: ListKind<SaleReturnRow> = {
  ...saleReturnList,
  failed: '获取销售退货失败！',
  card: back => ({
    title: back.returnCode,
    amount: back.retireAmt,
    caption: '应退',
    tags: openTag(back),
    figures: [['待退欠款', back.openAmt]],
  }),
  totals: {
    url: $appUrl.URL_SaleReturn_PageQueryTotal,
    bar: ({ retireAmt, openAmt }) => [
      ['应退', retireAmt],
      ['待退欠款', openAmt],
    ],
  },
}

const exchanges: typeof exchangeList = {
  ...exchangeList,
  card(doc) {
    // There may be no sums; then the card has its title and tag but neither amount nor figures.
    // Otherwise `dueName` also picks the word for the open part: 应退 gives 待退欠款, any other 待收欠款.
    const sums = exchangeSums(doc)
    return {
      title: doc.exchaCode,
      ...(sums && { amount: sums.due, caption: sums.dueName }),
      tags: openTag(doc),
      figures: sums && [[sums.dueName === '应退' ? '待退欠款' : '待收欠款', doc.openAmt]],
    }
  },
  totals: {
    url: $appUrl.URL_Excha_PageQueryTotal,
    bar: ({ receiveAmt, openAmt }) => [
      ['应收', receiveAmt],
      ['待收欠款', openAmt],
    ],
  },
}

const receipts: typeof receiptList = {
  ...receiptList,
  // The receipt's code becomes the title, and the label is cleared.
  card: receipt => ({ ...receiptList.card(receipt), title: receipt.receiveCode, label: null }),
  totals: {
    url: $appUrl.URL_CustomReceive_PageQueryTotal,
    bar: ({ receiveAmt }) => [['收款合计', receiveAmt]],
  },
}

/**
 * The rows have no id besides their code, so `busiCode` tells them apart.
 */
const discounts: ListKind<{ busiTypeName: string; busiCode: string; busiOtherAmt: Numeric }> = {
  title: '优惠',
  noun: '优惠',
  url: $appUrl.URL_Custom_PeriodOtherFeePage,
  failed: '获取优惠失败',
  id: 'busiCode',
  card: ({ busiTypeName, busiCode, busiOtherAmt }) => ({
    title: busiTypeName,
    label: busiCode,
    amount: busiOtherAmt,
  }),
  totals: {
    url: $appUrl.URL_CustomReceive_PageQueryTotal,
    // The same address gives the receipts their sum; here another field of the answer is read.
    bar: ({ discountAmt }) => [['优惠合计', discountAmt]],
  },
  flag: 'isCustomReceiveAdd',
}

/** What went on with a customer in some days, sort by sort. */
export const statementTabs = [
  ['销售单', sales],
  ['销售退货', returns],
  ['换售单', exchanges],
  ['收款', receipts],
  ['优惠', discounts],
] as unknown as [title: string, kind: ListKind<object>][]
