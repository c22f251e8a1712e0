/*
 * Sets out how a line of a supplier pre-order reads in the cart: by product code and purchase
 * price, with nothing about stock.
 */
import { goodsTitle } from '@/common/trade/specifications'
import { money } from '@/common/values/filters'
import { pricedNote } from '@/documents/cart/notes'
import { pricedFields, type CartTraits } from '@/documents/cart/traits'

export const cart: CartTraits = {
  name: goodsTitle,
  notes: (line, amounts) => [line.productCode, pricedNote(line, amounts)],
  facts: ({ productCode, buyPrice }) => [productCode, `${money(buyPrice)}/进货价`],
  fields: pricedFields('进货单价', '进货数量'),
  copies: 'line',
  total: '合计：',
}
