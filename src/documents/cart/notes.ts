import { money } from '@/common/values/filters'
import { stockText, type Line } from '../line'
import type { LineAmounts } from '../money'

/** What a line comes to with its tax, if there is any: " + 3.90 = 33.90". */
export const withTax = ({ taxAmt, realAmt }: LineAmounts) =>
  `${taxAmt ? ` + ${money(taxAmt)}` : ''} = ${money(realAmt)}`

/** How a line comes to its amount: "￥10.00 * 3/箱 + 3.90 = 33.90". */
export const pricedNote = ({ price, count, unitName }: Line, amounts: LineAmounts) =>
  `￥${money(price)} * ${count}/${unitName}${withTax(amounts)}`

/** What is there of the goods, and where they lie if the company keeps places. */
export const stockNote = (line: Line, hasLocations: boolean, caption = '剩余库存') =>
  `${caption}：${stockText(line)}${hasLocations ? `　库位：${line.locationCode ?? '无库位'}` : ''}`

export const priceAndStock = (line: Line) => [`${money(line.price)}/单价`, `库存:${stockText(line)}`]
