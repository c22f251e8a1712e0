/*
 * Answers the requests to list, show, add and change suppliers. The rules shared with customers
 * are in partner.ts; what is added here is the columns to read and the limit to the user's own
 * company. Reading is open to those whose work needs suppliers, while the right to change is
 * checked inside changePartner, column by column.
 */
import { concerned, writing, type Actions, type Call } from '../action.ts'
import { settleOpening } from '../documents/settle.ts'
import { pageOf, Where } from '../query.ts'
import { orRefuse } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { addPartner, balance, changePartner, narrow, supplierKind } from './partner.ts'

/**
 * Money is stored in ten-thousandths. What is owed is summed from the supplier's moves at each
 * reading.
 */
const columns = raw`supplierId, supplierCode, supplierName, p.classId, className, p.phone, p.address, p.remark,
  p.status, p.initAmt / 1e4 AS initAmt, p.prepaidAmt / 1e4 AS prepaidAmt,
  ${balance(supplierKind)} / 1e4 AS totalAmt, p.branchId, branchName`

/**
 * The page count reads Supplier alone, so it agrees with the rows only while each supplier has its
 * class and its branch.
 */
const from = raw`Supplier p JOIN ClassNode USING (classId) JOIN Branch ON Branch.branchId = p.branchId`

const ofCompany = ({ user }: Call) => new Where(sql`p.companyId = ${user.companyId}`)

export const supplier: Actions = {
  // Suppliers belong to nobody: every user sees them all.
  'Supplier/PageQuery': concerned(supplierKind.work, call => {
    const { db, body } = call
    const where = narrow(call, supplierKind, ofCompany(call)).andIf(sql`p.status = ${body.text('status')}`)
    return pageOf(db, body, {
      select: columns,
      from,
      counted: sql`Supplier p`,
      where,
      order: sql`p.createTime DESC, supplierCode DESC`,
    })
  }),

  'Supplier/Detail': concerned(supplierKind.work, ({ db, user, body }) =>
    orRefuse(
      db.one(
        sql`SELECT ${columns} FROM ${from}
          WHERE supplierId = ${body.text('supplierId')} AND p.companyId = ${user.companyId} AND p.isDel = 0`,
      ),
      '供应商不存在或已删除',
    ),
  ),

  'Supplier/Save': writing.allowed('supplier.add', call => addPartner(call, supplierKind, ofCompany(call))),

  'Supplier/Update': writing.signedIn(call =>
    settleOpening(call, 'Supplier', changePartner(call, supplierKind, ofCompany(call))),
  ),
}
