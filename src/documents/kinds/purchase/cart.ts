import { goodsTitle } from '@/common/trade/specifications'
import { number } from '@/common/values/filters'
import type { CartTraits } from '@/documents/cart/traits'
import { serialsFit } from '@/documents/checks'
import { pricedNote, stockNote } from '@/documents/cart/notes'

export const cart: CartTraits = {
  name: goodsTitle,
  notes: (line, amounts, hasLocations) => [stockNote(line, hasLocations), pricedNote(line, amounts)],
  facts: ({ productCode, avalidCount, unitName }) => [
    productCode,
    `剩余库存：${number(avalidCount)}/${unitName}`,
  ],
  fields: {
    price: { label: '进货单价', hint: '请填写进货单价' },
    count: { label: '进货数量' },
    amt: { label: '商品金额' },
    taxRate: { label: '税率(%)', hint: '请填写税率' },
    realAmt: { label: '税后金额' },
    remark: { label: '商品备注', hint: '备注' },
  },
  copies: 'line',
  batchTitle: '填写批次',
  dateNamesBatch: true,
  total: '合计：',
  checks: [serialsFit],
}
