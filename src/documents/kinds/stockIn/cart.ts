import { goodsTitle } from '@/common/trade/specifications'
import { money } from '@/common/values/filters'
import type { CartTraits } from '@/documents/cart/traits'
import { serialsFit } from '@/documents/checks'

export const cart: CartTraits = {
  name: goodsTitle,
  notes({ avalidCount, unitName, price, count, locationCode }, { amt }, hasLocations) {
    const place = hasLocations ? `　库位：${locationCode ?? '无库位'}` : ''
    return [
      `剩余库存：${money(avalidCount)}/${unitName}${place}`,
      `￥${money(price)} * ${count}/${unitName} = ${money(amt)}`,
    ]
  },
  facts: ({ price, avalidCount, unitName }) => [
    `${money(price)}/进货价`,
    `库存:${money(avalidCount)}/${unitName}`,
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
