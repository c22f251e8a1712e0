import { getBranchInfo } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import { isWalkIn, type AnyPartner } from '@/common/trade/partners'
import { decimal, round, toNumber, type Numeric } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import type { OpenDocument } from './document'
import type { DocumentKind } from './kind'
import { isOrdinary, type Line, type Prices } from './line'
import { discounted, takenOff } from './money'

/** The prices that a line of a sale can take over, as users call them. */
export const priceNames = {
  lastPrice: '上次售价',
  pfPrice: '批发价',
  salePrice: '零售价',
  lowerPrice: '最低售价',
  vipPfPrice: '会员批发价',
  vipSalePrice: '会员零售价',
}
export type PriceName = keyof typeof priceNames

/**
 * The form of a document without prices still tells what its goods are worth, to those who may see purchase prices.
 */
export const showsWorth = ({ names, startPrice }: DocumentKind) =>
  !!names.price || (!!startPrice && getBranchInfo().pricePerm.buyPermission)

const otherSalePrice: Partial<Record<keyof Prices, keyof Prices>> = {
  pfPrice: 'salePrice',
  salePrice: 'pfPrice',
}

/**
 * Which of its prices goods begin with on a new line. A shop that enters only one selling price sells at that one,
 * wholesale or retail: goods are not given away for a field that was left empty.
 */
export function startPriceName(prices: Prices, doc: OpenDocument): keyof Prices | null {
  const name = doc.kind.startPrice?.(doc)
  if (!name) return null
  const other = otherSalePrice[name]
  return other && !toNumber(prices[name]) && toNumber(prices[other]) ? other : name
}

/** Goods with what they cost on a new line of the document. */
export function startPrice(prices: Prices, doc: OpenDocument) {
  const priceFrom = startPriceName(prices, doc)
  return { ...prices, price: priceFrom ? toNumber(prices[priceFrom]) : 0, priceFrom }
}

const memberPrice = (price: Numeric, percent: Numeric) =>
  round(decimal(price).times(decimal(percent)).div(100))

/** What a line would cost at one of its prices; member prices follow the customer's grade. */
export function priceOf(line: Line, name: PriceName | keyof Prices, custom: AnyPartner | null): number {
  if (name === 'vipPfPrice') return memberPrice(line.pfPrice, custom?.pfPrecent)
  if (name === 'vipSalePrice') return memberPrice(line.salePrice, custom?.precent)
  return toNumber(line[name])
}

/** Out of these prices, those that the user may see and the customer can have. */
export function offeredPrices(names: PriceName[], custom: AnyPartner | null): PriceName[] {
  const { pfPermission, salePermission, lowerPermission } = getBranchInfo().pricePerm
  const isMember = custom?.gradeStatus === 0
  const offered = {
    lastPrice: !isWalkIn(custom),
    pfPrice: pfPermission,
    salePrice: salePermission,
    lowerPrice: lowerPermission,
    vipPfPrice: isMember && pfPermission,
    vipSalePrice: isMember && salePermission,
  }
  return names.filter(name => offered[name])
}

/** The line costs this from now on; where it has a discount of its own, that is taken off the new price. */
export function reprice(line: Line, price: Numeric, priceFrom: Line['priceFrom'] = null): void {
  if (line.discount) line.discount = { ...line.discount, base: price }
  Object.assign(line, { price: line.discount ? discounted(line.discount) : price, priceFrom })
}

export const takePrice = (line: Line, name: PriceName | keyof Prices, custom: AnyPartner | null) =>
  reprice(line, priceOf(line, name, custom), name)

/** A line that was worked on by hand no longer has "the wholesale price", unless all its prices are one and the same. */
export function forgetSource(line: Line): void {
  const { price, pfPrice, salePrice, lowerPrice, lastPrice } = line
  const prices = [pfPrice, salePrice, lowerPrice, lastPrice]
  if (lastPrice === null || prices.some(other => toNumber(other) !== toNumber(price))) line.priceFrom = null
}

/** The test before a user changes a unit price; he is told when he may not. */
export function mayChangePrices(refusal = '无修改价格权限！'): boolean {
  const { isProhibitPrice } = getBranchInfo()
  if (isProhibitPrice) toast(refusal)
  return !isProhibitPrice
}

/** What the user chose by name stays so: another customer has a price of that name, too. */
export function choosePrice(line: Line, name: PriceName, custom: AnyPartner | null): void {
  takePrice(line, name, custom)
  line.follows = name
}

/** New lines begin with what the customer paid last, unless the company or the kind has that price only on offer. */
const beginsWithLast = ({ kind }: OpenDocument) =>
  kind.refunds ? getBranchInfo().isProhibitPrice : !kind.cart.offersLastPrice && !isOn('KeepsListPrice')

/**
 * Which of its prices the line costs the document's customer; where he has none of the name that was chosen, the one that
 * new lines begin with. Null: it keeps its price, as somebody typed, discounted, gave or agreed on it.
 */
export function priceFor(line: Line, doc: OpenDocument): PriceName | keyof Prices | null {
  const { follows } = line
  if (!follows || !isOrdinary(line) || takenOff(line)) return null
  const { partner, kind } = doc
  const has = (name: PriceName) =>
    // What was sold for nothing is given back for nothing.
    (kind.refunds && name === 'lastPrice' && line.lastPrice !== null) ||
    (priceOf(line, name, partner) !== 0 && offeredPrices([name], partner).length > 0)
  if (follows !== 'start' && has(follows)) return follows
  return beginsWithLast(doc) && has('lastPrice') ? 'lastPrice' : startPriceName(line, doc)
}

const customerPrices: Line['priceFrom'][] = ['lastPrice', 'vipPfPrice', 'vipSalePrice']

/** What the former customer paid, or had a right to, is no longer told of a line: its price is to be found for another one. */
export function forgetCustomer(line: Line): void {
  Object.assign(line, { lastPrice: null, lastPriceTime: null, isPriced: false })
  if (customerPrices.includes(line.priceFrom)) line.priceFrom = null
}
