import type { Row } from './database.ts'
import { Where } from './query.ts'
import type { User } from './people/session.ts'
import { types } from './recordTypes.ts'
import { sql, type Sql } from './sql.ts'

/**
 * The documents that a user may see. In a single store that is everything for the main account and for whoever may see
 * others' documents; where documents are approved, he sees those of his store among several, too. All others see what
 * they are in charge of.
 */
export function visibleDocuments(user: User, areApproved = false): Where {
  const seesAll = user.seesOthersDocuments && (areApproved || !user.isMultiStore)
  return seesAll ? storeDocuments(user) : ownDocuments(user, areApproved)
}

/**
 * The documents that a user is in charge of, which are those that his reports add up, whatever else he may read:
 * everything for the main account, his own store for a manager, and for all others what they handle themselves, and where
 * documents are approved those that wait for them. Transfers between accounts belong to the store and to nobody in it.
 */
export function ownDocuments(user: User, areApproved = false): Where {
  const where = new Where(sql`Doc.companyId = ${user.companyId}`)
  if (user.isAdmin) return where
  if (user.isMultiStore) where.and(sql`Doc.branchId = ${user.branchId}`)
  if (user.isMultiStore && user.branchAdmin) return where
  return where.and(
    areApproved
      ? sql`${user.userId} IN (Doc.busiUserId, Doc.auditUserId)`
      : sql`Doc.busiUserId = ${user.userId} OR Doc.type = ${types.accountTransfer}`,
  )
}

/** The documents of the whole company; in several stores, each store sees its own and the main account sees all. */
export const storeDocuments = (user: User): Where =>
  new Where(sql`Doc.companyId = ${user.companyId}`).andIf(sql`Doc.branchId = ${onlyStoreOf(user)}`)

/** The one store that somebody works in, where there are several; none for the main account, which has a hand in all. */
export const onlyStoreOf = (user: User): string => (user.isMultiStore && !user.isAdmin ? user.branchId : '')

/** Each store keeps its own accounts, warehouses and customers. */
export const isOfOtherStore = (user: User, { branchId }: Row): boolean =>
  !!onlyStoreOf(user) && branchId !== user.branchId

/** `Doc` moves goods or money of a store: of a certain one (sql`= ${id}`), or of any but that (sql`!= ${id}`). */
export const moves = (store: Sql) =>
  sql`(EXISTS (SELECT 1 FROM Warehouse w
      WHERE w.warehouseId IN (Doc.warehouseId, Doc.inWarehouseId) AND w.branchId ${store})
    OR EXISTS (SELECT 1 FROM MoneyMove m JOIN Account a USING (accountId)
      WHERE m.docId = Doc.docId AND a.branchId ${store}))`

/** A colleague turned `Doc` from an order that this user handles: the goods are for a customer of his. */
export const isOfOwnOrder = ({ userId }: User) =>
  sql`EXISTS (SELECT 1 FROM Doc source WHERE source.docId = Doc.sourceId AND source.busiUserId = ${userId})`

/** With what another store wrote and moved goods or money of his with: the flows of his own store tell of it. */
export function readableDocuments(user: User, areApproved = false): Where {
  const [visible, store] = [visibleDocuments(user, areApproved), onlyStoreOf(user)]
  return new Where(sql`Doc.companyId = ${user.companyId}`).and(
    sql`${visible} OR Doc.branchId != ${store} AND ${moves(sql`= ${store}`)}`,
  )
}
