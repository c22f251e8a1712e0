import { concerned, writing, type Actions, type Call } from '../action.ts'
import { scale } from '../body.ts'
import { settleOpening } from '../documents/settle.ts'
import { isSoldHere } from '../documents/sources.ts'
import { changedColumns, keepOneDefault, type Named } from '../masterRecords.ts'
import type { User } from '../people/session.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { pageOf, Where } from '../query.ts'
import { isOfOtherStore } from '../scope.ts'
import { raw, sql, type Sql } from '../sql.ts'
import { pointsLeft } from './earnedPoints.ts'
import { addPartner, balance, changePartner, customKind, idFrom, narrow, tradesWith } from './partner.ts'
import { settleWalkIn, strangersOwe } from './walkIn.ts'

const columns = raw`customId, customCode, customName, p.classId, className, p.phone, p.address, loti, lati,
  p.remark, p.status, p.isDefault, isWalkIn, p.initAmt / 1e4 AS initAmt, p.prepaidAmt / 1e4 AS prepaidAmt,
  ${balance(customKind)} / 1e4 AS totalAmt, belongUserId, userName AS belongUserName, p.gradeId, gradeName,
  CustomGrade.status AS gradeStatus, precent / 1e4 AS precent, pfPrecent / 1e4 AS pfPrecent, accPeriodType,
  maxArrears / 1e4 AS maxArrears, repaymentDate, labelId, itemText AS labelText, shareFlag, branchShareFlag,
  ${pointsLeft} / 1e4 AS totalPoints, p.branchId, branchName, (
    SELECT CAST(subType AS INTEGER) FROM Doc WHERE partnerId = customId AND ${isSoldHere} AND subType IN ('0', '1')
    ORDER BY busiDate DESC, rowid DESC LIMIT 1) AS lastSaleType`

const from = raw`Custom p JOIN ClassNode USING (classId) JOIN Branch ON Branch.branchId = p.branchId
  LEFT JOIN User ON userId = belongUserId LEFT JOIN CustomGrade ON CustomGrade.gradeId = p.gradeId
  LEFT JOIN Dictionary ON dictId = labelId`

/**
 * Customers `p` who have this mark in a store: its own, or those of the head store where it has none. With the plus,
 * SQLite looks through those who have the mark, not through all who are there.
 */
const isMarkedIn = ({ companyId, branchId }: User, mark: Sql) =>
  sql`(p.${mark} = 1 AND p.branchId = (
    SELECT branchId FROM Custom c JOIN Branch b USING (branchId)
    WHERE c.companyId = ${companyId} AND c.${mark} = 1 AND +c.isDel = 0
    ORDER BY branchId = ${branchId} DESC, isMain DESC LIMIT 1))`
const isDefaultOf = (user: User) => isMarkedIn(user, sql`isDefault`)

/**
 * Customers `p` that the caller may see: his own, the shared ones, the default and the walk-in one; all for whoever bills
 * for others. A store goes on finding those it has traded with after they are shared no more, or it would miss what they
 * owe.
 */
export function visibleCustoms({ user, body }: Call): Where {
  const { companyId, branchId, userId } = user
  const where = new Where(sql`p.companyId = ${companyId}`)
  if (user.isAdmin) return where
  const isEverybodys = sql`(${isDefaultOf(user)} OR ${isMarkedIn(user, sql`isWalkIn`)})`
  if (user.isMultiStore)
    where.and(
      sql`p.branchId = ${branchId} OR p.shareFlag = 1 OR ${isEverybodys} OR ${tradesWith(customKind, branchId)}`,
    )
  const ownOnly =
    body.text('beglongUserId') || !(user.billsForOthers || user.seesOthersDocuments || user.branchAdmin)
  if (ownOnly)
    where.and(sql`belongUserId = ${userId} OR p.branchShareFlag = 1 OR p.shareFlag = 1 OR ${isEverybodys}`)
  return where
}

/** Whether the caller may see a customer. Having written a document for him opens nobody's record. */
export function seesCustom(call: Call, customId: string): boolean {
  const where = visibleCustoms(call).and(sql`customId = ${customId} AND p.isDel = 0`)
  return call.db.one(sql`SELECT 1 FROM Custom p WHERE ${where}`) !== undefined
}

/** A customer, the one that the body names unless told, if the caller may see him. */
export function customInReach(call: Call, customId = call.body.text('customId')): string {
  refuseIf(!customId, '请选择客户')
  refuseIf(!seesCustom(call, customId), '客户不存在或已删除')
  return customId
}

/** The same, to be changed: by his own store alone, however many trade with him. */
export function customToChange(call: Call, customId?: string): string {
  const reached = customInReach(call, customId)
  const custom = call.db.one(sql`SELECT branchId FROM Custom WHERE customId = ${reached}`)!
  refuseIf(isOfOtherStore(call.user, custom), '此客户属于其他门店，不可修改')
  return reached
}

/**
 * The conditions of the customer lists and pickers. The default customer is asked for by that alone, and must be in
 * use.
 */
