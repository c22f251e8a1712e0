import Big from 'big.js'
import { decimal, sum, type Numeric } from '@/common/values/numbers'

/** A step of a combo: so many goods bought earn one round of its gifts. */
interface GiftTier {
  /** Goods bought. */
  numCount: Numeric
  /** Goods that earn one round; 0 while the step's amount is not reached. */
  giftCount: Numeric
  giftProductList: { giftCount: Numeric }[]
}

/** How many of one gift the goods bought earn: only whole rounds count. */
export function giftAllowance(tier: GiftTier, gift: { giftCount: Numeric }): number {
  const round = decimal(tier.giftCount)
  if (round.eq(0)) return 0
  const rounds = decimal(tier.numCount).div(round).round(0, Big.roundDown)
  return rounds.times(decimal(gift.giftCount)).toNumber()
}

/** The tier that gives most, for combos that give only one; the first on a tie, -1 when none gives anything. */
export function findMaxValueIndex(tiers: GiftTier[]): number {
  const totals = tiers.map(tier => sum(tier.giftProductList.map(gift => giftAllowance(tier, gift))))
  const most = Math.max(0, ...totals)
  return most > 0 ? totals.indexOf(most) : -1
}
