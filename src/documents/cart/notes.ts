import { money } from '@/common/values/filters'
import type { Line } from '../line'
import type { LineAmounts } from '../money'

/** How a line comes to its amount: "￥10.00 * 3/箱 + 3.9 = 33.90". */
export const pricedNote = ({ price, count, unitName }: Line, { taxAmt, realAmt }: LineAmounts) =>
  `￥${money(price)} * ${count}/${unitName}${taxAmt ? ` + ${taxAmt}` : ''} = ${money(realAmt)}`
