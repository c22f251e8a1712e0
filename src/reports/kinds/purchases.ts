/*
 * Describes the purchase reports by day, supplier and goods as plain data. They share one sheet, a
 * failure message and the source `buy`, which picks the addresses for the bills behind a figure.
 * The report by goods takes its name, card and document filter from the sales kinds.
 */
import { bySupplier } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { count } from '@/common/values/filters'
import type { ReportKind, Sheet, Sums } from '../report'
import { byGoodsNames, ofGoods, type GoodsSums } from './sales'

const sheet: Sheet = {
  lead: [
    ['进货额', 'buyAmt'],
    ['进货量', 'buyCount'],
  ],
  groups: [
    [
      ['进货税额', 'buyTaxAmt'],
      ['进货其他费用', 'buyOtherAmt'],
    ],
    [
      ['退货总额', 'returnAmt'],
      ['退货量', 'returnCount'],
      ['退货税额', 'returnTaxAmt'],
      ['退货其他费用', 'returnOtherAmt'],
    ],
  ],
}

const purchases = { failed: '获取进货报表失败', source: 'buy' } as const
const byBuyAmt = { sortOrder: 'buy_amt', sortType: 'desc' }

/**
 * TypeScript accepts a text field here only because the value type of `Sums` admits strings.
 */
interface Day extends Sums {
  busiDate: string
}

/**
 * The sheet is rebuilt from the shared one by position, with the number of bills put before its
 * first group; a group added there would not show up here.
 */
export const purchasesByDay: ReportKind<Day> = {
  ...purchases,
  title: '按日期-进货',
  url: $appUrl.URL_ReportForBuy_PageQuery,
  pageSize: 10_000,
  filters: [],
  isByDay: true,
  name: day => day.busiDate,
  // The same date as start and end leaves the documents of that day alone.
  only: ({ busiDate }) => ({ busiDateStart: busiDate, busiDateEnd: busiDate }),
  card: day => ({
    amount: day.buyAmt,
    figures: [['退货额', day.returnAmt]],
    notes: [`进货笔数 ${count(day.buyBillCount)}　进货量 ${count(day.buyCount)}`],
  }),
  sheet: { ...sheet, groups: [[['进货笔数', 'buyBillCount'], ...sheet.groups[0]!], sheet.groups[1]!] },
}

interface Seller extends Sums {
  supplierId: string
  supplierName: string
}

export const purchasesBySupplier: ReportKind<Seller> = {
  ...purchases,
  title: '按供应商-进货',
  url: $appUrl.URL_ReportForBuy_PageQueryForSupplier,
  asks: byBuyAmt,
  pageSize: 15,
  filters: [
    { label: '供应商', field: 'supplierName', hint: '请输入供应商', partner: bySupplier },
    { label: '供应商分类', field: 'supplierClassId', tree: 'SupplierClass' },
    { label: '供应商编号', field: 'supplierCode', hint: '请输入供应商编号' },
  ],
  name: supplier => supplier.supplierName,
  only: ({ supplierId }) => ({ supplierId }),
  // `place` counts from 0: places 0 to 2 become TOP1 to TOP3, and from 3 on there is no tag. The
  // rank rests on the descending order asked for in `byBuyAmt`.
  card: (supplier, place) => ({
    tags: [place < 3 && [`TOP${place + 1}`]],
    amount: supplier.buyAmt,
    label: `进货量 ${count(supplier.buyCount)}`,
  }),
  sheet,
}

export const purchasesByGoods: ReportKind<GoodsSums> = {
  ...purchases,
  ...ofGoods,
  title: '按商品-进货',
  url: $appUrl.URL_ReportForBuy_PageQueryForProduct,
  asks: byBuyAmt,
  pageSize: 15,
  filters: byGoodsNames,
  sheet,
}
