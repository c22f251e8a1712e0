/*
 * Builds the document kind that sales and purchase pre-orders share. A caller passes its names,
 * amounts, line fields and approval rule, and gets back a kind with the common field names, list
 * filters and the actions to update, audit and void. How far an order is turned into bills is one
 * SQL expression, used alike by the status column, the list filter and the check before voiding,
 * so these three cannot disagree.
 */
import { writing } from '../../action.ts'
import { refuseIf } from '../../refusal.ts'
import { sql } from '../../sql.ts'
import {
  approvalColumns,
  awaitsApproval,
  decide,
  refuseOvertaken,
  refusesChange,
  type Approval,
} from '../approval.ts'
import { named, voidDocument } from '../change.ts'
import type { DocumentKind, LineKind } from '../kind.ts'
import { refuseOtherStore } from '../reach.ts'
import { replaceDocument } from '../replace.ts'
import { turned, used } from '../sources.ts'

type Own = Required<
  Pick<DocumentKind, 'type' | 'name' | 'right' | 'partner' | 'amounts' | 'owes' | 'earns' | 'paper'>
> &
  Pick<DocumentKind, 'hasCombos' | 'isBought' | 'subType' | 'columns'>

/**
 * Goods are agreed on ahead, with a customer or a supplier. Nothing moves but the deposit. Once approved, the order is
 * turned into bills, at once or in parts.
 */
export function preOrder(
  own: Own & { approval: Approval; lines: Pick<LineKind, 'list' | 'turned'>; bill: string },
): DocumentKind {
  // These three are taken out before the rest is spread into the kind: lines must be merged with
  // the default line fields instead of replacing them, and approval and bill serve only the
  // callbacks and messages here.
  const { approval, bill, lines, ...others } = own
  const { name, right } = own
  const kind: DocumentKind = {
    id: 'offerId',
    code: 'offerCode',
    date: 'offerDate',
    warehouses: [],
    ...others,
    lines: { count: 'offerCount', price: 'offerPrice', amt: 'offerAmt', taxed: true, ...lines },
    isApproved: true,
    keeps: call => awaitsApproval(call, approval),
    replaced: (doc, call) => refusesChange(call, approval, doc),
    columns: [
      ...(own.columns ? [own.columns] : []),
      approvalColumns,
      `${turned} AS offerStatus`,
      `${used('depositAmt')} / 1e4 AS usedDepositAmt`,
      `${used('discountAmt')} / 1e4 AS usedDiscountAmt`,
      `${used('otherFee')} / 1e4 AS usedOtherFee`,
    ].join(),
    asks(where, body) {
      const [auditStatus, offerStatus] = [body.number('auditStatus'), body.number('offerStatus')]
      where
        .andIf(sql`Doc.auditStatus = ${auditStatus}`)
        .andIf(sql`${body.text('auditUserIdOrBusiUserId')} IN (Doc.auditUserId, Doc.busiUserId)`)
      // 3 asks for all that is still to be turned.
      if (offerStatus === 3) where.and(sql`${turned} < 2`)
      else where.andIf(sql`${turned} = ${offerStatus}`)
    },
    actions: {
      [`${name}/Update`]: {
        ...writing.allowed(`${right}.change`, call => replaceDocument(call, kind)),
        // Added beside what writing.allowed returns, so the spread has to come first and this
        // entry stays on top of it.
        stillHolds: call => named(call, kind),
      },
      [`${name}/Audit`]: {
        ...writing.allowed(`${right}.approve`, call => decide(call, kind, approval)),
        stillHolds: call => refuseOvertaken(call, kind),
      },
      [`${name}/WriteBack`]: writing.allowed(`${right}.void`, call => {
        const { db, user } = call
        const order = named(call, kind)
        refuseOtherStore(user, order)
        // Read before anything is voided. Only state 2 refuses, so an order turned in part, with a
        // state below 2, passes this check.
        const state = db.value(sql`SELECT ${turned} FROM Doc WHERE docId = ${order.docId}`)
        refuseIf(state === 2, `此单已全部转${bill}，不可作废`)
        voidDocument(call, kind)
        return [{ errorMsg: '作废成功' }]
      }),
    },
  }
  return kind
}
