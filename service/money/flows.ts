import { allowed, type Action, type Actions, type Call } from '../action.ts'
import { visibleCustoms } from '../partners/custom.ts'
import { seenPartners } from '../partners/seenPartners.ts'
import { isWalkIn } from '../partners/walkIn.ts'
import type { Right } from '../people/menus.ts'
import { pageOf, Where } from '../query.ts'
import { entryNames, types } from '../recordTypes.ts'
import { orRefuse } from '../refusal.ts'
import { onlyStoreOf, readableDocuments } from '../scope.ts'
import { raw, sql } from '../sql.ts'

/** What a ledger's entry `m` is called. */
export const busiName = raw`CASE m.type ${entryNames
  .map(([type, name]) => `WHEN ${type} THEN '${name}'`)
  .join(' ')} ELSE '' END AS busiName`

/** Out of these entries of a ledger, those that the filters of a flow ask for. */
const narrowed = ({ body }: Call, where: Where) =>
  where
    .and(sql`m.isWriteBack = 0`)
    .andIf(sql`m.type = ${body.number('busiType')}`)
    .andIf(sql`Doc.busiUserId = ${body.text('busiUserId')}`)
    .days(body, 'm.busiDate')

/** What a customer pays ahead for an order is told as what he owes less; what a supplier gets ahead, as a payment. */
const isCustomersDeposit = raw`m.type = ${types.salePreOrder}`

/**
 * Everything that changed a partner's balance, newest first: the balance is what these rows add up to. The discount of a
 * bill is told, too; it is inside of what the bill came to.
 */
const partnerFlow = (
  table: 'Custom' | 'Supplier',
  paid: 'receiveAmt' | 'payAmt',
  right: Right,
  visible: (call: Call) => Where,
): Action =>
  allowed(right, call => {
    const { db, user, body } = call
    const id = raw(table === 'Custom' ? 'customId' : 'supplierId')
    const seen = visible(call).and(sql`p.${id} = ${body.text('correspondingUnitId')}`)
    // What he owed at first is older than all of his documents, also those that were dated back.
    const partner = orRefuse(
      db.one(
        sql`SELECT ${id} AS id, min(createTime, coalesce((
            SELECT min(busiDate) FROM PartnerMove
            WHERE partnerId = p.${id} AND busiDate != '' AND isWriteBack = 0), createTime)) AS opened
          FROM ${raw(table)} p WHERE ${seen}`,
      ),
    )
    const where = narrowed(call, new Where(sql`m.partnerId = ${partner.id}`))
      .andIf(sql`Doc.accountId = ${body.text('accountId')}`)
      .search(body.text('searchKey'), 'code')
    // Everybody sees the walk-in customer, and what he owes is many people's: each reads the bills that are open to him.
    if (isWalkIn(db, partner.id)) {
      const readable = readableDocuments(user)
      where.and(sql`m.docId IS NULL OR ${readable}`)
    }
    return pageOf(db, body, {
      select: sql`m.moveId, iif(m.docId IS NULL, ${partner.opened}, m.busiDate) AS busiDate, m.type AS busiType,
        ${busiName}, m.docId AS busiId, code AS busiCode,
        iif(${isCustomersDeposit}, -m.paidAmt, m.arrearsAmt) / 1e4 AS arrearsAmt,
        iif(${isCustomersDeposit}, 0, m.paidAmt) / 1e4 AS ${raw(paid)},
        iif(m.type IN (${types.receipt}, ${types.payment}), m.discountAmt,
        coalesce(Doc.discountAmt, 0)) / 1e4 AS discountAmt`,
      from: sql`PartnerMove m LEFT JOIN Doc USING (docId)`,
      where,
      order: sql`m.busiDate DESC, m.moveId DESC`,
    })
  })

export const flows: Actions = {
  'CustomReceivable/Flow': partnerFlow('Custom', 'receiveAmt', 'receivable.see', visibleCustoms),
  'SupplierHandle/Flow': partnerFlow(
    'Supplier',
    'payAmt',
    'payable.see',
    ({ user }) => new Where(sql`p.companyId = ${user.companyId}`),
  ),

  /** What came onto the accounts and left them. In several stores each sees its own money. */
  'CapitalFlow/PageQuery': allowed('cashFlow.see', call => {
    const { db, user, body } = call
    const partner = raw`coalesce(customName, supplierName)`
    const partners = seenPartners(call)
    const way = body.text('financeType')
    const where = narrowed(call, new Where(sql`m.companyId = ${user.companyId} AND amt != 0`))
      .andIf(sql`m.accountId = ${body.text('accountId')}`)
      .andIf(
        sql`m.accountId IN (SELECT accountId FROM Account
          WHERE branchId = ${onlyStoreOf(user) || body.text('queryBranchId')})`,
      )
      .search(body.text('searchKey'), `(coalesce(code, '') || ' ' || coalesce(${partner}, ''))`)
    if (way) where.and(way === '1' ? sql`amt > 0` : sql`amt < 0`)
    return pageOf(db, body, {
      select: sql`m.moveId, m.busiDate, m.type AS busiType, ${busiName},
        m.docId AS busiId, code AS busiCode, max(amt, 0) / 1e4 AS inComeAmt, max(-amt, 0) / 1e4 AS outComeAmt,
        iif(amt > 0, 1, 2) AS financeType, accountName, ${partner} AS supplierCustomName`,
      from: sql`MoneyMove m LEFT JOIN Account a USING (accountId) LEFT JOIN Doc USING (docId)
        ${partners}`,
      where,
      order: sql`m.busiDate DESC, m.moveId DESC`,
    })
  }),
}
