/*
 * Defines how a sale is entered: field names, prices, settlement, ways of saving and the pages it
 * passes through. The counter sale and the copy spread this kind and replace parts of it, so a
 * change here reaches them too. The order of the ways of saving counts: a copy whose goods have
 * already left keeps only the last one, which must therefore be the one that sends outStatus 1.
 */
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { isWalkIn } from '@/common/trade/partners'
import { shownSaleFields } from '@/common/trade/saleFields'
import { sum } from '@/common/values/numbers'
import type { DocumentKind, Owed } from '@/documents/kind'
import { byCustom } from '@/components/pickers/partners'
import { takenOff } from '@/documents/money'
import { leaving } from '@/documents/tracking'
import { cart } from './cart'
import { scan } from './scan'

/** How the sums of a sale come about. */
export const explained = [
  '商品总额 = 商品总计金额 - 优惠',
  '应收 = 商品总额 + 其他费用',
  '实收：本单实际收取的金额',
  '本单欠款 = 应收 - 实收',
  '累计欠款 = 客户总计欠款 + 本单欠款',
]

/** Goods leave a warehouse for a customer, by list or by scanning, at wholesale or retail prices. */
export const sale: DocumentKind = {
  key: 'sale',
  busiType: $businessType.Sale,
  title: '销售单',
  titles: { goods: '选择销售商品', matrix: '选择销售规格', cart: '已选销售商品' },
  guardsStock: true,
  onSale: 'skus',
  tracking: leaving,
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
  warehouses: [{ caption: '出库仓库', field: 'warehouseId' }],
  saleType: 0,
  // Only type 0, wholesale, starts from pfPrice. A counter sale has type 1 and so starts from
  // salePrice through the same function.
  startPrice: ({ saleType }) => (saleType === 0 ? 'pfPrice' : 'salePrice'),
  tax: 'SaleTax',
  settlement: {
    due: '应收',
    paid: '实收',
    paidHint: '填写实际收的金额',
    discount: 'both',
    fee: true,
    invoice: true,
    follows: 'SalePaid',
    explained,
    // Arrears are what is due less what is paid, and negative when too much was paid. The bill
    // itself then shows 0, but the customer's total takes the surplus in: with 100 owed before and
    // arrears of -20, it comes to 80.
    owed({ partner }, arrears) {
      const ofBill: Owed = {
        caption: '本单欠款',
        amount: Math.max(arrears, 0),
        isOpen: arrears > 0,
        field: 'orderAmt',
      }
      // The walk-in customer stands for many people, so a running total would mean nothing for
      // him.
      if (isWalkIn(partner)) return [ofBill]
      return [
        ofBill,
        { caption: '累计欠款', amount: sum([partner?.totalAmt, arrears]), field: 'grandTotalAmt' },
      ]
    },
  },
  delivers: true,
  shownFields: shownSaleFields,
  saves: [
    { text: '保存', run: ({ save }) => save({ outStatus: 0 }) },
    { text: '保存并出库', run: ({ save }) => save({ outStatus: 1 }) },
  ],
  // Sent with each line beside its common fields; the discount is worked out from the line at that
  // moment, not kept on it.
  lineSends: line => ({ giftFlag: line.giftFlag, discountAmt: takenOff(line) }),
  goods: { favourites: true, toCart: 'tracking' },
  cart,
  scan,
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
  flags: ['isDorefreshSaleList', 'isDorefreshSaleInvoicing', 'isDorefreshReceivable', 'isDorefreshCustomCz'],
}
