import type { Call } from '../action.ts'
import { scale, type Body } from '../body.ts'
import type { Database, Row } from '../database.ts'
import { turnedCount } from '../ledger/promised.ts'
import { balance, type Kind } from '../partners/partner.ts'
import { types } from '../recordTypes.ts'
import { orRefuse, Refusal, refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import type { Doc, DocumentKind, Line } from './kind.ts'
import { documentInReach, refuseOtherStore } from './reach.ts'

/** How much of an amount of pre-order `Doc` its valid bills have taken over. */
export const used = (amount: 'depositAmt' | 'discountAmt' | 'otherFee') =>
  raw`(SELECT coalesce(sum(bill.${amount}), 0) FROM Doc bill
    WHERE bill.sourceId = Doc.docId AND bill.isWriteBack = 0)`

/** What partner `p` owes beside the deposits of his open orders, which pay for these goods and not for older debts. */
export const owedBesideOrders = (kind: Kind) =>
  raw`${balance(kind)} + (SELECT coalesce(sum(depositAmt - ${used('depositAmt')}), 0) FROM Doc
    WHERE partnerId = p.${kind.stem}Id
    AND type IN (${types.salePreOrder}, ${types.purchasePreOrder}) AND isWriteBack = 0)`

/** How far pre-order `Doc` was turned into bills: 0 not at all, 1 in part, 2 all of it. */
export const turned = raw`CASE WHEN NOT EXISTS (SELECT 1 FROM Doc bill
  WHERE bill.sourceId = Doc.docId AND bill.isWriteBack = 0) THEN 0
  WHEN EXISTS (SELECT 1 FROM DocLine line WHERE line.docId = Doc.docId AND line.count > ${turnedCount()}) THEN 1
  ELSE 2 END`

/** Whether a bill of that kind is turned from an order of the online shop, and not from a pre-order. */
export const isShopOrder = ({ shopOrders }: DocumentKind, source: Doc | null) =>
  !!source && source.type === shopOrders?.type

/** Valid sales `Doc` that were made here: the online shop has prices of its own. */
export const isSoldHere = raw`Doc.type = ${types.sale} AND Doc.isWriteBack = 0
  AND NOT EXISTS (SELECT 1 FROM Doc source WHERE source.docId = Doc.sourceId AND source.type = ${types.shopOrder})`

/** The line of the order that a line is turned from. */
export const sourceLineOf = ({ preOrder }: DocumentKind, sent: Body): number | null =>
  (preOrder && (sent.whole('offerDetailId') || sent.whole('orderDetailId'))) || null

/** An order, with what is left of its deposit, and what its bills have of its discount and fee. */
type Source = Doc & { leftDeposit: number; usedDiscountAmt: number; usedOtherFee: number }

/** The order that a bill is turned from; null for all others. */
export function sourceOf(call: Call, { preOrder, shopOrders }: DocumentKind): Source | null {
  const { db, user, body } = call
  const offerId = preOrder ? body.text('offerId') : ''
  const orderId = shopOrders && !offerId ? body.text('orderId') : ''
  if (!offerId && !orderId) return null
  const order = offerId
    ? documentInReach(call, preOrder!, offerId)
    : orRefuse(
        db.one<Doc>(
          sql`SELECT * FROM Doc WHERE docId = ${orderId} AND companyId = ${user.companyId}
            AND type = ${shopOrders!.type}`,
        ),
        '订单不存在',
      )
  const { usedDeposit, ...taken } = db.one(
    sql`SELECT total(depositAmt) AS usedDeposit, total(discountAmt) AS usedDiscountAmt,
        total(otherFee) AS usedOtherFee
      FROM Doc WHERE sourceId = ${order.docId} AND isWriteBack = 0`,
  )!
  return { ...order, ...taken, leftDeposit: order.depositAmt - usedDeposit } as Source
}

function refusePreOrder({ user, body }: Call, preOrder: Source, bill: Doc): void {
  refuseOtherStore(user, preOrder)
  refuseIf(preOrder.isWriteBack, '预订单已作废')
  refuseIf(preOrder.auditStatus !== 1, '预订单未审核')
  refuseIf(preOrder.partnerId !== bill.partnerId, '往来单位与预订单不一致')
  // A colleague's bill may have the discount and the fee already, which are agreed on once for the whole order.
  const isRead = (['usedDiscountAmt', 'usedOtherFee'] as const).every(
    amount => (body.money(amount) ?? preOrder[amount]) === preOrder[amount],
  )
  refuseIf(!isRead, '此单另有转单或作废，请核对优惠和其他费用')
}

/** Nobody turns what was not approved, more than was ordered, or a deposit that is used up: also from two phones at once. */
export function refuseTooMuch(
  call: Call,
  kind: DocumentKind,
  source: Source | null,
  doc: Doc,
  lines: Line[],
): void {
  const { db } = call
  const { depositAmt } = doc
  if (!source) {
    const claims = depositAmt || lines.some(({ record }) => record.sourceLineId)
    refuseIf(kind.preOrder && claims, '没有预订单，不可使用定金和预订商品')
    return
  }
  if (isShopOrder(kind, source)) kind.shopOrders!.refuse(call, source, doc)
  else refusePreOrder(call, source, doc)
  const { leftDeposit } = source
  if (depositAmt > leftDeposit)
    throw new Refusal(`扣除定金超出剩余定金，剩${leftDeposit / scale}`, '', kind.amounts.depositAmt)
  const ordered = db.all(
    sql`SELECT lineId, skuId, unitId, productName, count - ${turnedCount()} AS left FROM DocLine line
      WHERE docId = ${source.docId}`,
  )
  const turns = (line: Row, { record }: Line) =>
    record.sourceLineId === line.lineId && record.skuId === line.skuId && record.unitId === line.unitId
  refuseIf(!lines.every(line => ordered.some(each => turns(each, line))), '订单中没有此商品')
  const rest = ordered.map(line => {
    const now = lines.reduce((sum, each) => sum + (turns(line, each) ? each.record.count : 0), 0)
    refuseIf(now > line.left, `${line.productName}：超出未转数量，剩${line.left / scale}`)
    return line.left - now
  })
  // No later bill could use it up, and none would be settled with it.
  if (depositAmt < leftDeposit && !rest.some(Boolean))
    throw new Refusal(`这是最后一单，请扣完剩余定金${leftDeposit / scale}`, '', kind.amounts.depositAmt)
}

/**
 * A void pre-order gives back the rest of its deposit. What valid bills have used of it stays paid, until they are void
 * too: so this is asked whenever a pre-order or one of its bills is made void.
 */
export function keepUsedDeposit(db: Database, preOrderId: string): void {
  const { isWriteBack, kept } = db.one(
    sql`SELECT isWriteBack, ${used('depositAmt')} AS kept FROM Doc WHERE docId = ${preOrderId}`,
  )!
  if (!isWriteBack) return
  for (const [ledger, whose, amount] of [
    [raw`MoneyMove`, raw`accountId`, raw`amt`],
    [raw`PartnerMove`, raw`partnerId`, raw`paidAmt`],
  ] as const) {
    db.run(sql`DELETE FROM ${ledger} WHERE docId = ${preOrderId} AND isWriteBack = 0`)
    if (!kept) continue
    db.run(
      sql`INSERT INTO ${ledger} (companyId, docId, type, ${whose}, busiDate, ${amount})
        SELECT companyId, docId, type, ${whose}, min(busiDate), sign(sum(${amount})) * ${kept}
        FROM ${ledger} WHERE docId = ${preOrderId} GROUP BY docId`,
    )
  }
}

/**
 * By how much the balances of accounts change once a document is void. Of an order's deposit, what its valid bills have
 * used stays; where the order is void already, that goes back with the bill.
 */
export const accountChanges = (db: Database, { docId, sourceId, depositAmt }: Doc) =>
  db.all(
    sql`SELECT accountName, sum(change) / 1e4 AS changeAmt FROM (
        SELECT m.accountId, sign(sum(amt)) * (${used('depositAmt')} - iif(docId = ${docId}, 0, ${depositAmt}))
          - sum(amt) AS change
        FROM MoneyMove m JOIN Doc USING (docId)
        WHERE m.isWriteBack = 0 AND (docId = ${docId} OR docId = ${sourceId} AND Doc.isWriteBack = 1)
        GROUP BY docId, m.accountId)
      JOIN Account USING (accountId) GROUP BY accountId HAVING changeAmt != 0 ORDER BY changeAmt`,
  )
