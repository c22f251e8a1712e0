/*
 * Words the lines of a sale's cart: the short notes in the cart, the facts beside the form, the
 * warning about low prices and the labels of the fields. The texts are built from the line on each
 * call, and code and stock are told through the same two helpers in both places.
 */
import { count as figure, money, year } from '@/common/values/filters'
import { toNumber } from '@/common/values/numbers'
import { withTax } from '@/documents/cart/notes'
import type { CartTraits } from '@/documents/cart/traits'
import { isOrdinary, wholeUnits, type Line } from '@/documents/line'
import { priceNames } from '@/documents/prices'

/**
 * An empty SKU code gives way to the product code as well, not just a missing one.
 */
const codeOf = ({ skuCode, productCode }: Line) => skuCode || productCode
const stockOf = (line: Line) => `${figure(wholeUnits(line.avalidCount, line))}${line.unitName}`

export const cart: CartTraits = {
  name: line => line.productName,
  // The location appears only where locations are in use, with "--" for a line that has none.
  notes(line, amounts, hasLocations) {
    const { specification, unitName, price, count, locationCode } = line
    const facts = [
      codeOf(line),
      specification && `规格\u00a0${specification}`,
      `库存\u00a0${stockOf(line)}`,
      hasLocations && `库位\u00a0${locationCode ?? '--'}`,
    ]
    return [facts.filter(Boolean).join('　'), `${money(price)} * ${count}${unitName}${withTax(amounts)}`]
  },
  // Gifts and combos are meant to cost less.
  warns: line => isOrdinary(line) && toNumber(line.price) < toNumber(line.lowerPrice) && '低于最低售价',
  // The price told depends on where it came from: the last price comes with its date, another
  // named price shows fullPrice under that name, and a line without a source shows its present
  // price as "出售单价".
  facts(line) {
    const { priceFrom, fullPrice, price, lastPrice, lastPriceTime } = line
    const isLast = priceFrom === 'lastPrice'
    const since = isLast ? `　${year(lastPriceTime)}` : ''
    const told = isLast ? lastPrice : priceFrom ? fullPrice : price
    return [
      line.specification && `规格 ${line.specification}`,
      `编号 ${codeOf(line)}　库存 ${stockOf(line)}`,
      `${priceFrom ? priceNames[priceFrom] : '出售单价'} ￥${money(told)}/${line.unitName}${since}`,
    ]
  },
  fields: {
    price: { label: '单价', hint: '填单价' },
    count: { label: '出售量', hint: '填出售量' },
    amt: { label: '合计额', hint: '填出售单价' },
    taxRate: { label: '税率(%)', hint: '填税率' },
    realAmt: { label: '税后合计' },
    remark: { label: '备注', hint: '填备注' },
  },
  copies: 'gift',
  prices: ['lastPrice', 'pfPrice', 'salePrice', 'lowerPrice', 'vipPfPrice', 'vipSalePrice'],
  lineDiscount: true,
  total: '计:',
}
