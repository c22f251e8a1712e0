import { concerned, type Action, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { entriesOf, type Menu } from '../people/menus.ts'
import type { User } from '../people/session.ts'
import { found, refuseIf } from '../refusal.ts'
import { visibleDocuments } from '../scope.ts'
import type { DocumentKind } from './kind.ts'

/** Online orders, debts, cash flow, reports and deposits: documents of every kind are opened out of them. */
const leadToDocuments: Menu[] = [
  'shop',
  'receivable',
  'payable',
  'cashFlow',
  ...entriesOf('报表'),
  ...entriesOf('营销'),
]

/** For those whose work has to do with a kind of document; which ones they see is a question of its own. */
export const readable = (right: Menu, run: (call: Call) => unknown): Action =>
  concerned(readersOf(right), run)
export const readersOf = (right: Menu) => [right, ...leadToDocuments]

/**
 * One document, if the caller may see it: it stands in his lists, he wrote it for somebody else, or it is, or was, his
 * to approve.
 */
export function documentInReach({ db, user }: Omit<Call, 'body'>, type: number, docId: string): Row {
  const visible = visibleDocuments(user)
  return found(
    db.one(
      `SELECT * FROM Doc WHERE docId = ? AND type = ? AND (${visible} OR ? IN (createUserId, auditUserId)
         OR EXISTS (SELECT 1 FROM AuditRecord WHERE docId = Doc.docId AND auditUserId = ?))`,
      docId,
      type,
      ...visible.values,
      user.userId,
      user.userId,
    ),
  )
}

/** What another store sent here, goods or money: whoever finds it in the flows of his own store may read it. */
export const isSentHere = (
  { db, user }: Omit<Call, 'body'>,
  { type, crossesStores }: DocumentKind,
  docId: string,
): boolean =>
  !!crossesStores &&
  user.isMultiStore &&
  !user.isAdmin &&
  db.one(
    `SELECT 1 FROM Doc WHERE docId = ?1 AND type = ?2 AND companyId = ?3 AND branchId != ?4
       AND (EXISTS (SELECT 1 FROM Warehouse WHERE warehouseId = inWarehouseId AND branchId = ?4)
         OR EXISTS (SELECT 1 FROM MoneyMove m JOIN Account a USING (accountId) WHERE m.docId = ?1 AND a.branchId = ?4))`,
    docId,
    type,
    user.companyId,
    user.branchId,
  ) !== undefined

/** What another store wrote can be read, not worked with: by nobody, the main account included. */
export const refuseOtherStore = (user: User, { branchId }: Row) =>
  refuseIf(branchId !== user.branchId, '此单据属于其他门店，不支持跨店操作')
