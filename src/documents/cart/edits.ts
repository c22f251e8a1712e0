import { decimal, round, type Numeric } from '@/common/values/numbers'
import { newLine, type Line, type LineDiscount } from '../line'
import { discounted, priceFromAmount } from '../money'
import { forgetSource } from '../prices'

/** Every line has a discount while the company gives them by line; at first all of the price is paid. */
export const noDiscount = (price: Numeric): LineDiscount => ({ base: price, value: 100, by: 'rate' })

/**
 * Changes part of a line's discount, and its price with it. An emptied field leaves the price alone. Between rate and
 * amount the number stays and is read anew: 90 % becomes 90 yuan off.
 */
export function setDiscount(line: Line, change: Partial<LineDiscount>): void {
  const discount = { ...line.discount!, ...change }
  line.discount = discount
  // Another price before the discount is none of those that the goods have.
  if (change.base !== undefined) Object.assign(line, { priceFrom: null, follows: null })
  if (discount.base !== '' && discount.value !== '') line.price = discounted(discount)
}

/** The discount that makes a price; where nothing was asked before it, no rate can tell. */
function discountFor(price: number, discount: LineDiscount): LineDiscount {
  const base = decimal(discount.base)
  // More than the list price is a new list price, and no discount.
  if (base.gt(0) && base.lt(price))
    return { ...discount, base: price, value: discount.by === 'rate' ? 100 : 0 }
  if (discount.by === 'amount') return { ...discount, value: round(base.minus(price)) }
  return base.eq(0) ? discount : { ...discount, value: round(decimal(price).times(100).div(base)) }
}

/** A typed price holds for whoever the customer is. */
export function setPrice(line: Line, price: Numeric): void {
  Object.assign(line, { price, follows: null })
  forgetSource(line)
}

/** The price follows from an amount: 10 for 3 pieces is 3.33 each, which makes 9.99. */
export function setAmt(line: Line, amt: Numeric): void {
  const price = amt === '' ? null : priceFromAmount(amt, line.count)
  if (price === null) return
  if (line.discount) line.discount = discountFor(price, line.discount)
  setPrice(line, price)
}

/**
 * The same goods once more, as a gift or at the same price; batch and serial numbers are its own. A gift delivers nothing
 * of what was ordered.
 */
export function copyOf(line: Line, as: 'gift' | 'line'): Line {
  const validDayNum = line.batch?.validDayNum ?? line.validDayNum
  const copy = newLine({ ...line, batch: null, serials: null, validDayNum })
  if (as === 'line') return copy
  const { sends: _order, most: _open, ...goods } = copy
  const discount = line.discount && { ...line.discount, value: 0 }
  return { ...goods, giftFlag: 1, price: 0, priceFrom: null, discount }
}
