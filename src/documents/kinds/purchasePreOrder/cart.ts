import { goodsTitle } from '@/common/trade/specifications'
import { money } from '@/common/values/filters'
import { pricedNote } from '@/documents/cart/notes'
import type { CartTraits } from '@/documents/cart/traits'

export const cart: CartTraits = {
  name: goodsTitle,
  notes: (line, amounts) => [line.productCode, pricedNote(line, amounts)],
  facts: ({ productCode, buyPrice }) => [productCode, `${money(buyPrice)}/进货价`],
  fields: {
    price: { label: '进货单价', hint: '请填写进货单价' },
    count: { label: '进货数量' },
    amt: { label: '商品金额' },
    taxRate: { label: '税率(%)', hint: '请填写税率' },
    realAmt: { label: '税后金额' },
    remark: { label: '商品备注', hint: '备注' },
  },
  copies: 'line',
  total: '合计：',
  checks: [],
}
