import { toNumber, type Numeric } from '@/common/values/numbers'
import { newLine, type Line } from '../line'
import { discountIn, hasDiscount, priceFromAmount } from '../money'

/** A typed price holds for whoever the customer is. Where the line has a discount, that comes off it. */
export function setPrice(line: Line, price: Numeric): void {
  line.decided = { typed: price }
}

/**
 * The price follows from an amount: 10 for 3 pieces is 3.33 each, which makes 9.99. One that was too high for a moment
 * leaves no full price behind, unless a discount was typed on that.
 */
export function setAmt(line: Line, amt: Numeric): void {
  const price = amt === '' ? null : priceFromAmount(amt, line.count)
  if (price === null) return
  const { decided } = line
  if (decided && 'before' in decided && !line.discount) line.decided = decided.before ?? null
  const { discount, fullPrice } = line
  // More than the full price is a new one, and no discount.
  const isCut = hasDiscount(line) && price < toNumber(fullPrice)
  const by = discount?.by ?? 'rate'
  line.discount = isCut ? { by, value: discountIn(by, { price, fullPrice }) } : null
  // The amount stays, also for the next customer.
  line.decided = isCut ? { typed: fullPrice } : { typed: price, before: line.decided }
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
  return newLine({ ...goods, giftFlag: 1, discount: null })
}