function asked(call: Call): Where {
  const { body, user } = call
  const isDefault = body.flag('isDefault')
  const where = narrow(call, customKind, visibleCustoms(call))
  if (isDefault) where.and(isDefaultOf(user))
  return where
    .andIf(sql`p.status = ${body.text('status') || (isDefault ? 0 : '')}`)
    .andIf(sql`labelId = ${body.text('labelId')}`)
    .andIf(
      sql`NOT EXISTS (SELECT 1 FROM CustomVisit v
        WHERE v.customId = p.customId AND signInTime >= ${body.text('visitTimeStart').slice(0, 10)})`,
    )
}

/** Kilometres from `here`, near enough for a visit: a degree of latitude is 111 km, one of longitude shrinks northwards. */
const distance = raw`(111.2 * sqrt(pow(lati - north, 2) + pow((loti - east) * cos(radians(north)), 2)))`

/** Where the caller stands, if he asks for the customers around him. */
function hereOf({ body }: Call): [east: number, north: number] | undefined {
  const [east, north] = [body.number('moveLoti'), body.number('moveLati')]
  return body.number('distance') && east !== null && north !== null ? [east, north] : undefined
}

/** How long a customer may owe is decided by the main account; others may send what stands there. */
function termsFrom({ db, user, body }: Call) {
  const date = body.text('repaymentDate').slice(0, 10)
  refuseIf(date && !/^\d{4}-\d\d-\d\d$/.test(date), '账期日期不正确')
  const terms = {
    accPeriodType: body.has('accPeriodType') ? body.number('accPeriodType') : undefined,
    maxArrears: body.has('maxArrears') ? body.amount('maxArrears') : undefined,
    repaymentDate: body.has('repaymentDate') ? date || null : undefined,
  }
  if (terms.maxArrears && terms.maxArrears < 0) throw new Refusal('账期额度不能为负数', '', 'maxArrears')
  // Sales obey whichever of the two is there, so the one of other terms must go.
  if (terms.accPeriodType !== undefined && terms.accPeriodType !== 0) terms.maxArrears = null
  if (terms.accPeriodType !== undefined && terms.accPeriodType !== 1) terms.repaymentDate = null
  const agreed = db.one(
    sql`SELECT accPeriodType, maxArrears, repaymentDate FROM Custom WHERE customId = ${body.text('customId')}`,
  ) ?? { accPeriodType: null, maxArrears: null, repaymentDate: null }
  refuseIf(!user.isAdmin && changedColumns(agreed, terms).length, '客户账期由主账号设置')
  return terms
}

function ownFieldsFrom(call: Call) {
  const { body } = call
  const id = (field: string, table: Named, missing: string) =>
    body.has(field) ? idFrom(call, field, table, missing) : undefined
  const place = (field: string) => (body.has(field) ? body.text(field, 40) || null : undefined)
  return {
    belongUserId: id('belongUserId', 'User', '归属人不存在'),
    gradeId: id('gradeId', 'CustomGrade', '会员等级不存在'),
    labelId: id('labelId', 'Dictionary', '客户标签不存在'),
    loti: place('loti'),
    lati: place('lati'),
    shareFlag: body.flagIfSent('shareFlag'),
    branchShareFlag: body.flagIfSent('branchShareFlag'),
    isDefault: body.flagIfSent('isDefault'),
    ...termsFrom(call),
  }
}

export const custom: Actions = {
  'Custom/PageQuery': concerned(customKind.work, call => {
    const { db, body } = call
    const where = asked(call)
    const order = raw`p.createTime DESC, customCode DESC`
    const here = hereOf(call)
    if (!here) return pageOf(db, body, { select: columns, from, counted: sql`Custom p`, where, order })
    return pageOf(db, body, {
      select: columns,
      from: sql`${from} JOIN (SELECT ${here[0]} AS east, ${here[1]} AS north) here`,
      where: where.and(sql`loti IS NOT NULL AND ${distance} <= ${body.number('distance')}`),
      order: sql`${distance}, ${order}`,
    })
  }),

  'Custom/ListCountByLabelId': concerned(customKind.work, call => {
    const where = asked(call)
    return call.db.all(
      sql`SELECT labelId, itemText AS labelText, count(*) AS count
        FROM Custom p JOIN Dictionary ON dictId = labelId
        WHERE ${where} GROUP BY labelId ORDER BY itemText, labelId`,
    )
  }),

  'Custom/Detail': concerned(customKind.work, call => {
    const { db } = call
    const customId = customInReach(call)
    const custom = db.one(sql`SELECT ${columns} FROM ${from} WHERE customId = ${customId}`)!
    return custom.isWalkIn ? { ...custom, openAmt: strangersOwe(db, customId) / scale } : custom
  }),

  'Custom/Save': writing.allowed('custom.add', call => {
    const own = ownFieldsFrom(call)
    const customId = addPartner(call, customKind, visibleCustoms(call), {
      ...own,
      belongUserId: own.belongUserId ?? call.user.userId,
    })
    keepOneDefault(call, 'Custom', customId)
    settleWalkIn(call.db, customId)
    return customId
  }),

  'Custom/Update': writing.signedIn(call => {
    customToChange(call)
    const customId = changePartner(call, customKind, visibleCustoms(call), ownFieldsFrom(call))
    keepOneDefault(call, 'Custom', customId)
    settleWalkIn(call.db, customId)
    settleOpening(call, 'Custom', customId)
    if (call.body.flag('isDel')) call.db.run(sql`DELETE FROM CustomAddress WHERE customId = ${customId}`)
  }),
}
