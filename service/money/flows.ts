import { allowed, type Action, type Actions, type Call } from '../action.ts'
import { visibleCustoms } from '../partners/custom.ts'
import { seenPartners } from '../partners/seenPartners.ts'
import { isWalkIn } from '../partners/walkIn.ts'
import type { Right } from '../people/menus.ts'
import { pageOf, Where } from '../query.ts'
import { entryNames, types } from '../recordTypes.ts'
import { found } from '../refusal.ts'
import { onlyStoreOf, readableDocuments } from '../scope.ts'

/** What a ledger's entry `m` is called. */
export const busiName = `CASE m.type ${entryNames
  .map(([type, name]) => `WHEN ${type} THEN '${name}'`)
  .join(' ')} ELSE '' END AS busiName`

/** Out of these entries of a ledger, those that the filters of a flow ask for. */
const narrowed = ({ body }: Call, where: Where) =>
  where
    .and('m.isWriteBack = 0')
    .andIf(body.number('busiType'), 'm.type = ?')
    .andIf(body.text('busiUserId'), 'Doc.busiUserId = ?')
    .andIf(body.text('busiDateStart').slice(0, 10), 'm.busiDate >= ?')
    .andIf(body.text('busiDateEnd').slice(0, 10), `m.busiDate < date(?, '+1 day')`)

/** What a customer pays ahead for an order is told as what he owes less; what a supplier gets ahead, as a payment. */
const isCustomersDeposit = `m.type = ${types.salePreOrder}`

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
    const id = table === 'Custom' ? 'customId' : 'supplierId'
    const seen = visible(call).and(`p.${id} = ?`, body.text('correspondingUnitId'))
    // What he owed at first is older than all of his documents, also those that were dated back.
    const partner = found(
      db.one(
        `SELECT ${id} AS id, min(createTime, coalesce((
           SELECT min(busiDate) FROM PartnerMove WHERE partnerId = p.${id} AND busiDate != '' AND isWriteBack = 0),
           createTime)) AS opened
         FROM ${table} p WHERE ${seen}`,
        ...seen.values,
      ),
    )
    const where = narrowed(call, new Where('m.partnerId = ?', partner.id))
      .andIf(body.text('accountId'), 'Doc.accountId = ?')
      .search(body.text('searchKey'), 'code')
    // Everybody sees the walk-in customer, and what he owes is many people's: each reads the bills that are open to him.
    if (isWalkIn(db, partner.id)) {
      const readable = readableDocuments(user)
      where.and(`m.docId IS NULL OR ${readable}`, ...readable.values)
    }
    return pageOf(db, body, {
      select: `m.moveId, iif(m.docId IS NULL, ?, m.busiDate) AS busiDate, m.type AS busiType, ${busiName},
        m.docId AS busiId, code AS busiCode,
        iif(${isCustomersDeposit}, -m.paidAmt, m.arrearsAmt) / 1e4 AS arrearsAmt, iif(${isCustomersDeposit}, 0, m.paidAmt) / 1e4 AS ${paid},
        iif(m.type IN (${types.receipt}, ${types.payment}), m.discountAmt, coalesce(Doc.discountAmt, 0)) / 1e4 AS discountAmt`,
      selected: [partner.opened],
      from: 'PartnerMove m LEFT JOIN Doc USING (docId)',
      where,
      order: 'm.busiDate DESC, m.moveId DESC',
    })
  })

export const flows: Actions = {
  'CustomReceivable/Flow': partnerFlow('Custom', 'receiveAmt', 'receivable.see', visibleCustoms),
  'SupplierHandle/Flow': partnerFlow(
    'Supplier',
    'payAmt',
    'payable.see',
    ({ user }) => new Where('p.companyId = ?', user.companyId),
  ),

  /** What came onto the accounts and left them. In several stores each sees its own money. */
  'CapitalFlow/PageQuery': allowed('cashFlow.see', call => {
    const { db, user, body } = call
    const partner = 'coalesce(customName, supplierName)'
    const partners = seenPartners(call)
    const way = body.text('financeType')
    const where = narrowed(call, new Where('m.companyId = ? AND amt != 0', user.companyId))
      .andIf(body.text('accountId'), 'm.accountId = ?')
      .andIf(
        onlyStoreOf(user) || body.text('queryBranchId'),
        'm.accountId IN (SELECT accountId FROM Account WHERE branchId = ?)',
      )
      .search(body.text('searchKey'), `(coalesce(code, '') || ' ' || coalesce(${partner}, ''))`)
    if (way) where.and(way === '1' ? 'amt > 0' : 'amt < 0')
    return pageOf(db, body, {
      select: `m.moveId, m.busiDate, m.type AS busiType, ${busiName},
        m.docId AS busiId, code AS busiCode, max(amt, 0) / 1e4 AS inComeAmt, max(-amt, 0) / 1e4 AS outComeAmt,
        iif(amt > 0, 1, 2) AS financeType, accountName, ${partner} AS supplierCustomName`,
      from: `MoneyMove m LEFT JOIN Account a USING (accountId) LEFT JOIN Doc USING (docId)
        ${partners.from}`,
      joined: partners.joined,
      where,
      order: 'm.busiDate DESC, m.moveId DESC',
    })
  }),
}
