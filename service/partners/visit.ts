import { randomUUID } from 'node:crypto'
import { concerned, writing, type Actions, type Call } from '../action.ts'
import { knownRecord } from '../masterRecords.ts'
import { pageOf, Where } from '../query.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'
import { visibleCustoms } from './custom.ts'
import { balance, customKind } from './partner.ts'

/** With what the visit popup shows of the customer, as an open visit can be taken up again. */
const columns = raw`visitId, customId, customName, userName, iif(signOutTime IS NULL, 0, 1) AS signStatus,
  signInTime, signInAddr, signOutTime, signOutAddr, imageUrl, v.remark, p.branchId, p.phone, p.address, gradeName,
  repaymentDate, maxArrears / 1e4 AS maxArrears, p.initAmt / 1e4 AS initAmt, p.prepaidAmt / 1e4 AS prepaidAmt,
  ${balance(customKind)} / 1e4 AS totalAmt`
const from = raw`CustomVisit v JOIN Custom p USING (customId) JOIN User ON User.userId = v.userId
  LEFT JOIN CustomGrade ON CustomGrade.gradeId = p.gradeId`

/** The visit that the body names, for whoever made it and for the main account. */
function ownVisit(call: Call) {
  const { user, body } = call
  const visit = knownRecord(call, 'CustomVisit', body.text('visitId'))
  refuseIf(visit.userId !== user.userId && !user.isAdmin, '只能修改自己的拜访记录')
  return visit
}

export const visit: Actions = {
  'CustomVisit/PageQuery': concerned(customKind.work, call => {
    const { db, user, body } = call
    const visible = visibleCustoms(call)
    // While a visit is open there is no other: it can be ended, though the customer is a colleague's by now.
    const where = new Where(sql`p.companyId = ${user.companyId}`)
      .and(sql`${visible} OR v.userId = ${user.userId} AND signOutTime IS NULL`)
      .andIf(sql`customId = ${body.text('customId')}`)
      .andIf(sql`v.userId = ${body.text('userId')}`)
      .andIf(sql`p.branchId = ${body.text('queryBranchId')}`)
      .andIf(sql`(signOutTime IS NOT NULL) = CAST(${body.text('signStatus')} AS INTEGER)`)
      .days(body, 'signInTime')
      .search(body.text('searchKey'), 'customName', 'p.phone')
    return pageOf(db, body, { select: columns, from, where, order: sql`signInTime DESC, visitId` })
  }),

  'CustomVisit/SignIn': writing.allowed('custom.see', call => {
    const { db, user, body } = call
    const where = visibleCustoms(call).and(sql`customId = ${body.text('customId')} AND p.isDel = 0`)
    const { customId } = orRefuse(
      db.one(sql`SELECT customId FROM Custom p WHERE ${where}`),
      '客户不存在或已删除',
    )
    // The main account may open a visit for somebody whose phone is dead; everybody else is in one place at a time.
    const isElsewhere = db.one(
      sql`SELECT 1 FROM CustomVisit WHERE userId = ${user.userId} AND signOutTime IS NULL`,
    )
    refuseIf(!user.isAdmin && isElsewhere, '当前有未签退，不允许再次拜访！')
    db.insert('CustomVisit', {
      visitId: randomUUID(),
      companyId: user.companyId,
      customId,
      userId: user.userId,
      signInTime: now(),
      signInAddr: body.text('signInAddr') || null,
      remark: body.text('remark') || null,
    })
  }),

  'CustomVisit/SignOut': writing.allowed('custom.see', call => {
    const { visitId, signOutTime } = ownVisit(call)
    refuseIf(signOutTime, '此次拜访已签退')
    call.db.update(
      'CustomVisit',
      {
        signOutTime: now(),
        signOutAddr: call.body.text('signOutAddr') || null,
        remark: call.body.text('remark') || null,
      },
      { visitId },
    )
  }),

  /** What was added to a visit when its page was left: the whole list of its pictures, and the remark. */
  'CustomVisit/SignUpload': writing.allowed('custom.see', call => {
    const { visitId } = ownVisit(call)
    const { db, body } = call
    const added = body.said(false, {
      imageUrl: () => body.texts('imageUrl').join(';') || null,
      remark: () => body.text('remark') || null,
    })
    db.update('CustomVisit', added, { visitId })
  }),
}
