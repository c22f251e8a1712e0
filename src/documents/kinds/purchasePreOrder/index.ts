/*
 * Defines the pre-order at a supplier as a kind of document. It moves no goods, so it names no
 * warehouse and no tracking, and its list of ways to save is empty. What counts as paid is the
 * deposit: names.paid points to depositAmt, and the settlement words it that way. Its lines keep
 * price, count and amount under offer names, unlike those of the purchases that are later turned
 * from it.
 */
import { bySupplier } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import type { DocumentKind } from '@/documents/kind'
import { cart } from './cart'

/** Goods are ordered from a supplier, who may get a deposit. They come in with the purchases that it is turned into. */
export const purchasePreOrder: DocumentKind = {
  key: 'purchasePreOrder',
  busiType: $businessType.BuyOffer,
  title: '预购单',
  titles: { goods: '选择预购商品', matrix: '选择预购规格', cart: '已选预购商品' },
  onSale: 'goods',
  names: {
    id: 'offerId',
    code: 'offerCode',
    date: 'offerDate',
    goodsAmt: 'buyAmt',
    due: 'handleAmt',
    paid: 'depositAmt',
    lines: 'sysBuyOfferDetailList',
    price: 'offerPrice',
    count: 'offerCount',
    amt: 'offerAmt',
  },
  partner: bySupplier,
  warehouses: [],
  // The line starts from the goods' buyPrice, although names.price is offerPrice: one is where the
  // price comes from, the other the name it has in the document.
  startPrice: () => 'buyPrice',
  tax: 'BuyTax',
  settlement: {
    due: '应付',
    paid: '已付定金',
    paidHint: '填写实际付的定金',
    paidAs: 'deposit',
    fee: true,
    explained: [
      '商品总额：本单所有预购商品的总计金额',
      '应付 = 商品总额 + 其他费用',
      '已付定金：本单支付的定金金额',
    ],
  },
  saves: [],
  goods: { toCart: 'prices', back: '选好了' },
  cart,
  scan: {
    line: {
      title: '编辑预购商品',
      fields: {
        ...cart.fields,
        price: { label: '进货单价', hint: '请填写单价' },
        count: { label: '进货数量', steps: true },
      },
    },
  },
  save: $appUrl.URL_BuyOffer_Save,
  routes: {
    goods: '/pages/stockModule/preOrder/card/Product',
    matrix: '/pages/stockModule/preOrder/card/Spec',
    cart: '/pages/stockModule/preOrder/card/Cart',
    scan: '/pages/stockModule/preOrder/scan/Scan',
    scannedLine: '/pages/stockModule/preOrder/scan/Edit',
    scannedMatrix: '/pages/stockModule/preOrder/scan/Spec',
    list: '/pages/stockModule/preOrder/List',
  },
  flags: ['isPreOrderAdd', 'isDorefreshPay'],
}
