import { decimal, fixed, product, round, sum, toNumber, type Numeric } from '@/common/values/numbers'
import type { LineDiscount } from '../../rules/lineCost'
import type { Line } from './line'

/** The amounts of one line; `realAmt` is with tax. */
export interface LineAmounts {
  amt: number
  taxRate: number
  taxAmt: number
  realAmt: number
}

export function lineAmounts({
  count,
  price,
  taxRate,
}: Pick<Line, 'count' | 'price' | 'taxRate'>): LineAmounts {
  const amt = product(count, price)
  const taxAmt = product(amt, taxRate, '%')
  return { amt, taxRate: toNumber(taxRate), taxAmt, realAmt: sum([amt, taxAmt]) }
}

/** The goods total without tax and with it, and all counts added up whatever their units. */
export function totals(lines: Line[]) {
  const amounts = lines.map(lineAmounts)
  return {
    amt: sum(amounts.map(({ amt }) => amt)),
    realAmt: sum(amounts.map(({ realAmt }) => realAmt)),
    count: sum(lines.map(({ count }) => count)),
  }
}

/** Where the company gives discounts by line, each has one. */
export const hasDiscount = ({ doc }: Line) => !!doc?.terms.hasDiscounts

/** What the discount of a line takes off each unit. */
export const takenOff = (line: Line) => (hasDiscount(line) ? difference(line.fullPrice, line.price) : null)

/** What was taken off a price, as a rate in percent or as an amount: 90 of 100 is 90, or 10. */
export function discountIn(by: LineDiscount['by'], { price, fullPrice }: Pick<Line, 'price' | 'fullPrice'>) {
  if (by === 'amount') return difference(fullPrice, price)
  if (!toNumber(fullPrice)) return 100
  const rate = decimal(price).times(100).div(decimal(fullPrice))
  // Of a high price, a rate with two decimals misses the cent.
  return product(fullPrice, round(rate), '%') === price ? round(rate) : round(rate, 6)
}

/** The price that makes an amount of a count; nothing for a count of 0. */
export const priceFromAmount = (amount: Numeric, count: Numeric) =>
  toNumber(count) ? round(decimal(amount).div(decimal(count))) : null

/**
 * The discount on the whole bill: the user types a rate or an amount, and the other one follows, also when the goods
 * change later. A rate of 90 means 90 % are paid.
 */
export interface BillDiscount {
  typed: 'discountRate' | 'discountAmt'
  discountRate: Numeric
  discountAmt: Numeric
}

const between = (value: Numeric, most: number) => Math.min(Math.max(toNumber(value), 0), most)

/** Nobody pays more for a discount, or gets money back for it; an emptied field gives none. */
export function billDiscount(goodsAmt: number, { typed, discountRate, discountAmt }: BillDiscount) {
  if (typed === 'discountRate') {
    const rate = discountRate === '' ? 100 : between(discountRate, 100)
    const cut = decimal(goodsAmt)
      .times(decimal(100).minus(decimal(rate)))
      .div(100)
    return { discountRate: rate, discountAmt: fixed(cut) }
  }
  const cut = between(discountAmt, goodsAmt)
  const paid = decimal(goodsAmt).minus(decimal(cut)).times(100)
  return { discountRate: goodsAmt ? fixed(paid.div(goodsAmt)) : '100.00', discountAmt: cut }
}

interface Settlement {
  goodsAmt: number
  discountAmt?: Numeric
  otherFee?: Numeric
  /** A deposit that this bill uses up. */
  depositAmt?: Numeric
}

/** What is due: goods less the discount, with the fee, less the deposit. */
export function settlement({ goodsAmt, discountAmt, otherFee, depositAmt }: Settlement) {
  const discounted = round(decimal(goodsAmt).minus(decimal(discountAmt)))
  return { discounted, due: round(decimal(discounted).plus(decimal(otherFee)).minus(decimal(depositAmt))) }
}

export const difference = (due: Numeric, paid: Numeric) => round(decimal(due).minus(decimal(paid)))
