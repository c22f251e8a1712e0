/*
 * Builds the two kinds of document for money that moves beside the trade in goods. Both come from
 * one function and differ by record type, class tree and menu right. On saving, the settlement
 * account is demanded first, then class and partner are looked up and kept as subType and
 * partnerId. Lists and filters read those same two fields back.
 */
import { allowed, type Call } from '../../action.ts'
import { seesCustom } from '../../partners/custom.ts'
import { ownRecord } from '../../masterRecords.ts'
import { refuseIf } from '../../refusal.ts'
import { classOf, classWithSubclasses } from '../../goods/classTree.ts'
import type { Menu } from '../../people/menus.ts'
import { types } from '../../recordTypes.ts'
import { sql } from '../../sql.ts'
import type { DocumentKind } from '../kind.ts'
import { documentTotals } from '../list.ts'

/** Money can come from a customer or a supplier, or from nobody whom the shop has written down. */
function partnerFrom(call: Call): string | null {
  const id = call.body.text('supplierCustomId')
  if (!id) return null
  // An id that seesCustom does not accept has to be a supplier's, so customers and suppliers can
  // share one field of the form.
  if (!seesCustom(call, id)) ownRecord(call, 'Supplier', id, '往来单位不存在或已删除')
  return id
}

/** Money beside the trade in goods: packaging that is sold, freight that is paid. Nobody owes anything for it. */
const dailyFlow = (type: number, tree: 'Income' | 'Expense', right: Menu): DocumentKind => {
  // The kind has a name here because its own total action hands it back to documentTotals.
  const kind: DocumentKind = {
    type,
    name: 'FinanceFlow',
    id: 'financeId',
    code: 'financeCode',
    date: 'financeDate',
    right,
    warehouses: [],
    amounts: { paidAmt: 'financeAmt' },
    // The flow of the partner tells it all the same.
    owes: () => ({ arrearsAmt: 0, paidAmt: 0 }),
    // The amount carries no direction of its own, the tree gives it: 50 earns 50 as income and -50
    // as expense.
    earns: ({ paidAmt }) => (tree === 'Income' ? paidAmt : -paidAmt),
    keeps(call) {
      refuseIf(!call.body.text('accountId'), '请选择结算账户')
      const classId = call.body.required('financeClassId', '请选择账目类型')
      return { subType: classOf(call, [tree], classId).classId, partnerId: partnerFrom(call) }
    },
    columns: `Doc.subType AS financeClassId, (SELECT className FROM ClassNode WHERE classId = Doc.subType) AS financeClassName,
      Doc.partnerId AS supplierCustomId, coalesce(
        (SELECT customName FROM Custom WHERE customId = Doc.partnerId),
        (SELECT supplierName FROM Supplier WHERE supplierId = Doc.partnerId), '') AS supplierCustomName`,
    asks(where, body, db) {
      const classId = body.text('financeClassId')
      // A chosen class also finds documents filed under its subclasses.
      if (classId) where.in('Doc.subType', classWithSubclasses(db, classId))
      where.andIf(
        sql`Doc.partnerId IN (SELECT customId FROM Custom WHERE customName = ${body.text('supplierCustomName')}
          UNION ALL SELECT supplierId FROM Supplier WHERE supplierName = ${body.text('supplierCustomName')})`,
      )
    },
    actions: {
      'FinanceFlow/PageQueryTotal': allowed(
        [`${right}.see`, `${right}.add`],
        call => documentTotals(call, kind)!.financeAmt,
      ),
    },
  }
  return kind
}

export const income = dailyFlow(types.income, 'Income', 'income')
export const expense = dailyFlow(types.expense, 'Expense', 'expense')
