/**
 * What does a line cost? The app asks while a bill is written, and the service before it refuses a seller who may not
 * change prices. So this knows neither of them: prices are yuan, rates are percent.
 */

/**
 * What a field may hold where a figure is meant; one that was emptied stays empty, and counts as 0. Sizes at different
 * prices have "10~20" together, of which the first one counts.
 */
type Figure = number | string | null | undefined

/** The prices that the shop has set for goods: retail, wholesale, the lowest to sell at, and what it buys them for. */
export type ListPrice = 'salePrice' | 'pfPrice' | 'lowerPrice' | 'buyPrice'
/** A price that a line can have by name: also what the customer paid last, and what he pays as a member. */
export type PriceName = ListPrice | 'lastPrice' | 'vipPfPrice' | 'vipSalePrice'

/**
 * What somebody said that a line costs: a price that he typed or chose by name, or that was agreed on before. A price that
 * came from an amount keeps what was said `before` it.
 */
export type Decision =
  { typed: Figure; before?: Decision | null } | { name: PriceName } | { agreed: Figure; takenOff?: Figure }

/** A discount on one line: a rate in percent (85 = 85 % are paid), or an amount off each unit. */
export interface LineDiscount {
  value: Figure
  by: 'rate' | 'amount'
}

type Prices = Record<ListPrice, Figure> & { lastPrice?: Figure }

/** All that is known of a line, and what was decided on it. */
export interface KnownLine extends Record<ListPrice, Figure> {
  productId: string
  skuId: string
  unitId: string | null
  count: Figure
  /** What this customer paid last, or what was paid for the goods that go back; null where nobody knows. */
  lastPrice: Figure
  /** What its own discount had taken off each unit then. */
  lastDiscount?: Figure
  /** The tax with which goods came that go back. */
  lastTaxRate?: Figure
  decided: Decision | null
  decidedTax: Figure
  /** As somebody typed it; null while it is the one that the price comes with. */
  discount: LineDiscount | null
  /** Given away, or sold in a combo at the price of that. */
  giftFlag: number
  combo: unknown
}

/** A customer's percentages of retail and wholesale prices; they hold while his grade is in use (0). */
type Member = Record<'gradeStatus' | 'precent' | 'pfPrecent', Figure>

/** What all lines of a bill have in common. */
export interface Terms {
  /** The list price that they begin with; without one they are worth nothing. */
  begins?: ListPrice | null
  taxRate?: Figure
  customer?: Member | null
  /** They take over what the customer paid last. */
  takesLast?: boolean
  /** Each line has a discount of its own. */
  hasDiscounts?: boolean
  /** What was agreed on before was agreed on with somebody else. */
  isForAnother?: boolean
  /** Their goods go back to where they came from. */
  goesBack?: boolean
  /** Of an exchange: what comes back, and what goes out for it. */
  swap?: { back: KnownLine[]; out: KnownLine[]; terms: Terms }
}

export interface Cost {
  /** What one unit costs, and before the line's own discount. */
  price: Figure
  fullPrice: Figure
  /** Which of its prices that is; null where it is none of them. */
  priceFrom: PriceName | null
  taxRate: Figure
}

const number = (figure: Figure) => Number(String(figure ?? '').split('~')[0]) || 0
/** In whole parts of 1/10000, which add up exactly. */
const parts = (figure: Figure) => Math.round(number(figure) * 1e4)
/** Rounded to the cent, half a cent up: 1.005 is 1.01. */
const cents = (amount: number) => Math.round(Math.round(amount * 1e6) / 1e4) / 100
const total = (lines: KnownLine[]) => lines.reduce((sum, { count }) => sum + parts(count), 0)

/** What a member pays is a percentage: under 10 it is 九折 typed as 9, and gives no price. */
export const isPercentage = (percent: Figure) => number(percent) >= 10

const share = (price: Figure, percent: Figure) =>
  !isPercentage(percent) ? 0 : cents((number(price) * number(percent)) / 100)

/** What goods cost at one of their prices; 0 where they have none of that name. */
export function priceNamed(line: Prices, name: PriceName, customer?: Member | null): number {
  const member = customer?.gradeStatus === 0 ? customer : null
  if (name === 'vipPfPrice') return share(line.pfPrice, member?.pfPrecent)
  if (name === 'vipSalePrice') return share(line.salePrice, member?.precent)
  return number(line[name])
}

const otherPrice: Partial<Record<ListPrice, ListPrice>> = { pfPrice: 'salePrice', salePrice: 'pfPrice' }
const memberPrice: Partial<Record<ListPrice, PriceName>> = {
  pfPrice: 'vipPfPrice',
  salePrice: 'vipSalePrice',
}

/**
 * The list price that goods begin with. A shop that enters only one selling price sells at that one, wholesale or
 * retail: goods are not given away for a field that was left empty.
 */
function listPriceName(prices: Record<ListPrice, Figure>, begins: ListPrice): ListPrice {
  const other = otherPrice[begins]
  return other && !number(prices[begins]) && number(prices[other]) ? other : begins
}

