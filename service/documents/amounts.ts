import type { Call } from '../action.ts'
import { scale } from '../body.ts'
import { isWalkIn, strangersOwe } from '../partners/walkIn.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import type { Doc, DocumentKind, Line } from './kind.ts'
import { settled } from './open.ts'
import { isShopOrder } from './sources.ts'

/** What the goods of a document are worth with tax; what comes back in an exchange counts against what is issued. */
const worthOf = ({ lines }: DocumentKind, all: Line[]) =>
  all.reduce((sum, { record }) => sum + record.realAmt * (lines?.counted?.(record) ?? 1), 0)

/**
 * The amounts of a document follow from its lines: goods less discount, with the fee, less a deposit that is used up.
 * What was sent has to agree; what was left out is computed. Nothing is paid or charged below nothing, but that a bill
 * pays back what it leaves of the deposit.
 */
export function settleAmounts(
  call: Call,
  kind: DocumentKind,
  doc: Doc,
  lines: Line[],
  source: Doc | null = null,
): void {
  const { amounts, lines: lineKind } = kind
  // What the online shop took off or added was settled there: the bill is for the goods alone.
  if (isShopOrder(kind, source)) {
    const records = lines.map(({ record }) => record)
    const paidAmt = kind.shopOrders!.paid(call, source!, records) ?? doc.paidAmt
    Object.assign(doc, { otherFee: 0, discountAmt: 0, discountRate: 100 * scale, paidAmt })
  }
  const paysBack = !!kind.preOrder && doc.depositAmt > 0
  const paid = amounts.paidAmt && !paysBack ? (['paidAmt'] as const) : []
  for (const amount of ['otherFee', 'depositAmt', 'discountAmt', ...paid] as const)
    refuseIf(doc[amount] < 0, '金额不能为负数')
  if (!lineKind?.price) return

  const goodsAmt = worthOf(kind, lines)
  doc.goodsAmt ??= goodsAmt
  refuseIf(differ(doc.goodsAmt, goodsAmt), '单据金额与商品明细不符，请核对')
  refuseIf(doc.discountAmt > Math.max(goodsAmt, 0), '优惠金额不能大于商品金额')

  if (kind.isPrepaid?.(doc)) {
    const asksMoney = doc.otherFee || doc.discountAmt || doc.depositAmt || doc.paidAmt
    refuseIf(asksMoney, '提货不再收款，不可填写费用、优惠和实收')
    doc.dueAmt = 0
    return
  }

  const totalAmt = goodsAmt - doc.discountAmt + doc.otherFee
  if (!kind.preOrder && doc.depositAmt > Math.max(totalAmt, 0))
    throw new Refusal('定金不能大于单据金额', '', kind.amounts.depositAmt)
  const dueAmt = totalAmt - (kind.preOrder ? doc.depositAmt : 0)
  doc.dueAmt ??= dueAmt
  refuseIf(differ(doc.dueAmt, dueAmt), '应收应付金额与商品明细不符，请核对')
  refuseIf(paysBack && doc.paidAmt < Math.min(doc.dueAmt, 0), '退还金额不能大于剩余定金')
}

const wayOut = '请找零或新增客户'

/**
 * The walk-in customer is many people: what one of them gives too much is his change, and no credit for the next one. What
 * was paid online is here already.
 */
export function refuseWalkInCredit({ db }: Call, kind: DocumentKind, doc: Doc, source: Doc | null): void {
  const { dueAmt, partnerId } = doc
  if (isShopOrder(kind, source) || !isWalkIn(db, partnerId)) return
  // Money on its own is for what is owed.
  if (kind.type === settled.Custom.money)
    refuseIf(
      doc.paidAmt + doc.discountAmt > strangersOwe(db, partnerId!),
      `散客不留余额：收款大于欠款，${wayOut}`,
    )
  else if (dueAmt !== undefined)
    refuseIf((kind.earns?.(doc) ?? 0) > Math.max(dueAmt, 0), `散客不留余额：实收大于应收，${wayOut}`)
}

/**
 * Nobody keeps for a stranger what he is paid back less than is due: that is a fee. Where he is paid nothing, his goods may
 * be for a bill that he left open.
 */
export function settleWalkInRefund({ db }: Call, kind: DocumentKind, doc: Doc): void {
  const share = doc.paidAmt / doc.dueAmt
  const isPaidLess = kind.returns && share > 0 && share < 1 && kind.earns!(doc) < 0
  if (!isPaidLess || !isWalkIn(db, doc.partnerId)) return
  doc.otherFee += doc.paidAmt - doc.dueAmt
  doc.dueAmt = doc.paidAmt
}

/** Amounts are told to the cent. */
const differ = (told: number, computed: number) => Math.abs(told - computed) > 100
