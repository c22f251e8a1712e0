import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { shownSaleFields } from '@/common/trade/saleFields'
import {
  countsAreSet,
  creditAllows,
  hasAccount,
  hasLines,
  hasPaid,
  hasReceiver,
  stockSuffices,
  trackingIsMeant,
} from '@/documents/checks'
import type { DocumentKind } from '@/documents/kind'
import { byCustom } from '@/components/pickers/partners'
import { cart } from './cart'
import { scan } from './scan'

/** Goods leave a warehouse for a customer, by list or by scanning, at wholesale or retail prices. */
export const sale: DocumentKind = {
  key: 'sale',
  busiType: $businessType.Sale,
  title: '销售单',
  titles: { goods: '选择销售商品', matrix: '选择销售规格', cart: '已选销售商品' },
  way: 'out',
  names: {
    id: 'saleId',
    code: 'saleCode',
    date: 'saleDate',
    goodsAmt: 'saleAmt',
    due: 'handleAmt',
    paid: 'receiveAmt',
    lines: 'sysSaleDetailList',
    price: 'salePrice',
    count: 'saleCount',
    amt: 'saleAmt',
  },
  partner: byCustom,
  presetsPartner: true,
  credit: 'full',
  warehouse: '出库仓库',
  saleType: 0,
  startPrice: ({ saleType }) => (saleType === 0 ? 'pfPrice' : 'salePrice'),
  tax: 'SaleTax',
  settlement: { due: '应收', paid: '实收', discount: 'both', fee: true, follows: 'SalePaid' },
  delivers: true,
  shownFields: shownSaleFields,
  saves: [
    { text: '保存', run: ({ save }) => save({ outStatus: 0 }) },
    { text: '保存并出库', run: ({ save }) => save({ outStatus: 1 }) },
  ],
  goods: { favourites: true },
  lineNotes: ['giftFlag', 'discountAmt'],
  cart,
  scan,
  checks: [
    creditAllows,
    hasLines,
    stockSuffices,
    hasAccount,
    hasPaid,
    countsAreSet,
    hasReceiver,
    trackingIsMeant,
  ],
  save: $appUrl.URL_Sale_Save,
  routes: {
    goods: '/pages/other/sale/SaleProduct',
    matrix: '/pages/other/sale/SaleSpec',
    cart: '/pages/other/sale/SaleCart',
    scan: '/pages/other/saleBarcode/Scan',
    scannedLine: '/pages/other/saleBarcode/Edit',
    scannedMatrix: '/pages/other/saleBarcode/Property',
    list: '/pages/saleModule/sale/List',
    result: '/pages/saleModule/sale/After',
  },
  flags: ['isDorefreshSaleList', 'isDorefreshSaleInvoicing', 'isDorefreshReceivable'],
}
