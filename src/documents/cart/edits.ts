import { decimal, round, toNumber, type Numeric } from '@/common/values/numbers'
import type { LineDiscount } from '../../../rules/lineCost'
import { newLine, type Line } from '../line'
import { priceFromAmount } from '../money'

/** Every line has a discount while the company gives them by line; at first all of the price is paid. */
export const noDiscount = (by: LineDiscount['by'] = 'rate'): LineDiscount => ({
  by,
  value: by === 'rate' ? 100 : 0,
})

/** A typed price holds for whoever the customer is. Where the line has a discount, that comes off it. */
export function setPrice(line: Line, price: Numeric): void {
  line.decided = { typed: price }
}

/** The price follows from an amount: 10 for 3 pieces is 3.33 each, which makes 9.99. */
export function setAmt(line: Line, amt: Numeric): void {
  const price = amt === '' ? null : priceFromAmount(amt, line.count)
  if (price === null) return
  const { discount, fullPrice } = line
  // More than the full price is a new one, and no discount.
  if (!discount || toNumber(fullPrice) <= price) {
    if (discount) line.discount = noDiscount(discount.by)
    return setPrice(line, price)
  }
  // It stays what was agreed on, whatever else the goods would cost with a discount, or cost the next customer.
  setPrice(line, fullPrice)
  const full = decimal(fullPrice)
  const value = discount.by === 'amount' ? full.minus(price) : decimal(price).times(100).div(full)
  const take = (decimals: number) => (line.discount = { ...discount, value: round(value, decimals) })
  take(2)
  // Of a high price, a rate with two decimals misses the cent.
  if (toNumber(line.price) !== price) take(6)
}

/**
 * The same goods once more, as a gift or at the same price; batch and serial numbers are its own. A gift delivers nothing
 * of what was ordered.
 */
export function copyOf(line: Line, as: 'gift' | 'line'): Line {
  const validDayNum = line.batch?.validDayNum ?? line.validDayNum
  const copy = { ...line, batch: null, serials: null, validDayNum }
  if (as === 'line') return newLine(copy)
  const { sends: _order, most: _open, ...goods } = copy
  return newLine({ ...goods, giftFlag: 1, discount: line.discount && { by: 'rate', value: 0 } })
}
