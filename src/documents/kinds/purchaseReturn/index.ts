/*
 * Defines the return of goods to a supplier as a kind of document, with a cart of its own. The
 * goods come out of our stock, so the kind sets guardsStock and the tracking for leaving goods,
 * where a purchase tracks arriving ones. Saving comes in two ways that differ only in outStatus: 0
 * keeps the goods here for now, 1 sends them out at once. The supplier's balance is worded by the
 * same function as in a purchase, so both show one debt alike.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { goodsTitle } from '@/common/trade/specifications'
import { bySupplier } from '@/components/pickers/partners'
import { pricedNote, priceAndStock, stockNote } from '@/documents/cart/notes'
import { pricedFields, type CartTraits } from '@/documents/cart/traits'
import type { DocumentKind } from '@/documents/kind'
import { leaving } from '@/documents/tracking'
import { owedToSupplier } from '../purchase'

/**
 * Unlike the purchase cart, it sets neither copies nor the traits for batches. Its fields are also
 * spread into the form for scanned lines, where only the count is replaced, so a new price label
 * shows in both places.
 */
const cart: CartTraits = {
  name: goodsTitle,
  // The note on stock takes hasLocations as well, while the one on price needs just the line and
  // its amounts.
  notes: (line, amounts, hasLocations) => [stockNote(line, hasLocations), pricedNote(line, amounts)],
  facts: priceAndStock,
  fields: pricedFields('退货单价', '退货数量', '请填写单价'),
  total: '合计：',
}

/** Goods go back to the supplier, who pays their price back or owes it. */
export const purchaseReturn: DocumentKind = {
  key: 'purchaseReturn',
  busiType: $businessType.BuyReturn,
  title: '进货退货',
  titles: {
    goods: '进货退货商品',
    matrix: '进货退货规格',
    cart: '已选进退商品',
    scannedMatrix: '选择退货规格',
  },
  guardsStock: true,
  tracking: leaving,
  names: {
    id: 'returnId',
    code: 'returnCode',
    date: 'returnDate',
    goodsAmt: 'returnAmt',
    due: 'retireAmt',
    paid: 'realReturnAmt',
    lines: 'sysBuyReturnDetailList',
    price: 'returnPrice',
    count: 'returnCount',
    amt: 'returnAmt',
  },
  partner: bySupplier,
  warehouses: [{ caption: '出库仓库', field: 'warehouseId' }],
  // Starts from the buying price, while the document keeps it as returnPrice. The name returnAmt,
  // by contrast, serves twice: for the total of the goods and for the amount of a line.
  startPrice: () => 'buyPrice',
  returns: $appUrl.URL_SupplierSkuprice_List,
  tax: 'BuyTax',
  settlement: {
    due: '应退',
    paid: '实退',
    paidHint: '填写实际退的金额',
    fee: true,
    follows: 'BuyPay',
    explained: [
      '商品总额：本单所有退货商品的总计金额',
      '应退 = 商品总额 + 其他费用',
      '实退：本单实际退的金额',
    ],
    owed: owedToSupplier,
  },
  saves: [
    { text: '保存', run: ({ save }) => save({ outStatus: 0 }) },
    { text: '保存并出库', run: ({ save }) => save({ outStatus: 1 }) },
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
  save: $appUrl.URL_BuyReturn_Save,
  routes: {
    goods: '/pages/other/buyReturn/BuyReturnProduct',
    matrix: '/pages/other/buyReturn/BuyReturnSpec',
    cart: '/pages/other/buyReturn/BuyReturnCart',
    scan: '/pages/other/buyReturnBarcode/Scan',
    scannedLine: '/pages/other/buyReturnBarcode/Edit',
    scannedMatrix: '/pages/other/buyReturnBarcode/Property',
    list: '/pages/stockModule/purchaseReturnOrder/List',
  },
  flags: ['isPurchaseReturnOrderAdd', 'isDorefreshPay'],
}
