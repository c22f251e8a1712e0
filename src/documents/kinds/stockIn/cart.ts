import { goodsTitle } from '@/common/trade/specifications'
import { money, number } from '@/common/values/filters'
import { pricedNote, stockNote } from '@/documents/cart/notes'
import type { CartTraits } from '@/documents/cart/traits'
import { serialsFit } from '@/documents/checks'

export const cart: CartTraits = {
  name: goodsTitle,
  notes: (line, amounts, hasLocations) => [stockNote(line, hasLocations), pricedNote(line, amounts)],
  facts: ({ price, avalidCount, unitName }) => [
    `${money(price)}/进货价`,
    `库存:${number(avalidCount)}/${unitName}`,
  ],
  fields: {
    price: { label: '入库单价', hint: '请填写入库单价' },
    count: { label: '入库数量' },
    amt: { label: '商品金额' },
    remark: { label: '商品备注', hint: '备注' },
  },
  batchTitle: '选择批次',
  total: '合计：',
  checks: [serialsFit],
}
