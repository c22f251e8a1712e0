import { haveBegun } from '@/common/page/beginning'
import { notice } from '@/common/page/notice'
import { refuse } from '@/common/page/refuse'
import { isOn } from '@/common/session/settings'
import { isWalkIn } from '@/common/trade/partners'
import { highestPrice, mostPieces } from '@/common/trade/pieces'
import { goodsTitle } from '@/common/trade/specifications'
import { findShort, mayBeOlder, offerWayOn } from '@/common/trade/stockGuard'
import { count, time, yuan } from '@/common/values/filters'
import { fixed, sum, toNumber, type Numeric } from '@/common/values/numbers'
import { chooseAction, modal } from '@/shell/feedback'
import { shownPage } from '@/shell/pages'
import { isPercentage } from '../../rules/lineCost'
import { hasMoreSerials } from './cart/serials'
import type { Check } from './kind'
import { figures, type OpenDocument } from './document'
import { toCart } from './entry/toCart'
import { isThere } from './lastTry'
import { isOrdinary, isTaken, type Line } from './line'
import { difference } from './money'
import { refreshLines } from './refreshLines'
import { keepCosts } from './repriced'
import { areWaiting } from './scan/lacking'
import { available, countOf, serialProblem, trackingGap } from './tracking'

/** What is tested before a document is saved. Which of them a document has to pass, and in which order: `mayBeSaved`. */

/** The field at fault goes by the name under which it is sent. */
const told = (isFine: unknown, text: string, field?: string) => !!isFine || refuse(field, text)

/** A line at fault is shown in the cart: on this page, or on the way there. */
async function showLine(doc: OpenDocument, { id }: Line, text: string): Promise<false> {
  if (`/${shownPage.value?.route}` === doc.kind.routes.cart) return refuse(id, text)
  await toCart(doc, { lineId: id, text })
  return false
}

/** Figures that no document can have, such as a barcode that was typed for a count or a price. */
export const figuresStand: Check = doc => {
  const { settlement, names } = doc.kind
  const absurd = doc.lines.find(line => toNumber(line.count) > mostPieces)
  if (absurd) return showLine(doc, absurd, `${goodsTitle(absurd)}：商品数量过大，请核对`)
  const dear = doc.lines.find(line => toNumber(line.price) > highestPrice)
  if (dear) return showLine(doc, dear, `${goodsTitle(dear)}：商品单价过大，请核对`)
  if (!settlement) return true
  return (
    told(toNumber(doc.otherFee) >= 0, '其他费用不能为负数', 'otherFee') &&
    // What is left of a deposit is paid back with the last bill.
    (!settlement.paid ||
      told(
        toNumber(figures(doc).paid) >= Math.min(figures(doc).due, 0),
        `${settlement.paid}金额不能为负数`,
        names.paid,
      ))
  )
}

const isSlip = (rate: Numeric) => toNumber(rate) > 0 && !isPercentage(rate)

/**
 * No bill comes to less than nothing, so that a slip in the discount would make it free; and whoever types 九折 as 9 gives
 * the goods away for 9 %.
 */
export const discountIsMeant: Check = async doc => {
  const { typed, discountAmt, discountRate, lines } = doc
  const asks = (title: string, content = '') =>
    modal({ title, content, confirmText: '继续保存', cancelText: '修改' })
  const slips = lines.filter(({ discount }) => discount?.by === 'rate' && isSlip(discount.value))
  if (slips.length || (typed === 'discountRate' && isSlip(discountRate)))
    return asks('折扣率是百分比，九折请填90', slips.map(goodsTitle).join('\n'))
  if (typed !== 'discountAmt' || difference(discountAmt, figures(doc).goodsAmt) <= 0) return true
  return asks(`优惠${yuan(discountAmt)}大于商品金额，是否继续保存？`)
}

export const creditAllows: Check = async doc => {
  const lock = await doc.lock
  if (lock) await notice({ title: lock.onSave })
  return !lock
}

export const hasLines: Check = doc => told(doc.lines.some(isTaken), '请选择商品')

/** Goods that were scanned wait until it is chosen; who isn't told so scans them again. */
export const askFor = (caption: string, field: string, doc: OpenDocument) =>
  refuse(field, `请选择${caption}${areWaiting(doc) ? '，扫过的商品会自动录入' : ''}`)

const missingWarehouse = (doc: OpenDocument) =>
  doc.kind.warehouses.find(({ to }) => !(to ? doc.toWarehouseId : doc.warehouseId))

/** Prices and stock depend on where the goods lie. The warehouse that a document begins with may still be on its way. */
export const hasWarehouses: Check = async doc => {
  if (missingWarehouse(doc)) await haveBegun()
  const missing = missingWarehouse(doc)
  return !missing || askFor(missing.caption, missing.field, doc)
}

