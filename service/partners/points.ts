/*
 * Lists, spends and sets customers' points, with PointMove as the ledger. A row with positive
 * points adds, one with negative points takes away, and one marked isWriteBack no longer counts.
 * Points are stored in ten-thousandths and divided by 1e4 where they are listed. Exchanges and
 * openings are written here, while the flow also shows rows that belong to sales and returns.
 * Requests that concern one customer first check that the caller may see or change him.
 */
import { randomUUID } from 'node:crypto'
import { isDeepStrictEqual } from 'node:util'
import { allowed, writing, type Actions, type Call } from '../action.ts'
import type { Row } from '../database.ts'
import { pageOf, Where } from '../query.ts'
import { types } from '../recordTypes.ts'
import { orRefuse, refuseIf, Refusal } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'
import { customToChange, visibleCustoms } from './custom.ts'
import { pointsLeft } from './earnedPoints.ts'
import { isWalkIn } from './walkIn.ts'

const [exchange, opening] = [types.pointsExchange, types.customDebt]

/**
 * Sums part of the ledger for customer `p`, and gives 0 rather than NULL when no row fits. The
 * condition becomes part of the SQL text as it is, so it must be a fixed string, never something a
 * user sent. With '-' as the sign, what was taken is told as a positive number: −510000 becomes
 * 51.
 */
const sum = (condition: string, sign = '') =>
  raw`coalesce((SELECT sum(${sign}points) FROM PointMove
    WHERE customId = p.customId AND isWriteBack = 0 AND ${condition}), 0) / 1e4`

/** The customer that the body names, with the points that he has left. */
function customOf(call: Call): Row {
  // A customer whom the caller may not see is answered like one who does not exist. The points
  // stay in ten-thousandths here, as SaveExchange compares them with an amount in the same unit.
  const where = visibleCustoms(call).and(sql`customId = ${call.body.text('customId')} AND isDel = 0`)
  return orRefuse(
    call.db.one(sql`SELECT customId, ${pointsLeft} AS points FROM Custom p WHERE ${where}`),
    '客户不存在或已删除',
  )
}

