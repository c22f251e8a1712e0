/*
 * Tells the cart how to show and edit goods that come in without a purchase. The scanned line
 * builds on the same fields, so a change here reaches both.
 */
import { goodsTitle } from '@/common/trade/specifications'
import { money } from '@/common/values/filters'
import { pricedNote, stockNote } from '@/documents/cart/notes'
import type { CartTraits } from '@/documents/cart/traits'
import { stockText } from '@/documents/line'

export const cart: CartTraits = {
  name: goodsTitle,
  notes: (line, amounts, hasLocations) => [stockNote(line, hasLocations), pricedNote(line, amounts)],
  // The caption says 进货价 because lines of this kind start from buyPrice.
  facts: line => [`${money(line.price)}/进货价`, `库存:${stockText(line)}`],
  fields: {
    price: { label: '入库单价', hint: '请填写入库单价' },
    count: { label: '入库数量' },
    amt: { label: '商品金额' },
    remark: { label: '商品备注', hint: '备注' },
  },
  batchTitle: '选择批次',
  total: '合计：',
}
