import { getBranchInfo } from '@/common/session/scope'
import { isWalkIn, type AnyPartner } from '@/common/trade/partners'
import type { Numeric } from '@/common/values/numbers'
import { toast } from '@/shell/feedback'
import { beginning, priceNamed, type PriceName } from '../../rules/lineCost'
import type { OpenDocument } from './document'
import type { DocumentKind } from './kind'
import type { Prices } from './line'

/** The prices that a line can have, as users call them. */
export const priceNames: Record<PriceName, string> = {
  lastPrice: '上次售价',
  pfPrice: '批发价',
  salePrice: '零售价',
  lowerPrice: '最低售价',
  buyPrice: '进货价',
  vipPfPrice: '会员批发价',
  vipSalePrice: '会员零售价',
}

/**
 * The form of a document without prices still tells what its goods are worth, to those who may see purchase prices.
 */
export const showsWorth = ({ names, startPrice }: DocumentKind) =>
  !!names.price || (!!startPrice && getBranchInfo().pricePerm.buyPermission)

/** What a unit of goods costs the customer of a document at first; nothing where that has no prices, or hides them. */
export function firstPrice(prices: Prices & Partial<Record<PriceName, Numeric>>, { terms }: OpenDocument) {
  const name = beginning(prices, terms)
  return name && prices[name] !== null ? priceNamed(prices, name, terms.customer) : null
}

/** Out of these prices, those that the user may see and the customer can have. */
export function offeredPrices(names: PriceName[], custom: AnyPartner | null): PriceName[] {
  const { pfPermission, salePermission, lowerPermission, buyPermission } = getBranchInfo().pricePerm
  const isMember = custom?.gradeStatus === 0
  const offered = {
    lastPrice: !isWalkIn(custom),
    pfPrice: pfPermission,
    salePrice: salePermission,
    lowerPrice: lowerPermission,
    buyPrice: buyPermission,
    vipPfPrice: isMember && pfPermission,
    vipSalePrice: isMember && salePermission,
  }
  return names.filter(name => offered[name])
}

/** The test before a user changes a unit price; he is told when he may not. */
export function mayChangePrices(refusal = '无修改价格权限！'): boolean {
  const { isProhibitPrice } = getBranchInfo()
  if (isProhibitPrice) toast(refusal)
  return !isProhibitPrice
}
