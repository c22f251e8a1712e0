/*
 * Checks the counts of waiting work against documents inserted straight into the tables, so each
 * one carries just the state that a count looks at. The local shop adds a second user and a maker
 * of documents to the shared one. Counts are compared by position, so the expected arrays follow
 * the order in which the service lists its conditions.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { shop as shopWithGoods } from '../documents/testShop.ts'
import { sql, type Value } from '../sql.ts'

function shop() {
  const company = shopWithGoods()
  const { ask, db, userId, productId } = company
  ask('User/Save', { type: 2, userName: '小李', loginName: '小李', loginPassword: 'secret' })
  const seller = db.value<string>(sql`SELECT userId FROM User WHERE userName = '小李'`)
  const { companyId, branchId } = db.one(sql`SELECT companyId, branchId FROM User WHERE userId = ${userId}`)!
  /** A document of one line of ten pieces. */
  const document = (type: number, more: Record<string, Value> = {}, sourceLineId: number | null = null) => {
    const docId = randomUUID()
    const busiDate = '2026-05-01T09:00:00'
    const people = { busiUserId: userId, createUserId: userId }
    const head = { docId, companyId, type, code: docId, busiDate, branchId, createTime: busiDate }
    // `more` comes last, so a test can put the seller in place of the default `busiUserId`.
    db.insert('Doc', { ...head, ...people, ...more })
    const line = { docId, productId, skuId: 'water', ratio: 1_0000, productName: '茶', count: 10_0000 }
    db.insert('DocLine', { ...line, sourceLineId })
    return { docId, lineId: db.value(sql`SELECT max(lineId) FROM DocLine`) }
  }
  return { ...company, document, seller }
}

test('the to-do counts hold what still waits, each user for his own documents', () => {
  const { ask, as, document, seller } = shop()
  const todo = (run: typeof ask) =>
    run<{ count: number }[]>('Data/TodoCount', { busiUserId: '' }).map(({ count }) => count)
  expect(todo(ask)).toEqual([0, 0, 0, 0, 0, 0])
  document(200, { auditStatus: 0, busiUserId: seller })
  document(201, { isStocked: 0 })
  // Written back, so it is not counted: the third figure stays at 1.
  document(201, { isStocked: 0, isWriteBack: 1 })
  document(301, { isStocked: 0 })
  const sold = document(200, { auditStatus: 1 })
  document(201, { sourceId: sold.docId }, sold.lineId)
  const partly = document(200, { auditStatus: 1 })
  // This sale is written back, so its pre-order still waits, while the one sold in full above does
  // not.
  document(201, { sourceId: partly.docId, isWriteBack: 1 }, partly.lineId)
  document(300, { auditStatus: 1 })
  expect(todo(ask)).toEqual([1, 0, 1, 1, 1, 1])
  expect(todo(as(seller))).toEqual([1, 0, 0, 0, 0, 0])
})
