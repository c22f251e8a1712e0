/*
 * Defines the customer's pre-order as a document kind: how its saved fields are called, what is
 * asked at settlement, how goods reach the cart and which pages take part. The names map ties
 * general roles to this document's fields, so due is read from handleAmt and paid from depositAmt;
 * detail page and slip use the same map. A scanned line takes over the cart's fields and then
 * replaces price and count. The detail, side and slip modules import this one and read it while
 * loading, so importing them here would close a cycle in which salePreOrder is read before it is
 * set.
 */
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import type { DocumentKind } from '@/documents/kind'
import { sale } from '../sale'
import { cart } from './cart'

/** Goods are ordered ahead by a customer, who may pay a deposit. No warehouse is named before they are sold. */
export const salePreOrder: DocumentKind = {
  key: 'salePreOrder',
  busiType: $businessType.SaleOffer,
  title: '预售单',
  titles: { goods: '选择预售商品', matrix: '选择销售规格', cart: '已选预售商品' },
  onSale: 'skus',
  names: {
    id: 'offerId',
    code: 'offerCode',
    date: 'offerDate',
    goodsAmt: 'saleAmt',
    due: 'handleAmt',
    paid: 'depositAmt',
    lines: 'sysSaleOfferDetailList',
    price: 'offerPrice',
    count: 'offerCount',
    amt: 'offerAmt',
  },
  partner: byCustom,
  presetsPartner: true,
  warehouses: [],
  saleType: 0,
  startPrice: sale.startPrice,
  tax: 'SaleTax',
  settlement: {
    due: '应收',
    paid: '已收定金',
    paidHint: '填写实际收的定金',
    paidAs: 'deposit',
    discount: 'both',
    fee: true,
    explained: [
      '商品总额 = 商品总计金额 - 优惠',
      '应收 = 商品总额 + 其他费用',
      '已收定金：本单收取的定金金额',
    ],
  },
  delivers: true,
  // Picks the gift flag out of the line and drops the rest, so a further field has to be named on
  // both sides of the arrow.
  lineSends: ({ giftFlag }) => ({ giftFlag }),
  saves: [],
  combos: true,
  goods: { favourites: true, choosesStock: true, toCart: 'prices', back: '选好了' },
  cart,
  scan: {
    ticksValues: true,
    toCart: 'prices',
    line: {
      title: '编辑销售商品',
      fields: {
        ...cart.fields,
        price: { label: '出售单价', hint: '请填写单价' },
        count: { label: '出售数量', steps: true },
      },
    },
  },
  save: $appUrl.URL_SaleOffer_Save,
  routes: {
    goods: '/pages/saleModule/salePre/card/Product',
    cart: '/pages/saleModule/salePre/card/Cart',
    scan: '/pages/saleModule/salePre/scan/Scan',
    scannedLine: '/pages/saleModule/salePre/scan/Edit',
    scannedMatrix: '/pages/saleModule/salePre/scan/Spec',
    list: '/pages/saleModule/salePre/List',
  },
  flags: ['isDorefreshSalePer', 'isDorefreshReceivable'],
}
