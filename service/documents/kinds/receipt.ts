import { allowed } from '../../action.ts'
import type { Right } from '../../people/menus.ts'
import { customer, type DocumentKind } from '../kind.ts'
import { pageOf } from '../../query.ts'
import { types } from '../../recordTypes.ts'
import { visibleDocuments } from '../../scope.ts'
import { sql } from '../../sql.ts'
import { asked, documentPage, documentTotals } from '../list.ts'
import { writeOffChosen } from '../writeOffs.ts'

/** Whoever follows what customers owe reads what they paid, too. */
export const receiptReaders: Right[] = ['receipt.see', 'receipt.add', 'receivable.see']

/** A customer pays what he owes, or pays ahead; a discount lowers his debt without money. */
export const receipt: DocumentKind = {
  type: types.receipt,
  name: 'CustomReceive',
  id: 'receiveId',
  code: 'receiveCode',
  date: 'receiveDate',
  right: 'receipt',
  partner: customer,
  warehouses: [],
  amounts: { paidAmt: 'receiveAmt', discountAmt: 'discountAmt' },
  paper: { title: '收款单', paid: '实收' },
  owes: ({ paidAmt, discountAmt }) => ({ arrearsAmt: 0, paidAmt, discountAmt }),
  earns: doc => doc.paidAmt,
  posted: writeOffChosen,
  actions: {
    'CustomReceive/PageQuery': allowed(receiptReaders, call => documentPage(call, receipt)),
    'CustomReceive/PageQueryTotal': allowed(receiptReaders, call => documentTotals(call, receipt)),

    /** What a customer was let off, receipt by receipt. */
    'Custom/PeriodOtherFeePage': allowed(receiptReaders, call => {
      const where = asked(call, receipt, visibleDocuments(call.user)).and(
        sql`isWriteBack = 0 AND discountAmt != 0`,
      )
      return pageOf(call.db, call.body, {
        select: sql`'收款优惠' AS busiTypeName, code AS busiCode, discountAmt / 1e4 AS busiOtherAmt`,
        from: sql`Doc`,
        where,
        order: sql`busiDate DESC, docId`,
      })
    }),
  },
}
