/*
 * Describes the sales reports by day, customer, goods and seller as data: where the rows come
 * from, how they are filtered and which figures their cards and sheets show. The first three share
 * `sales`, whose `prepare` works out the net figures that their sheets lead with. The seller
 * report has no such step and shows only fields that its rows bring along. The goods filters and
 * the goods part of a kind are exported, as the purchase and trade reports build on them.
 */
import type { FilterCell } from '@/components/list/filters'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { goodsTitle } from '@/common/trade/specifications'
import { count } from '@/common/values/filters'
import { withNet, type ReportKind, type Sheet, type Sums, type Term } from '../report'

/**
 * `withNet` fills this field: sales of 100 with returns of 30 give 70. A kind that shows it needs
 * that `prepare`.
 */
const net: Term = ['销售额净值', 'worthAmt']
const sold: Term = ['实际销量', 'soldCount']
const returned: Term[] = [
  ['退货总额', 'returnAmt'],
  ['退货成本额', 'returnCostAmt'],
  ['退货量', 'returnCount'],
]

/**
 * `salesByDay` takes these groups by their position and drops the first term of the second, so a
 * change of order here changes that report too.
 */
const sheet: Sheet = {
  lead: [net, sold],
  groups: [
    [
      ['销售额', 'saleAmt'],
      ['销售成本额', 'costAmt'],
      ['出售量', 'saleCount'],
      ['毛利', 'grossProfitAmt'],
      ['毛利率', 'grossProfitRate'],
    ],
    [
      ['折扣总额', 'discountAmt'],
      ['其他费用', 'saleOtherAmt'],
      ['销售税额', 'saleTaxAmt'],
    ],
    [...returned, ['退货其他费用', 'returnOtherAmt'], ['退货税额', 'returnTaxAmt']],
  ],
}

/**
 * `salesByDay` reuses the first and third of these by index.
 */
const terms = [
  '· 销售额净值=销售总额-退货总额；',
  '· 实际销量=销售量-退货量；',
  '· 销售成本额=单商品成本价x出售数量 之和',
  '· 毛利率=销售毛利÷销售总额；',
  '· 毛利=销售总额-销售成本额；',
]

/**
 * `as const` keeps `source` the literal 'sale'; widened to string it would not fit `Source` when
 * spread into a kind.
 */
const sales = { failed: '获取销售报表失败', source: 'sale', prepare: withNet } as const
const bySaleAmt = { sortOrder: 'sale_amt', sortType: 'desc' }

interface Day extends Sums {
  busiDate: string
}

/**
 * Differs from the shared sheet in three ways: it leads with the net amount alone, adds the number
 * of bills to the first group, and shows `discountAmt` under another caption, for which `slice(1)`
 * drops the shared one.
 */
export const salesByDay: ReportKind<Day> = {
  ...sales,
  title: '按日期-销售',
  url: $appUrl.URL_ReportForSale_PageQuery,
  // The sums above are those of all days.
  pageSize: 10_000,
  filters: [],
  isByDay: true,
  name: day => day.busiDate,
  only: ({ busiDate }) => ({ busiDateStart: busiDate, busiDateEnd: busiDate }),
  card: day => ({
    amount: day.worthAmt,
    figures: [
      ['销售额', day.saleAmt],
      ['退货额', day.returnAmt],
    ],
  }),
  sheet: {
    lead: [net],
    groups: [
      [...sheet.groups[0]!, ['销售笔数', 'saleBillCount']],
      [['优惠总额', 'discountAmt'], ...sheet.groups[1]!.slice(1)],
      sheet.groups[2]!,
    ],
  },
  terms: [
    terms[0]!,
    '· 销售毛利率=销售毛利÷销售总额；',
    terms[2]!,
    '· 销售毛利=销售总额-销售成本额；',
    '· 优惠后销售额=销售总额-优惠；',
  ],
}

const ofClass: FilterCell = { label: '客户分类', field: 'customClassId', tree: 'CustomClass' }

interface Customer extends Sums {
  customId: string
  customName: string
}

