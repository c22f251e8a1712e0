/*
 * Describes two lists, what customers owe and what is owed to suppliers, from one shared recipe. A
 * `Debts` record holds the words, field names and page folder of one side; `debtList` turns it
 * into filters, a menu, a card and a tap target, and `sumsOf` into the bar of totals. The exported
 * lists spread that recipe and add their own address, scope and order. A tap passes the whole row,
 * or the whole sum, to a page in the folder of that side.
 */
import { byStore } from '@/components/list/filters'
import type { ListKind, Menu } from '@/components/list/kind'
import type { Action } from '@/common/page/action'
import { phone } from '@/common/phone/contact'
import { $appUrl } from '@/common/request/appUrl'
import { receivableScope, storeScope } from '@/common/session/dataScope'
import { customKind, supplierKind, type AnyPartner, type PartnerKind } from '@/common/trade/partners'
import { formatBankcard } from '@/common/values/filters'
import type { Numeric } from '@/common/values/numbers'
import { navigateTo } from '@/shell/pages'

/** What a balance is made of, of one partner or of all. */
export interface Balance {
  initAmt: Numeric
  prepaidAmt: Numeric
  addAmt: Numeric
  receiveAmt?: Numeric
  payAmt?: Numeric
  discountAmt: Numeric
  refundAmt?: Numeric
  totalAmt: Numeric
}

/** Debts of customers, or to suppliers: how they are called, and where they are shown. */
export interface Debts {
  kind: PartnerKind
  code: 'customCode' | 'supplierCode'
  /** Of one partner, and of all. */
  title: string
  sumTitle: string
  /**
   * Captions for `initAmt` and `prepaidAmt`, in this order: the first adds to the debt, the second
   * is taken off, as `explained` spells out.
   */
  opening: [owed: string, prepaid: string]
  added: string
  /**
   * The field of `Balance` that holds what was settled on this side, with its caption. It is
   * `receiveAmt` for customers and `payAmt` for suppliers, which is why both are optional there.
   */
  settled: [field: 'receiveAmt' | 'payAmt', caption: string]
  explained: string
  pages: string
}

export const receivables: Debts = {
  kind: customKind,
  code: 'customCode',
  title: '客户欠款详情',
  sumTitle: '总计应收欠款',
  opening: ['期初应收款', '期初预收款'],
  added: '增加应收欠款',
  settled: ['receiveAmt', '收回欠款'],
  explained: '应收欠款 = 期初应收款 - 期初预收款 + 增加应收欠款 - 收回欠款 - 优惠金额',
  pages: '/pages/financeModule/customReceivable',
}

export const payables: Debts = {
  kind: supplierKind,
  code: 'supplierCode',
  title: '供应商欠款详情',
  sumTitle: '总计应付欠款',
  opening: ['期初应付款', '期初预付款'],
  added: '增加应付欠款',
  settled: ['payAmt', '支付欠款'],
  explained: '应付欠款 = 期初应付款 - 期初预付款 + 增加应付欠款 - 支付欠款 - 优惠金额',
  pages: '/pages/financeModule/supplierHandle',
}

type Owing = AnyPartner & Balance

/** Who owes, and how much it is together. `owing` is the filter that leaves only those. */
const debtList = ({ kind, code, pages }: Debts, owing: string) =>
  ({
    noun: kind.label,
    id: kind.id,
    searchHint: '编号/名称/电话',
    period: false,
    filters: [byStore, { label: `${kind.label}分类`, field: 'classId', tree: kind.classes }],
    menus: [
      {
        choices: [
          { text: `所有${kind.label}`, asks: { [owing]: 0, status: 0 } },
          { text: `停用${kind.label}`, asks: { [owing]: 0, status: 1 } },
          { text: `欠款${kind.label}`, asks: { [owing]: 1, status: 0 } },
        ],
        standard: 0,
        holdsOnFilter: true,
      },
    ],
    // A code or phone that comes out empty is filtered away, so that the label has no stray space.
    // Status 1 both adds the tag and marks the card as void.
    card: partner => ({
      title: partner[kind.name]!,
      label: [partner[code], formatBankcard(partner.phone)].filter(Boolean).join(' '),
      tags: [partner.status === 1 && ['已停用']],
      amount: partner.totalAmt,
      caption: '欠款',
      isVoid: partner.status === 1,
    }),
    open: partner => navigateTo(`${pages}/Detail`, { ...partner }),
    flag: kind.flag,
  }) satisfies Partial<ListKind<Owing>>

const sumsOf = (url: string, { pages }: Debts): ListKind<Owing>['totals'] => ({
  url,
  // The bar shows one figure, while a tap hands the complete answer on to the Total page.
  bar: ({ totalAmt }) => [['总计欠款', totalAmt]],
  open: sums => navigateTo(`${pages}/Total`, { ...sums }),
})

const receive: Action<Owing> = {
  text: '收款',
  right: 'receipt.add',
  run: custom => navigateTo('/pages/financeModule/customReceive/Add', { ...custom }),
}

const call: Action<Owing> = {
  text: '拨打电话',
  // Gives the message when the phone is null or empty, and false otherwise. `run` relies on this
  // having been asked first, as it takes the number for granted.
  refuses: partner => !partner.phone && '没有电话号码！',
  run: partner => phone(partner.phone!),
}

/** What he owes, month by month, to be sent to him. */
export const openStatement = (custom: Owing) =>
  navigateTo('/pages/financeModule/customBill/Total', { ...custom })

/** What a list of debts asks for at first, so that whoever tells its sum elsewhere tells the same. */
export const beginning = ({ menus }: ListKind<Owing>) => {
  // The kind must have at least one menu: with an empty `menus` this throws. For `receivableList`
  // the standard entry 0 gives `queryReceiveableType` 0 and status 0; for `payableList` entry 2
  // gives `queryHandleType` 1 and status 0.
  const [{ choices, standard }] = menus as [Menu]
  return choices[standard]!.asks
}

export const receivableList: ListKind<Owing> = {
  ...debtList(receivables, 'queryReceiveableType'),
  title: '应收欠款',
  url: $appUrl.URL_CustomReceivable_PageQuery,
  failed: '获取应收欠款失败！',
  asks: { sortOrder: 'totalAmt', sortType: 'desc' },
  scope: receivableScope,
  leavesTo: '/pages/home/invoice/invoice',
  totals: sumsOf($appUrl.URL_CustomReceivable_TotalSum, receivables),
  // Made when asked for, and the statement stands here and not in the shared recipe because it is
  // for customers alone.
  actions: () => [receive, { text: '对账单-分享', run: openStatement }, call],
}

/**
 * Kept by itself because its menu is needed once more below. The recipe is checked with
 * `satisfies`, so its `menus` are known to be there; declared as a partial kind they could be
 * undefined.
 */
const ofSuppliers = debtList(payables, 'queryHandleType')
/**
 * Unlike the customers' list, this one begins with those who are owed something: `standard` 2 is a
 * position among the choices in `debtList`, so it has to follow when their order changes. The new
 * `menus` must come after the spread to replace the shared one.
 */
export const payableList: ListKind<Owing> = {
  ...ofSuppliers,
  title: '应付欠款',
  url: $appUrl.URL_SupplierHandle_PageQuery,
  failed: '获取应付欠款失败！',
  asks: { sortOrder: 'total_amt', sortType: 'desc' },
  scope: storeScope,
  leavesTo: 'below',
  empty: '没有欠款供应商',
  menus: [{ ...ofSuppliers.menus[0]!, standard: 2, onSearch: 0 }],
  totals: sumsOf($appUrl.URL_SupplierHandle_TotalSum, payables),
}
