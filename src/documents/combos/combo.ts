import { groupBy } from '@/common/values/lists'
import { decimal, sum, toNumber, type Numeric } from '@/common/values/numbers'
import type { Line } from '../line'
import { totals } from '../money'

/** Goods of a combo, or a gift of one of its tiers. Of goods with specifications any may be taken. */
export interface ComboPart {
  /** The tier that gives it; goods have none. */
  giftId?: string | null
  productId: string
  skuId: string
  productName: string
  productUnitId: string
  unitName: string
  comboPrice: Numeric
  remark: string | null
}
interface ComboGoods extends ComboPart {
  /** The least that has to be taken. */
  comboCount: Numeric
}
interface ComboGift extends ComboPart {
  /** So many are given each time. */
  giftCount: Numeric
}

/** Goods sold together at prices of their own; whoever takes enough of them gets gifts. */
export interface Combo {
  comboId: string
  name: string
  /** Gifts are earned 1 by the count of goods, 2 by their amount before tax. */
  giftType: number
  /** 1: only the tier that gives most, 2: every one that is reached. */
  giftRule: number
  productList: ComboGoods[]
  giftList: { giftId: string; giftCount: Numeric; giftAmount: Numeric }[] | null
  giftProductList: ComboGift[] | null
}

const isGoods = ({ combo }: Line) => !combo!.giftId

/** The lines that stand for these goods or this gift, whatever their specification. */
export const linesOf = (parts: Line[], row: ComboPart) =>
  parts.filter(
    ({ productId, unitId, combo }) =>
      productId === row.productId && unitId === row.productUnitId && combo!.giftId === (row.giftId ?? null),
  )

export const countOf = (parts: Line[], row: ComboPart) => sum(linesOf(parts, row).map(({ count }) => count))

/** The tiers of a combo: which of them the goods taken so far have reached, and how many of each gift that gives. */
export function giftTiers({ giftType, giftRule, giftList, giftProductList }: Combo, parts: Line[]) {
  const goods = totals(parts.filter(isGoods))
  const tiers = (giftList ?? []).map(tier => {
    const { giftId, giftCount, giftAmount } = tier
    const [has, needs] = giftType === 2 ? [goods.amt, giftAmount] : [goods.count, giftCount]
    const reached = toNumber(needs) > 0 ? Math.trunc(decimal(has).div(decimal(needs)).toNumber()) : 0
    // An amount earns its gifts once, a count each time.
    const times = giftType === 2 ? Math.min(reached, 1) : reached
    const gifts = (giftProductList ?? [])
      .filter(gift => gift.giftId === giftId)
      .map(gift => ({ ...gift, most: decimal(gift.giftCount).times(times).toNumber() }))
    return { ...tier, needs, gifts, given: sum(gifts.map(({ most }) => most)) }
  })
  const most = Math.max(...tiers.map(({ given }) => given))
  const best = tiers.find(({ given }) => given === most)
  return tiers.map(({ given, ...tier }) => ({
    ...tier,
    isReached: given > 0 && (giftRule === 2 || tier.giftId === best!.giftId),
  }))
}

const earnedGifts = (combo: Combo, parts: Line[]) =>
  giftTiers(combo, parts).flatMap(tier => (tier.isReached ? tier.gifts : []))

/**
 * What the combo brings into the document. Gifts of a tier that gives nothing at the moment wait on the page: with a few
 * more goods they may count again.
 */
export const givenParts = (combo: Combo, parts: Line[]) =>
  [...combo.productList, ...earnedGifts(combo, parts)].flatMap(row => linesOf(parts, row))

export const isGoodsShort = ({ productList }: Combo, parts: Line[]) =>
  productList.some(row => countOf(parts, row) < toNumber(row.comboCount))

/** All gifts that were earned have to be taken, and no more. */
export const isGiftMissing = (combo: Combo, parts: Line[]) =>
  earnedGifts(combo, parts).some(gift => countOf(parts, gift) !== gift.most)

/** Why the combo cannot be taken as it stands. */
export function comboProblem(combo: Combo, parts: Line[]): string | undefined {
  if (!parts.some(isGoods)) return '请添加本品数量'
  if (isGoodsShort(combo, parts)) return '起订量未达标'
  if (!isGiftMissing(combo, parts)) return
  return givenParts(combo, parts).every(isGoods) ? '请添加赠品数量' : '赠品数量未选完'
}

/** The document's lines with these in the place of the combo's former ones; without any the combo is taken out. */
export function putCombo(lines: Line[], comboId: string, parts: Line[]): Line[] {
  const others = lines.filter(({ combo }) => combo?.comboId !== comboId)
  const at = lines.findIndex(({ combo }) => combo?.comboId === comboId)
  others.splice(at < 0 ? others.length : at, 0, ...parts)
  return others
}

/** The combos of a document, each with its lines. */
export function combosOf(lines: Line[]) {
  const combos = groupBy(
    lines.filter(({ combo }) => combo),
    ({ combo }) => combo!.comboId,
  )
  return Object.entries(combos).map(([comboId, parts]) => ({
    comboId,
    name: parts[0]!.combo!.name,
    goods: parts.filter(isGoods),
    gifts: parts.filter(line => !isGoods(line)),
  }))
}

/** How many entries a cart has: a combo is one. */
export const entries = (lines: Line[]) => new Set(lines.map(({ id, combo }) => combo?.comboId ?? id)).size
