/*
 * Defines the receipt of goods without a purchase as a document kind. It has a type instead of a
 * partner, and no settlement, so names maps neither due nor paid. Both goodsAmt and amt are called
 * inAmt, the first on the document and the second on its line. For a scanned line the cart's
 * fields are spread first and price and count follow, so that these two win over the cart's
 * versions.
 */
import { kvoInType } from '@/components/pickers'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import type { DocumentKind } from '@/documents/kind'
import { arriving } from '@/documents/tracking'
import { cart } from './cart'

/** Goods come in without a purchase: samples, gifts, finds. They have a cost, and bring batches and serial numbers along. */
export const stockIn: DocumentKind = {
  key: 'stockIn',
  busiType: $businessType.InStorage,
  title: '其他入库',
  titles: { goods: '选择入库商品', matrix: '选择入库规格', cart: '已选入库商品' },
  onSale: 'goods',
  tracking: arriving,
  names: {
    id: 'instorageId',
    code: 'instorageCode',
    date: 'instorageDate',
    goodsAmt: 'inAmt',
    lines: 'sysInstorageDetailList',
    price: 'inPrice',
    count: 'inCount',
    amt: 'inAmt',
  },
  types: kvoInType,
  warehouses: [{ caption: '入库仓库', field: 'warehouseId' }],
  // Ignores what it is called with: lines of this kind start from the purchase price in each case.
  startPrice: () => 'buyPrice',
  total: '入库总额',
  saves: [{ text: '保存', run: ({ save }) => save() }],
  goods: { toCart: 'prices', back: '选好了' },
  cart,
  scan: {
    ticksValues: true,
    line: {
      title: '编辑入库商品',
      fields: {
        ...cart.fields,
        price: { label: '入库单价', hint: '请填写单价' },
        count: { label: '入库数量', steps: true },
      },
    },
  },
  save: $appUrl.URL_Instorage_Save,
  routes: {
    goods: '/pages/other/otherGo/OtherGoProduct',
    matrix: '/pages/other/otherGo/OtherGoSpec',
    cart: '/pages/other/otherGo/OtherGoCart',
    scan: '/pages/other/otherGoBarcode/Scan',
    scannedLine: '/pages/other/otherGoBarcode/Edit',
    scannedMatrix: '/pages/other/otherGoBarcode/Property',
    list: '/pages/stockModule/otherGo/List',
  },
  flags: ['isDorefreshInstorage'],
}
