/*
 * Keeps the member grades of a company, each with one percentage for retail and one for wholesale.
 * Signed-in users may list them, but saving and updating also refuse a user who `keepsPrices`.
 * Both write what `written` reads, with the percentages checked by `percentFrom`.
 */
import { randomUUID } from 'node:crypto'
import { isPercentage } from '../../rules/lineCost.ts'
import { signedIn, writing, type Actions } from '../action.ts'
import { scale, type Body } from '../body.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/**
 * Answers the percentage as it is stored, multiplied by `scale`; only the check divides it again.
 * 90 is kept as 900000, which the list divides by 1e4 to show 90.
 */
function percentFrom(body: Body, field: string, missing: string): number {
  const percent = body.amount(field)
  refuseIf(percent === null, missing)
  refuseIf(!isPercentage(percent! / scale), '折扣率是百分比，九折请填90')
  return percent!
}

const written = (body: Body, isNew: boolean) =>
  body.said(isNew, {
    gradeName: () => body.required('gradeName', '请输入会员名称', 50),
    pfPrecent: () => percentFrom(body, 'pfPrecent', '请输入批发折扣率！'),
    precent: () => percentFrom(body, 'precent', '请输入零售折扣率！'),
    status: () => body.flag('status'),
  })

/** Member grades: with 90 a customer buys at 90 % of the price, so they are for who may change prices. */
export const customGrade: Actions = {
  'CustomGrade/List': signedIn(({ db, user, body }) =>
    db.all(
      sql`SELECT gradeId, gradeName, precent / 1e4 AS precent, pfPrecent / 1e4 AS pfPrecent, status, 0 AS isDel
        FROM CustomGrade WHERE companyId = ${user.companyId} AND status = ${body.flag('status')}
        ORDER BY gradeName, gradeId`,
    ),
  ),

  'CustomGrade/Save': writing.allowed('custom.see', ({ db, user, body }) => {
    refuseIf(user.keepsPrices, '无修改价格权限！')
    const gradeId = randomUUID()
    db.insert('CustomGrade', { gradeId, companyId: user.companyId, ...written(body, true) })
    return gradeId
  }),

  'CustomGrade/Update': writing.allowed('custom.see', ({ db, user, body }) => {
    refuseIf(user.keepsPrices, '无修改价格权限！')
    // With the company in the key, a grade of another company matches no row and is refused like
    // one that does not exist.
    const key = { gradeId: body.text('gradeId'), companyId: user.companyId }
    refuseIf(!db.update('CustomGrade', written(body, false), key), '会员等级不存在')
  }),
}