/**
 * The price with which a new line begins. Goods go back at what was paid for them. Otherwise it is what the customer
 * paid last; but a member pays no more than his part of the list price.
 */
export function beginning(line: Prices, { begins, customer, takesLast, goesBack }: Terms): PriceName | null {
  if (!begins) return null
  const list = listPriceName(line, begins)
  if (goesBack) return (line.lastPrice ?? null) === null ? list : 'lastPrice'
  const member = memberPrice[list]
  const ofMember = member ? priceNamed(line, member, customer) : 0
  const last = takesLast ? number(line.lastPrice) : 0
  if (last && (!ofMember || last < ofMember)) return 'lastPrice'
  return ofMember ? member! : list
}

const isOrdinary = ({ giftFlag, combo }: KnownLine) => !giftFlag && !combo

/** The same goods, or others of their sizes and colours that cost as much, in the same unit. */
const areAlike = (one: KnownLine, other: KnownLine) =>
  isOrdinary(one) &&
  isOrdinary(other) &&
  one.productId === other.productId &&
  one.unitId === other.unitId &&
  (one.skuId === other.skuId ||
    (['salePrice', 'pfPrice'] as const).every(name => parts(one[name]) === parts(other[name])))

/**
 * What comes back costs what the same goods go out at, so that an even swap costs nothing; but where more of them come
 * back than go out, all go back as on a return. What somebody typed on the other side counts there alone.
 */
function swapped(line: KnownLine, { swap }: Terms): Omit<Cost, 'fullPrice'> | null {
  const out = swap?.out.filter(other => areAlike(line, other)) ?? []
  const count = total(out)
  if (!count || total(swap!.back.filter(other => areAlike(line, other))) > count) return null
  const costs = out.map(({ decided, ...goods }) => {
    const named = decided && 'name' in decided ? decided : null
    return lineCost({ ...goods, decided: named, decidedTax: null, discount: null }, swap!.terms)
  })
  const amount = costs.reduce((sum, { price }, i) => sum + number(price) * parts(out[i]!.count), 0)
  const { priceFrom, taxRate } = costs[0]!
  return { price: parts(amount / count) / 1e4, priceFrom, taxRate }
}

/** A typed price is none of those that the goods have, unless these are one and the same. */
const isEveryPrice = (price: Figure, { pfPrice, salePrice, lowerPrice, lastPrice }: KnownLine) =>
  lastPrice !== null &&
  [pfPrice, salePrice, lowerPrice, lastPrice].every(other => parts(other) === parts(price))

/** What is left of a price, which is never less than nothing. No discount adds to it; an emptied one takes nothing off. */
function discounted(price: Figure, { value, by }: LineDiscount): Figure {
  if (value === '' || (by === 'rate' ? number(value) >= 100 : number(value) <= 0)) return price
  const left = by === 'rate' ? (number(price) * number(value)) / 100 : number(price) - number(value)
  return Math.min(Math.max(cents(left), 0), number(price))
}

/**
 * What one unit of a line costs and how it is taxed, by all that is known and decided, on a bill with these terms. What a
 * customer paid last brings its own discount along, and a typed one takes the place of that: who gets 九折 of 100 each
 * time pays 90 and 90, not 90 and 81.
 */
export function lineCost(line: KnownLine, terms: Terms): Cost {
  const { decided, decidedTax, discount, giftFlag, combo } = line
  const swap = swapped(line, terms)
  const taxRate = decidedTax ?? swap?.taxRate ?? line.lastTaxRate ?? terms.taxRate ?? 0
  const cost = (fullPrice: Figure, priceFrom: PriceName | null, price = fullPrice): Cost => ({
    price: giftFlag ? 0 : discount ? discounted(fullPrice, discount) : price,
    fullPrice,
    priceFrom: giftFlag ? null : priceFrom,
    taxRate,
  })
  /** What a price was before its discount, where lines have any. */
  const before = (price: Figure, takenOff: Figure) =>
    terms.hasDiscounts ? (parts(price) + parts(takenOff)) / 1e4 : price
  const begins = beginning(line, terms)
  if (decided && 'typed' in decided)
    return cost(decided.typed, isEveryPrice(decided.typed, line) ? begins : null)
  if (decided && 'agreed' in decided && (!terms.isForAnother || combo)) {
    const list = terms.begins && listPriceName(line, terms.begins)
    const full = before(decided.agreed, decided.takenOff)
    return cost(full, list && parts(line[list]) === parts(full) ? list : null, decided.agreed)
  }
  if (swap) return cost(swap.price, swap.priceFrom)
  // Another customer has a price of that name, too, or else begins as on any bill.
  const hasNamed = decided && 'name' in decided && priceNamed(line, decided.name, terms.customer)
  const name = hasNamed ? decided.name : begins
  const price = name ? priceNamed(line, name, terms.customer) : 0
  return cost(name === 'lastPrice' ? before(price, line.lastDiscount) : price, name, price)
}
