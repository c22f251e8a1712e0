import { $appUrl } from '@/common/request/appUrl'
import type { ReportKind } from '../report'
import { byGoodsNames, ofGoods, type GoodsSums } from './sales'

/** What was bought and sold of all goods, and what is left of them. */
export const trade: ReportKind<GoodsSums> = {
  ...ofGoods,
  title: '进销存汇总',
  url: $appUrl.URL_ReportForBuyAndSale,
  failed: '获取销售报表失败',
  pageSize: 15,
  source: 'trade',
  filters: byGoodsNames,
  sheet: {
    lead: [
      ['进货量', 'buyCount'],
      ['销售量', 'saleCount'],
    ],
    groups: [
      [
        ['进货开单额', 'buyAmt'],
        ['进货退货量', 'buyReturnCount'],
        ['进货退货开单额', 'buyReturnAmt'],
      ],
      [
        ['销售开单额', 'saleAmt'],
        ['销售退货量', 'saleReturnCount'],
        ['销售退货开单额', 'saleReturnAmt'],
      ],
      [['当前库存', 'realCount']],
    ],
  },
  terms: [
    '· 进货量、销售量是所选日期内的数量，不扣退货；',
    '· 当前库存是现在的数量，退货、盘点、调拨等也会改变它，所以不等于进货量减销售量。',
  ],
}