/** A count has told since what lies there without these goods: the service asks which of both is meant. */
const leftBeforeCount = ({ pickedDate }: OpenDocument, { countedAt, mayHaveLeft }: Line) =>
  mayHaveLeft || (!!countedAt && !!pickedDate && pickedDate < time(countedAt))

const shortLine = (doc: OpenDocument, isDateOpen: boolean) =>
  findShort(
    doc.lines
      .filter(line => isTaken(line) && !leftBeforeCount(doc, line) && !(isDateOpen && mayBeOlder(line)))
      .map(line => ({ ...line, avalidCount: available(line) })),
    'count',
  )

export const stockSuffices: Check = doc => suffices(doc)

/** The same before the form, where the date is chosen: what may have left before a count is tested once more there. */
export const stockMaySuffice: Check = doc => suffices(doc, !doc.pickedDate)

async function suffices(doc: OpenDocument, isDateOpen = false): Promise<boolean> {
  if (!(await hasWarehouses(doc))) return false
  // Goods may have come in since they were picked; that nobody can tell does not mean that there are none.
  const look = () => refreshLines(doc, doc.warehouseId)
  if (shortLine(doc, isDateOpen) && !(await keepCosts(doc, look))) return false
  const id = shortLine(doc, isDateOpen)?.id
  const short = doc.lines.find(line => line.id === id)
  if (!short || (await isThere(doc.kind.busiType, doc))) return true
  const toLine = () => showLine(doc, short, '库存不足')
  if (!isBatchShort(short)) await offerWayOn(short, toLine)
  else if (await tellBatch(short)) await toLine()
  return false
}

/** There is enough of the goods, but not in the batch that was chosen. */
const isBatchShort = ({ batch, avalidCount, count }: Line) =>
  batch?.avalidCount !== undefined && toNumber(count) <= toNumber(avalidCount)

const tellBatch = ({ batch, unitName, ...goods }: Line) =>
  notice({
    title: '库存不足，无法开单！',
    content: `${goodsTitle(goods)}\n批次${batch!.expiryNo}仅剩${count(batch!.avalidCount)}${unitName}，请减少数量或另选批次。`,
  })

/**
 * Every piece has its serial number when the cart is left, as far as the shop uses them and there are any left to choose.
 * Pieces that came in without one are sold all the same; the form asks about them.
 */
export const serialsFit: Check = async doc => {
  const { tracking } = doc.kind
  if (!tracking || !isOn('Serial')) return true
  const { pieces = countOf, groups = [['', () => true]], mayWait } = tracking
  const named = doc.lines.filter(
    line => isTaken(line) && line.isSerial === 1 && pieces(line) > 0 && (line.serials || !mayWait),
  )
  const canBeNamed = await Promise.all(
    named.map(line => (line.serials?.length ?? 0) >= pieces(line) || hasMoreSerials(line, doc)),
  )
  const lines = named.filter((_, i) => canBeNamed[i])
  for (const [what, has] of groups) {
    const problem = serialProblem(lines.filter(has), pieces)
    if (!problem) continue
    const { id } = lines.find(line => has(line) && serialProblem([line], pieces) === problem)!
    return refuse(
      id,
      problem === 'mismatch' ? `${what}序列号数量与数量不一致` : `请录入部分${what}商品序列号`,
    )
  }
  return true
}

export const hasAccount: Check = doc => told(doc.accountId, '请选择结算账户', 'accountId')

/**
 * More than is due may settle what else is open between the two, or be a slip. What the walk-in customer gives too much is
 * his change: he is many people, and none of them leaves money here for the others. The rest of a deposit goes back, and
 * may be typed without its minus.
 */
export async function amountIsMeant(
  doc: OpenDocument,
  { paid, due, names, isPaidBack }: { paid: Numeric; due: Numeric; names: string[]; isPaidBack: boolean },
) {
  const tooMuch = difference(paid, due)
  if (tooMuch <= 0) return true
  const isRest = toNumber(due) < 0 && sum([paid, due]) === 0
  const getsChange = !isRest && !isPaidBack && isWalkIn(doc.partner)
  const beyond = `${names[0]}金额大于${names[1]}金额，${getsChange ? `找零${yuan(tooMuch)}` : '是否继续保存'}？`
  const goesOn = await modal({
    title: isRest ? `应退还${yuan(paid)}` : beyond,
    confirmText: isRest ? '退还并保存' : getsChange ? '找零并保存' : '继续保存',
    cancelText: '修改',
  })
  // Should the save fail and goods be added, he still pays for all of them.
  if (goesOn && (isRest || getsChange)) doc.paid = null
  return goesOn
}

