import { toNumber, type Numeric } from '@/common/values/numbers'
import { lineCost, type LineDiscount } from '../../../rules/lineCost'
import { newLine, type Line } from '../line'
import { difference, priceFromAmount, rateOf } from '../money'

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
  const { discount } = line
  if (!discount) return setPrice(line, price)
  // What a discount comes off, which is not always what the goods cost without one.
  const { fullPrice } = lineCost({ ...line, discount: { by: 'rate', value: 0 } }, line.doc?.terms ?? {})
  // More than that is a new price, and no discount.
  if (toNumber(fullPrice) <= price) {
    line.discount = noDiscount(discount.by)
    return setPrice(line, price)
  }
  const value = discount.by === 'amount' ? difference(fullPrice, price) : rateOf(price, fullPrice)
  line.discount = { ...discount, value }
  // The amount stays, also for the next customer.
  setPrice(line, fullPrice)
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
