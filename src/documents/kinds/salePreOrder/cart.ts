/*
 * Adapts a sale's cart to goods ordered ahead by copying the sale's traits and then replacing what
 * differs. The spread has to stay first, or it would overwrite the replacements.
 */
import { pricedNote } from '@/documents/cart/notes'
import { pricedFields, type CartTraits } from '@/documents/cart/traits'
import { cart as saleCart } from '../sale/cart'

/** As a sale's, but that nothing is taken from a warehouse yet. */
export const cart: CartTraits = {
  ...saleCart,
  notes: (line, amounts) => [
    [line.productCode, line.specification && `规格\u00a0${line.specification}`].filter(Boolean).join('　'),
    pricedNote(line, amounts),
  ],
  // Keeps the first and third of the sale's facts and puts the product code between them, so it
  // relies on the order in which the sale lists its facts.
  facts(line) {
    const [specification, , price] = saleCart.facts(line)
    return [specification!, `编号 ${line.productCode}`, price!]
  },
  fields: pricedFields('出售单价', '出售数量'),
  prices: ['lastPrice', 'pfPrice', 'salePrice', 'vipPfPrice', 'vipSalePrice'],
  offersLastPrice: true,
  lineDiscount: false,
  total: '合计：',
}