export const points: Actions = {
  /** Customers who ever had points, those with the most first; one who is asked for is always told. */
  'CustomPoint/PageQuery': allowed('points.see', call => {
    const { db, body } = call
    const customId = body.text('customId')
    // An empty busiDate marks the opening, which is why addPoints leaves it out. The total need
    // not equal initial plus added minus taken: when more was spent than is still earned, it stops
    // at 0.
    return pageOf(db, body, {
      select: sql`customId, customName, ${sum("busiDate = ''")} AS initPoints,
        ${sum("busiDate != '' AND points > 0")} AS addPoints, ${sum('points < 0', '-')} AS subPoints,
        ${pointsLeft} / 1e4 AS totalPoints`,
      from: sql`Custom p`,
      where: visibleCustoms(call)
        .and(sql`isDel = 0`)
        .and(
          customId
            ? sql`customId = ${customId}`
            : sql`isWalkIn = 0 AND EXISTS (SELECT 1 FROM PointMove WHERE customId = p.customId AND isWriteBack = 0)`,
        ),
      order: sql`totalPoints DESC, customCode`,
    })
  }),

  /** Everything that changed a customer's points, newest first, with what he had then. */
  'CustomPoint/PageQueryFlow': allowed('points.see', call => {
    const { db, body } = call
    const { customId } = customOf(call)
    // The balance of a row sums what counts up to and including it, by date and then by moveId,
    // the same order as the list. With an opening of 10, a sale of 60, a return of 12 and an
    // exchange of 51 it runs 10, 70, 58, 7. The opening's empty date sorts before all others and
    // is told as null. Unless only exchanges are asked for, the condition on the type is null and
    // falls away.
    return pageOf(db, body, {
      select: sql`m.type AS busiType, coalesce(m.docId, exchangeId) AS busiId, coalesce(code, '') AS busiCode,
        CASE m.type WHEN ${types.sale} THEN '销售' WHEN ${types.saleReturn} THEN '销售退货'
          WHEN ${exchange} THEN '积分兑换' ELSE '期初积分' END AS busiName,
        nullif(m.busiDate, '') AS busiDate, max(points, 0) / 1e4 AS addPoints, max(-points, 0) / 1e4 AS subPoints,
        (SELECT max(sum(points), 0) FROM PointMove WHERE customId = m.customId AND isWriteBack = 0
          AND (busiDate, moveId) <= (m.busiDate, m.moveId)) / 1e4 AS currentPoints,
        m.remark`,
      from: sql`PointMove m LEFT JOIN Doc USING (docId)`,
      where: new Where(sql`m.customId = ${customId} AND m.isWriteBack = 0`).andIf(
        sql`m.type = ${body.flag('isQueryJFDH') ? exchange : null}`,
      ),
      order: sql`m.busiDate DESC, m.moveId DESC`,
    })
  }),

  /** A customer gets something for his points, never for more than he has. */
  'CustomPoint/SaveExchange': writing.allowed('points.add', call => {
    const { db, user, body } = call
    const { companyId } = user
    const taken = body.amount('subPoints') ?? 0
    if (taken <= 0) throw new Refusal('输入本次扣除积分值', '', 'subPoints')
    const remark = body.required('remark', '输入本次兑换商品描述', 255)
    const exchangeId = body.text('busiId', 50) || randomUUID()
    // This must come before the balance is checked: a repeated request for 51 would otherwise be
    // refused because the first one left only 7.
    const savedBefore = db.one(
      sql`SELECT customId, points, remark FROM PointMove
        WHERE companyId = ${companyId} AND exchangeId = ${exchangeId} AND isWriteBack = 0`,
    )
    if (savedBefore) {
      const sent = { customId: body.text('customId'), points: -taken, remark }
      // isDeepStrictEqual compares prototypes too, so the row is copied into a plain object first.
      // If all is the same, the request ends quietly and nothing is taken twice.
      const isSame = isDeepStrictEqual({ ...savedBefore }, sent)
      return refuseIf(!isSame, '此兑换已经保存过，内容与现在不同，请核对兑换流水')
    }
    const { customId, points } = customOf(call)
    // Spending exactly what is left is allowed.
    if (taken > points) throw new Refusal('本次扣减分值，不得大于结余积分', '', 'subPoints')
    // One that was deleted is made again when it is sent again.
    db.run(sql`DELETE FROM PointMove WHERE companyId = ${companyId} AND exchangeId = ${exchangeId}`)
    db.insert('PointMove', {
      companyId,
      customId,
      exchangeId,
      remark,
      type: exchange,
      busiDate: now(),
      points: -taken,
    })
  }),

  'CustomPoint/RemoveExchange': writing.allowed(['points.see', 'points.add'], call => {
    const where = visibleCustoms(call).and(sql`exchangeId = ${call.body.text('busiId')} AND isWriteBack = 0`)
    const { moveId } = orRefuse(
      call.db.one(sql`SELECT moveId FROM PointMove JOIN Custom p USING (customId) WHERE ${where}`),
      '兑换记录不存在或已删除',
    )
    // The row stays but no longer counts, so the points are back, and removing it a second time
    // finds nothing.
    call.db.update('PointMove', { isWriteBack: 1 }, { moveId })
  }),

  /** Sets what each customer begins with; it adds nothing. */
  'CustomPoint/BatchSetInitPoints': writing.allowed('points.change', call => {
    const { db, user, body } = call
    const { companyId } = user
    for (const row of body.rows('customInitPointsArrays')) {
      const points = row.amount('initPoints')
      // A missing number is refused, whereas 0 is a valid answer that clears the opening.
      if (points === null) throw new Refusal('请输入期初积分值', '', 'initPoints')
      if (points < 0) throw new Refusal('期初积分值不能为负数', '', 'initPoints')
      const customId = customToChange(call, row.text('customId'))
      refuseIf(points && isWalkIn(db, customId), '散客不累计积分')
      // The old opening goes first, so setting 10 twice leaves 10, not 20.
      db.run(sql`DELETE FROM PointMove WHERE customId = ${customId} AND type = ${opening}`)
      // For 0 no row is written, so a customer without other moves does not appear in the list of
      // those with points.
      if (points) db.insert('PointMove', { companyId, customId, type: opening, busiDate: '', points })
    }
  }),
}
