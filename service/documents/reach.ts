import { concerned, type Action, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { entriesOf, type Menu } from '../people/menus.ts'
import type { User } from '../people/session.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import {
  isOfOtherStore,
  isOfOwnOrder,
  moves,
  onlyStoreOf,
  readableDocuments,
  visibleDocuments,
} from '../scope.ts'
import { sql } from '../sql.ts'
import type { Doc } from './kind.ts'

/** Orders, debts, cash flow, reports and deposits: documents of every kind are opened out of them. */
const leadToDocuments: Menu[] = [
  'shop',
  'saleOffer',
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
 * One document, if the caller may see it: he can read it in his store, he wrote it for somebody else, it is, or was,
 * his to approve, or it was turned from an order of his.
 */
export function documentInReach({ db, user }: Omit<Call, 'body'>, type: number, docId: string): Doc {
  const { companyId, userId } = user
  const [readable, approved] = [readableDocuments(user), visibleDocuments(user, true)]
  return orRefuse(
    db.one<Doc>(
      sql`SELECT * FROM Doc WHERE docId = ${docId} AND type = ${type} AND companyId = ${companyId} AND (
        ${readable} OR auditStatus IS NOT NULL AND ${approved} OR ${userId} IN (createUserId, auditUserId)
        OR ${isOfOwnOrder(user)}
        OR EXISTS (SELECT 1 FROM AuditRecord WHERE docId = Doc.docId AND auditUserId = ${userId}))`,
    ),
    '记录不存在，或无权查看',
  )
}

/**
 * The same, to be changed, stocked or made void: by the main account, and in a store that wrote it, as long as no other
 * store's goods or money come or go with it.
 */
export function documentToChange(call: Omit<Call, 'body'>, type: number, docId: string): Doc {
  const { db, user } = call
  const doc = documentInReach(call, type, docId)
  const store = onlyStoreOf(user)
  const concernsOthers =
    store &&
    (isOfOtherStore(user, doc) ||
      db.one(sql`SELECT 1 FROM Doc WHERE docId = ${docId} AND ${moves(sql`!= ${store}`)}`))
  refuseIf(concernsOthers, '此单据涉及其他门店，请由主账号处理')
  return doc
}

/** What another store wrote can be read, not worked with: by nobody, the main account included. */
export const refuseOtherStore = (user: User, { branchId }: Row) =>
  refuseIf(branchId !== user.branchId, '此单据属于其他门店，不支持跨店操作')