export const paidIsMeant: Check = async doc => {
  const { refunds, settlement } = doc.kind
  const names = [settlement!.paid!, settlement!.due!]
  return (await amountIsMeant(doc, { ...figures(doc), names, isPaidBack: !!refunds })) && restIsMeant(doc)
}

/** Nobody knows whom to ask for what the walk-in customer has not paid: mostly it was let off, or a slip. */
const restIsMeant: Check = async doc => {
  const { kind, partner } = doc
  const { due, paid, discounted, discountAmt } = figures(doc)
  const rest = difference(due, paid)
  const { discount, asksForRest } = kind.settlement!
  const isAsked = !kind.refunds && (asksForRest || isWalkIn(partner))
  const canBeLetOff = !!discount && kind.shownFields?.().discountAmt !== false
  if (!isAsked || !canBeLetOff || !toNumber(paid) || rest <= 0 || rest > discounted) return true
  const way = await chooseAction(
    ['记为优惠', '记为欠款'],
    `${partner?.customName ?? '散客'}少付${yuan(rest)}`,
  )
  if (way === '记为优惠')
    Object.assign(doc, { typed: 'discountAmt', discountAmt: fixed(sum([discountAmt, rest])) })
  return !!way
}

/** Goods may have come before the books began, or this return is written down already. */
export const returnsAreMeant: Check = async ({ lines }) => {
  const beyond = lines.filter(({ isBeyond }) => isBeyond)
  if (!beyond.length) return true
  const content = beyond.map(goodsTitle).join('\n')
  return modal({
    title: '退货多于买过的，是否继续保存？',
    content,
    confirmText: '继续保存',
    cancelText: '修改',
  })
}

/** Nobody has to say that he paid nothing where a deposit has paid it all. */
export const hasPaid: Check = doc =>
  told(
    doc.paid !== '' || (toNumber(doc.depositAmt) && !figures(doc).due),
    `请输入${doc.kind.settlement!.paid}金额`,
    doc.kind.names.paid,
  )

export const hasType: Check = doc => told(doc.typeId, '请选择业务类型', 'typeId')

export const countsAreSet: Check = async doc => {
  const empty = doc.lines.filter(isTaken).find(line => toNumber(line.count) === 0)
  if (!empty) return true
  const title = '商品数量不能为0'
  let isLeftOut = false
  const changes = await modal({
    title,
    confirmText: '修改',
    cancelText: '删除',
    otherWay() {
      doc.lines = doc.lines.filter(line => !isTaken(line) || toNumber(line.count))
      isLeftOut = true
    },
  })
  return changes ? showLine(doc, empty, title) : isLeftOut && hasLines(doc)
}

/**
 * Goods are given away as gifts; any other line without a price may be one that nobody has priced yet. What comes in for
 * nothing lowers what all of these goods cost, and makes up a profit.
 */
export const pricesAreMeant: Check = async doc => {
  const free = doc.lines.find(line => isTaken(line) && isOrdinary(line) && !toNumber(line.price))
  if (!free) return true
  const title = '部分商品单价为0，是否继续保存？'
  return modal({
    title,
    content: goodsTitle(free),
    confirmText: '继续保存',
    cancelText: '去改价',
    otherWay: () => showLine(doc, free, '单价为0'),
  })
}

export const hasReceiver: Check = doc =>
  told(!doc.delivery.isOn || doc.delivery.recName, '请录入送货信息', 'sendName')

/** Goods without their batches or serial numbers may be saved, but the user is asked: once, whichever side it is. */
export const trackingIsMeant: Check = async (issued, returned) => {
  if (!isOn('Batch') && !isOn('Serial')) return true
  const gapOf = ({ lines, kind: { tracking } }: OpenDocument) =>
    tracking ? trackingGap(lines.filter(isTaken), tracking.pieces) : null
  const sides = returned ? [returned, issued] : [issued]
  const doc = sides.find(side => gapOf(side) === 'serial') ?? sides.find(gapOf)
  if (!doc) return true
  const gap = gapOf(doc)!
  const tracking = doc.kind.tracking!
  const choose =
    tracking.batch === 'chosen' ||
    doc.lines.some(line => tracking.serials(line) === 'sold') ||
    (gap === 'serial' && doc.lines.some(line => line.isSerial === 1 && tracking.serials(line) !== 'entered'))
  const [what, action] = {
    serial: ['序列号', choose ? '去选序列号' : '录序列号'],
    batch: ['批次', choose ? '去选批次' : '录批次'],
  }[gap] as [string, string]
  const verb = choose ? (gap === 'serial' ? '选择' : '选') : '录'
  return modal({
    title: `部分商品未${verb}${what}，是否继续保存？`,
    confirmText: '继续保存',
    ...(returned ? { cancelText: '知道了' } : { cancelText: action, otherWay: () => toCart(doc) }),
  })
}
