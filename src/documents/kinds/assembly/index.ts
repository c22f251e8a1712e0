import { kvoWarehouse } from '@/components/pickers'
import { $appUrl } from '@/common/request/appUrl'
import { $businessType } from '@/common/trade/businessType'
import { goodsTitle } from '@/common/trade/specifications'
import { money } from '@/common/values/filters'
import { round, toNumber } from '@/common/values/numbers'
import type { CartTraits } from '@/documents/cart/traits'
import type { OpenDocument } from '@/documents/document'
import type { Check, DocumentKind } from '@/documents/kind'
import { toast } from '@/shell/feedback'

const hasGoods = ({ lines }: OpenDocument) => lines.some(({ count }) => toNumber(count) > 0)

/** Both sides must be there: goods do not come from nothing, nor become it. */
const bothSidesAreSet: Check = (result, source) => {
  const problem = (!source || !hasGoods(source) || !hasGoods(result)) && '请选择原商品或新商品！'
  const missing = (!source?.warehouseId || !result.warehouseId) && '请选择仓库！'
  const text = problem || missing || (!result.busiUserId && '请选择经手人！')
  if (text) toast(text)
  return !text
}

const cart: CartTraits = {
  name: goodsTitle,
  notes: ({ productCode, avalidCount, unitName, count }) => [
    `编号：${productCode}`,
    `库存：${round(avalidCount)}　出库：${round(count)}${unitName}`,
  ],
  facts: ({ productCode }) => [productCode],
  fields: {
    count: { label: '出库量', hint: '请填写数量' },
    remark: { label: '备注', hint: '备注' },
  },
  total: '合计：',
}

/** Any warehouse may be first: nobody knows beforehand where goods are put together. */
const anyWarehouse = { ...kvoWarehouse, preset: undefined }

/**
 * Goods are put together, or taken apart: the sources leave one warehouse, the results enter another at a price of their
 * own. Both sides are documents on one page; the goods list fills the one that is being picked.
 */
export const source: DocumentKind = {
  key: 'assembly',
  busiType: $businessType.Assembly,
  title: '组装拆卸单',
  titles: { goods: '选组装拆卸商品', matrix: '选择规格', cart: '原商品清单' },
  guardsStock: true,
  names: {
    id: 'assemblyId',
    code: 'assemblyCode',
    date: 'assemblyDate',
    lines: 'sysAssemblyDetailList',
    count: 'productCount',
  },
  warehouses: [{ caption: '出库仓', field: 'oriWarehouseId', picker: anyWarehouse, staysOpen: true }],
  lineSends: () => ({ detailType: 0, price: null, oldSerialIdArray: [] }),
  saves: [{ text: '保存', run: ({ save }) => save() }],
  goods: { back: '选好了' },
  cart,
  scan: { ticksValues: true, line: { title: '编辑商品', fields: cart.fields } },
  asksFirst: [bothSidesAreSet],
  save: $appUrl.URL_Assembly_Save,
  routes: {
    goods: '/pages/stockModule/assembly/card/Product',
    cart: '/pages/stockModule/assembly/Add',
    scan: '/pages/stockModule/assembly/scan/Scan',
    scannedLine: '/pages/stockModule/assembly/scan/Edit',
    scannedMatrix: '/pages/stockModule/assembly/scan/Spec',
    list: '/pages/stockModule/assembly/List',
  },
  flags: ['isDorefreshAssembly'],
}

const resultCart: CartTraits = {
  ...cart,
  notes: ({ productCode, count, unitName, price }, { amt }) => [
    `编号：${productCode}`,
    `${round(count)}/${unitName}*${money(price)}/入库价=${money(amt)}`,
  ],
  fields: {
    price: { label: '入库单价', hint: '请填写单价' },
    count: { label: '入库量', hint: '请填写数量' },
    amt: { label: '入库金额', hint: '请填写金额' },
    remark: cart.fields.remark,
  },
}

export const result: DocumentKind = {
  ...source,
  titles: { ...source.titles, cart: '新商品清单' },
  guardsStock: undefined,
  names: { ...source.names, price: 'price' },
  warehouses: [{ caption: '入库仓', field: 'newWarehouseId', picker: anyWarehouse, staysOpen: true }],
  // Goods that cost nothing would make everything cheap that is sold with them.
  startPrice: () => 'buyPrice',
  lineSends: () => ({ detailType: 1, newSerialNoArray: [] }),
  cart: resultCart,
  scan: { ticksValues: true, line: { title: '编辑商品', fields: resultCart.fields } },
}