export const salesByCustomer: ReportKind<Customer> = {
  ...sales,
  title: '按客户-销售',
  url: $appUrl.URL_ReportForSale_PageQueryForCustom,
  asks: bySaleAmt,
  pageSize: 15,
  filters: [
    { label: '客户', field: 'customName', hint: '请输入客户', partner: byCustom },
    ofClass,
    { label: '客户编号', field: 'customCode', hint: '请输入客户编号' },
  ],
  name: customer => customer.customName,
  only: ({ customId }) => ({ customId }),
  // Places count from 0, so place 19 is TOP20 and place 20 has no tag. The order asked for is by
  // sales before returns, while the amount shown is net: 100 sold with 50 returned ranks above 90
  // with none.
  card: (customer, place) => ({
    tags: [place < 20 && [`TOP${place + 1}`]],
    amount: customer.worthAmt,
    label: `实际销量 ${count(customer.soldCount)}`,
  }),
  sheet,
  terms,
}

/** What reports tell of goods, beside their figures. */
export interface GoodsSums extends Sums {
  skuId: string
  productName: string
  productCode: string
  specification: string | null
  barCode: string | null
  unitName: string
  mainPictureURL: string | null
}

/**
 * `salesByGoods` puts its specification filter after the first entry, so the name has to stay
 * first.
 */
export const byGoodsNames: FilterCell[] = [
  { label: '商品名称', field: 'productName', hint: '请输入商品名称' },
  { label: '商品编号', field: 'productCode', hint: '请输入商品编号' },
  { label: '商品分类', field: 'productClassId', tree: 'ProductClass' },
]

/**
 * Only the members that any goods report can share; a kind spreads them and adds its own title,
 * address and sheet.
 */
export const ofGoods = {
  name: goodsTitle,
  // A row stands for one SKU, so the documents are those of that variant and not of its sister
  // variants.
  only: ({ skuId }: GoodsSums) => ({ skuId }),
  // The page draws them with their pictures.
  card: () => ({}),
}

export const salesByGoods: ReportKind<GoodsSums> = {
  ...sales,
  ...ofGoods,
  title: '按商品-销售',
  url: $appUrl.URL_ReportForSale_PageQueryForProduct,
  asks: bySaleAmt,
  pageSize: 12,
  filters: [
    byGoodsNames[0]!,
    { label: '商品规格', field: 'specialName', hint: '请输入商品规格' },
    ...byGoodsNames.slice(1),
    byCustom,
    ofClass,
  ],
  sheet,
  terms,
}

/**
 * For sellers `saleCount` is captioned as a number of bills (笔数), whereas the sheet above shows it
 * as the quantity sold (出售量).
 */
interface Seller extends Sums {
  busiUserId: string
  busiUserName: string
}

/** Cost and profit are for the main account alone. */
export const salesBySeller = (seesProfit: boolean): ReportKind<Seller> => ({
  title: '业绩报表',
  url: $appUrl.URL_ReportForPerformance_PageQueryForEmployee,
  failed: '获取业绩报表失败',
  pageSize: 50,
  source: 'sale',
  name: seller => seller.busiUserName,
  only: ({ busiUserId }) => ({ busiUserId }),
  // The check for the first three places also guards the colour lookup, which has just three
  // entries: place 0 is 第1名 in `danger`, place 2 is 第3名 in `primary`.
  card: (seller, place) => ({
    tags: [place < 3 && [`第${place + 1}名`, (['danger', 'warning', 'primary'] as const)[place]]],
    amount: seller.saleAmt,
    label: `笔数 ${count(seller.saleCount)}/笔`,
    // By which they are ranked.
    figures: [['毛利', seller.grossProfitAmt]],
  }),
  sheet: {
    lead: [['销售额', 'saleAmt'], seesProfit ? ['毛利', 'grossProfitAmt'] : ['笔数', 'saleCount']],
    groups: [
      seesProfit
        ? [
            ['毛利率', 'grossProfitRate'],
            ['笔数', 'saleCount'],
            ['成本总额', 'costAmt'],
          ]
        : [],
      [
        ['销售税额', 'saleTaxAmt'],
        ['其他费用', 'saleOtherAmt'],
        ['折扣总额', 'discountAmt'],
      ],
      [
        ['退货笔数', 'returnCount'],
        ['退货总额', 'returnAmt'],
        ['退货其他费用', 'returnOtherAmt'],
        ['退货税额', 'returnTaxAmt'],
      ],
    ].filter(group => group.length) as Term[][],
  },
})
