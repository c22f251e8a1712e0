/*
 * Sets out how a line of a purchase is named, noted and edited in the cart; the purchase kind
 * takes it whole and reuses its fields for scanned lines.
 */
import { goodsTitle } from '@/common/trade/specifications'
import { pricedFields, type CartTraits } from '@/documents/cart/traits'
import { pricedNote, stockNote } from '@/documents/cart/notes'
import { stockText } from '@/documents/line'

export const cart: CartTraits = {
  name: goodsTitle,
  notes: (line, amounts, hasLocations) => [stockNote(line, hasLocations), pricedNote(line, amounts)],
  facts: line => [line.productCode, `剩余库存：${stockText(line)}`],
  fields: pricedFields('进货单价', '进货数量'),
  copies: 'line',
  batchTitle: '填写批次',
  dateNamesBatch: true,
  total: '合计：',
}
