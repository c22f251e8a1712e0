/*
 * Defines the issue of goods without a sale as a document kind that counts and does not price.
 * Names therefore maps a count but no price or amount, and the total is a number of goods. The
 * cart can edit just the remark; the count is added for a scanned line, where it is put before the
 * spread so that it comes first. The cart's fields hold no count, so the spread does not overwrite
 * it.
 */
import { kvoOutType } from '@/components/pickers'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { goodsTitle } from '@/common/trade/specifications'
import { toNumber } from '@/common/values/numbers'
import type { CartTraits } from '@/documents/cart/traits'
import type { DocumentKind } from '@/documents/kind'
import { stockText } from '@/documents/line'
import { leaving } from '@/documents/tracking'

/** Goods are counted here, never priced. */
const cart: CartTraits = {
  name: goodsTitle,
  // The second argument, the amounts, goes unused. A location is noted only where locations are in
  // use, and 无库位 stands in for a null or undefined code, not for an empty one.
  notes: (line, _, hasLocations) => [
    `编号 ${line.productCode}　库存 ${stockText(line)}`,
    hasLocations && `库位 ${line.locationCode ?? '无库位'}`,
  ],
  // Code and stock take the place where other kinds show a price.
  facts: line => [`编号 ${line.productCode}`, `库存 ${stockText(line)}`],
  fields: { remark: { label: '备注', hint: '输入备注' } },
  // A count of 3 with the unit 件 reads 出库：3件.
  beside: ({ count, unitName }) => `出库：${toNumber(count)}${unitName}`,
  total: '合计：',
}

/** Goods leave without a sale: samples, own use, breakage. */
export const stockOut: DocumentKind = {
  key: 'stockOut',
  busiType: $businessType.OutStorage,
  title: '其他出库',
  titles: { goods: '选择出库商品', matrix: '选择出库规格', cart: '已选出库商品' },
  guardsStock: true,
  tracking: leaving,
  names: {
    id: 'outstorageId',
    code: 'outstorageCode',
    date: 'outstorageDate',
    lines: 'sysOutstorageDetailList',
    count: 'outCount',
  },
  types: kvoOutType,
  warehouses: [{ caption: '出库仓库', field: 'warehouseId' }],
  // Names a price field although no price is shown or mapped for saving here.
  startPrice: () => 'buyPrice',
  total: '出库总数',
  saves: [{ text: '保存', run: ({ save }) => save() }],
  goods: { toCart: 'look', back: '选好了' },
  cart,
  scan: {
    ticksValues: true,
    line: {
      title: '编辑出库商品',
      fields: { count: { label: '出库数量', steps: true }, ...cart.fields },
    },
  },
  save: $appUrl.URL_Outstorage_Save,
  routes: {
    goods: '/pages/other/otherOut/OtherOutProduct',
    matrix: '/pages/other/otherOut/OtherOutSpec',
    cart: '/pages/other/otherOut/OtherOutCart',
    scan: '/pages/other/otherOutBarcode/Scan',
    scannedLine: '/pages/other/otherOutBarcode/Edit',
    scannedMatrix: '/pages/other/otherOutBarcode/Property',
    list: '/pages/stockModule/otherOut/List',
  },
  flags: ['isDorefreshOutstorage'],
}
