/*
 * Defines the customer's return as a document kind, from picking goods through settlement to
 * saving. Saving has two buttons that differ in inStatus alone: 0 leaves the goods to be taken in
 * later from the detail page, 1 takes them in at once. At settlement the customer's debt is shown
 * if it is above 0, so a totalAmt of 300 gives one entry of 300 and a totalAmt of 0 gives none. In
 * names, goodsAmt and amt are both returnAmt, once for the document and once for its line. Its
 * flags reach beyond returns to the sale list and the receivables.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { goodsTitle } from '@/common/trade/specifications'
import { toNumber } from '@/common/values/numbers'
import { byCustom } from '@/components/pickers/partners'
import { pricedNote, priceAndStock, stockNote } from '@/documents/cart/notes'
import { pricedFields, type CartTraits } from '@/documents/cart/traits'
import type { DocumentKind } from '@/documents/kind'
import { comingBack } from '@/documents/tracking'

/**
 * Kept apart from the kind because the scanned line reuses its fields, replacing just the count so
 * that it gets steps.
 */
const cart: CartTraits = {
  name: goodsTitle,
  // Stock comes first and price second; the stock note is told whether locations are in use.
  notes: (line, amounts, hasLocations) => [stockNote(line, hasLocations, '库存'), pricedNote(line, amounts)],
  facts: priceAndStock,
  fields: pricedFields('单价', '退货数量'),
  batchTitle: '填写批次',
  total: '合计：',
}

/** A customer brings goods back, whichever warehouse sold them, and gets their price back or owes that much less. */
export const saleReturn: DocumentKind = {
  key: 'saleReturn',
  busiType: $businessType.SaleReturn,
  title: '销售退货',
  titles: {
    goods: '销售退货商品',
    matrix: '销售退货规格',
    cart: '已选销退商品',
    scannedMatrix: '选择退货规格',
  },
  tracking: comingBack,
  names: {
    id: 'returnId',
    code: 'returnCode',
    date: 'returnDate',
    goodsAmt: 'returnAmt',
    due: 'retireAmt',
    paid: 'realReturnAmt',
    lines: 'sysSaleReturnDetailList',
    price: 'returnPrice',
    count: 'returnCount',
    amt: 'returnAmt',
  },
  partner: byCustom,
  warehouses: [{ caption: '入库仓库', field: 'warehouseId' }],
  asSoldLast: true,
  // Sale type 0 starts from pfPrice, and other values, a missing one included, from salePrice.
  startPrice: ({ saleType }) => (saleType === 0 ? 'pfPrice' : 'salePrice'),
  returns: $appUrl.URL_CustomSkuprice_List,
  refunds: true,
  tax: 'SaleTax',
  settlement: {
    due: '应退',
    paid: '实退',
    paidHint: '填写实际退的金额',
    fee: true,
    follows: 'SalePaid',
    explained: [
      '商品总额：本单所有退货商品的总计金额',
      '应退 = 商品总额 + 其他费用',
      '实退：本单实际退回的金额',
    ],
    // What he has not paid for need not be paid back.
    owed: ({ partner }) =>
      toNumber(partner?.totalAmt) > 0
        ? [{ caption: '累计欠款', amount: partner!.totalAmt, isOpen: true }]
        : [],
  },
  saves: [
    { text: '保存', run: ({ save }) => save({ inStatus: 0 }) },
    { text: '保存并入库', run: ({ save }) => save({ inStatus: 1 }) },
  ],
  goods: { toCart: 'prices', back: '选好了' },
  cart,
  scan: {
    ticksValues: true,
    line: {
      title: '编辑退货商品',
      fields: { ...cart.fields, count: { label: '退货数量', steps: true } },
    },
  },
  save: $appUrl.URL_SaleReturn_Save,
  routes: {
    goods: '/pages/other/saleReturn/SaleReturnProduct',
    matrix: '/pages/other/saleReturn/SaleReturnSpec',
    cart: '/pages/other/saleReturn/SaleReturnCart',
    scan: '/pages/other/saleReturnBarcode/Scan',
    scannedLine: '/pages/other/saleReturnBarcode/Edit',
    scannedMatrix: '/pages/other/saleReturnBarcode/Property',
    list: '/pages/saleModule/saleReturn/List',
  },
  flags: ['isDorefreshSaleReturn', 'isDorefreshSaleList', 'isDorefreshReceivable'],
}
