/*
 * Checks the list and total of receivables and the invoice state of a bill, by asking the actions
 * as the app would. `books` gives each test a company with one customer and a `bill` function that
 * inserts ledger rows directly, so the expected sums depend on known entries only.
 */
import { randomUUID } from 'node:crypto'
import { expect, test } from 'vitest'
import { sql } from '../sql.ts'
import { testCompany } from '../testing.ts'

/**
 * The tables hold yuan times 10,000; what goes through `ask` is in plain yuan.
 */
const yuan = (amount: number) => amount * 10_000

/** A company whose customer buys, returns and pays; a bill is written straight into the books. */
function books() {
  const company = testCompany()
  const { db, ask, userId } = company
  const { companyId, branchId } = db.one(sql`SELECT companyId, branchId FROM User WHERE userId = ${userId}`)!
  const { classId } = ask('CustomClass/RootQuery')
  const customId: string = ask('Custom/Save', { customName: '老王面馆', classId, initAmt: 50 })

  // `due` may be negative for a return: the ledger entry keeps the sign, while the document stores
  // the bare amount.
  function bill(type: number, busiDate: string, due: number, paid = 0, discount = 0): string {
    const docId = randomUUID()
    const doc = { docId, companyId, type, busiDate, partnerId: customId }
    const people = { branchId, busiUserId: userId, createUserId: userId, createTime: busiDate }
    db.insert('Doc', { ...doc, ...people, code: docId, dueAmt: yuan(Math.abs(due)) })
    const amounts = { arrearsAmt: yuan(due), paidAmt: yuan(paid), discountAmt: yuan(discount) }
    db.insert('PartnerMove', { ...doc, ...amounts })
    return docId
  }
  return { ...company, customId, bill }
}

test('a balance is made of its parts, in the list, in the total and with the customer', () => {
  const { ask, customId, bill, db } = books()
  bill(201, '2026-03-01', 100.05, 30)
  bill(202, '2026-03-02', -20, -5)
  bill(103, '2026-03-03', 0, 60, 1)
  // Were this entry counted, it would add 999 to the sums; the mark set on the next line has to
  // keep it out.
  const voided = bill(201, '2026-03-04', 999)
  db.run(sql`UPDATE PartnerMove SET isWriteBack = 1 WHERE docId = ${voided}`)

  // The bill leaves 70.05 and the return takes off 15, since 5 of its 20 were paid back: 55.05.
  // With the opening 50, less 60 received and 1 discount, 44.05 remain.
  const parts = { initAmt: 50, prepaidAmt: 0, addAmt: 55.05, receiveAmt: 60, discountAmt: 1, totalAmt: 44.05 }
  const owing = { queryReceiveableType: 1, status: 0, sortOrder: 'totalAmt' }
  expect(ask('CustomReceivable/PageQuery', owing)).toMatchObject({ total: 1, list: [{ customId, ...parts }] })
  expect(ask('CustomReceivable/TotalSum')).toMatchObject(parts)
  expect(ask('Custom/Detail', { customId }).totalAmt).toBe(44.05)

  // Whoever is stopped owes all the same: status 0 asks for everybody, 1 for the stopped ones alone.
  const found = (asked: object) => [
    ask('CustomReceivable/PageQuery', asked).total,
    ask('CustomReceivable/TotalSum', asked).totalAmt,
  ]
  // Nobody is stopped yet, so the filter finds no one and the total is 0, not null.
  expect(found({ status: 1 })).toEqual([0, 0])
  ask('Custom/Update', { customId, status: 1 })
  expect([found(owing), found({ status: 1 })]).toEqual([
    [1, 44.05],
    [1, 44.05],
  ])

  // Looked up by his code he is found, and never another one.
  const { customCode } = ask('Custom/Detail', { customId })
  // The neighbour's name contains the first customer's code, so a search within names could find
  // both.
  ask('Custom/Save', { customName: `${customCode}的邻居`, classId: ask('CustomClass/RootQuery').classId })
  expect(ask('CustomReceivable/PageQuery', { searchKey: customCode, status: 0 }).list).toMatchObject([
    { customId },
  ])
})

test('a bill is invoiced as long as it has an invoice, whatever the phone says', () => {
  const { ask, bill, db } = books()
  const busiId = bill(201, '2026-03-01', 100)
  // Sends `isInvoice: 0` each time, so the states expected below can only come from the stored
  // invoices.
  const save = (record: object) =>
    ask('Invoice/SaveOrUpdate', { busiId, busiType: 201, isInvoice: 0, sysInvoiceRecordList: [record] })
  const state = () => db.value(sql`SELECT isInvoice FROM Doc WHERE docId = ${busiId}`)

  expect(() => save({ invoiceAmt: '' })).toThrow('请输入开票金额')
  // The `formId` stays the same when the form is sent twice, and the list must then hold a single
  // record.
  const first = { formId: randomUUID(), invoiceAmt: 30, code: '', invoiceDate: '2026-03-02 08:00:00' }
  save(first)
  save(first) // its reply was lost
  const [record, ...others] = ask('Invoice/List', { busiId })
  expect(others).toEqual([])
  expect(record).toMatchObject({
    invoiceAmt: 30,
    code: null,
    invoiceDate: '2026-03-02T08:00:00',
    busiUserName: '管理员',
  })
  // 2 while an invoice stands, and 1 again once the only one is deleted.
  expect(state()).toBe(2)
  save({ ...record, isDel: 1 })
  expect(state()).toBe(1)
  expect(() => ask('Invoice/List', { busiId: randomUUID() })).toThrow('单据不存在')
})
