/*
 * Defines the purchase as a kind of document: its field names, cart, settlement, ways of saving
 * and pages. The two ways of saving differ only in inStatus, 0 for goods that are still to come
 * and 1 for goods taken in at once. Copied purchases and those turned from a pre-order spread this
 * object and replace some of its parts, so whatever they don't replace changes with it. The
 * reckoning of what a supplier is owed is shared with the purchase return.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { toNumber } from '@/common/values/numbers'
import { bySupplier } from '@/components/pickers/partners'
import type { DocumentKind, Owed } from '@/documents/kind'
import type { OpenDocument } from '@/documents/document'
import { arriving } from '@/documents/tracking'
import { cart } from './cart'

/** What the supplier is owed so far, or holds of ours; nothing where we are even. */
export function owedToSupplier({ partner }: OpenDocument): Owed[] {
  // The sign tells who owes: 120 gives an open debt of 120, while -50 gives a prepaid balance of
  // 50 that isn't open. Zero ends in an empty list, so no row claims a debt of nothing.
  const balance = toNumber(partner?.totalAmt)
  if (!balance) return []
  return [{ caption: balance > 0 ? '累计欠款' : '预付余额', amount: Math.abs(balance), isOpen: balance > 0 }]
}

/** Goods are bought from a supplier, at once or when they arrive, with new batches and serial numbers. */
export const purchase: DocumentKind = {
  key: 'purchase',
  busiType: $businessType.Buy,
  title: '进货单',
  titles: { goods: '选择进货商品', matrix: '选择进货规格', cart: '已选进货商品' },
  onSale: 'goods',
  tracking: arriving,
  names: {
    id: 'buyId',
    code: 'buyCode',
    date: 'buyDate',
    goodsAmt: 'buyAmt',
    due: 'handleAmt',
    paid: 'payAmt',
    lines: 'sysBuyDetailList',
    price: 'buyPrice',
    count: 'buyCount',
    amt: 'buyAmt',
  },
  partner: bySupplier,
  warehouses: [{ caption: '入库仓库', field: 'warehouseId' }],
  // Gives the name of the price that a line starts from, not an amount. It happens to equal
  // names.price here; in the pre-order and the return the two differ.
  startPrice: () => 'buyPrice',
  tax: 'BuyTax',
  settlement: {
    due: '应付',
    paid: '实付',
    paidHint: '填写实际支付的金额',
    paidAs: 'optional',
    discount: 'both',
    fee: true,
    invoice: true,
    follows: 'BuyPay',
    explained: [
      '商品总额：本单所有进货商品的总计金额',
      '应付 = 商品总额 + 其他费用',
      '实付：本单实际支付的金额',
    ],
    owed: owedToSupplier,
  },
  saves: [
    { text: '保存', run: ({ save }) => save({ inStatus: 0 }) },
    { text: '保存并入库', run: ({ save }) => save({ inStatus: 1 }) },
  ],
  goods: { toCart: 'tracking' },
  cart,
  scan: {
    ticksValues: true,
    toCart: 'tracking',
    line: {
      title: '编辑进货商品',
      fields: { ...cart.fields, count: { label: '进货数量', steps: true } },
    },
  },
  save: $appUrl.URL_Buy_Save,
  routes: {
    goods: '/pages/other/buy/BuyProduct',
    matrix: '/pages/other/buy/BuySpec',
    cart: '/pages/other/buy/BuyCart',
    scan: '/pages/other/buyBarcode/Scan',
    scannedLine: '/pages/other/buyBarcode/Edit',
    scannedMatrix: '/pages/other/buyBarcode/Property',
    list: '/pages/stockModule/purchaseOrder/List',
  },
  flags: ['isDorefreshPurchaseOrder', 'isDorefreshBuyInvoicing', 'isDorefreshPay'],
}
