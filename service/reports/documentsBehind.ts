import { allowed, type Actions, type Call } from '../action.ts'
import type { Right } from '../people/menus.ts'
import { pageOf, Where } from '../query.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { ownDocuments } from '../scope.ts'
import { raw, sql, type Sql } from '../sql.ts'
import { asksForGoods, counted, linesOf, type Subject } from './figures.ts'

/**
 * The documents that make up a figure of a report, each with what it adds, and their sum. They are asked for with the
 * filters of the report and read by the very terms that it adds up, so the sum is the figure.
 */
export function documentsBehind(
  report: string,
  rights: Right[],
  subjectOf: Subject | ((call: Call) => Subject),
  {
    documents: ownOf = ownDocuments,
    isHidden,
  }: { documents?: typeof ownDocuments; isHidden?: (call: Call, figure: string) => boolean } = {},
): Actions {
  /** Documents, or of some goods what their lines come to, with what each adds to the figure. */
  function parts(call: Call): { part: Sql; from: Sql; where: Where } {
    const figure = call.body.text('figure')
    const subject = typeof subjectOf === 'function' ? subjectOf(call) : subjectOf
    const ofLines = asksForGoods(call) && subject.ofLines
    const figures = ofLines || subject.ofDocuments
    refuseIf(isHidden?.(call, figure), '无此操作权限')
    const amt = orRefuse(Object.hasOwn(figures, figure) ? figures[figure] : undefined, '没有此项数据')
    const documents = counted(call, subject, ownOf(call.user))
    if (!ofLines) return { part: raw`(${amt})`, from: sql`Doc`, where: documents.and(raw`(${amt}) != 0`) }
    const lines = linesOf(call, documents)
    return {
      part: sql`part`,
      from: sql`(SELECT docId, sum(${raw(amt)}) AS part FROM Doc JOIN DocLine USING (docId)
        WHERE ${lines} GROUP BY docId) JOIN Doc USING (docId)`,
      where: new Where(sql`part != 0`),
    }
  }

  return {
    [`${report}/PageQueryForBill`]: allowed(rights, call => {
      const { part, ...documents } = parts(call)
      return pageOf(call.db, call.body, {
        // Looked up for the page alone: joined, they would be for every document of the year that is put in order.
        select: sql`docId AS busiId, type AS busiType, code AS busiCode, busiDate, ${part} / 1e4 AS amt,
          coalesce((SELECT customName FROM Custom WHERE customId = partnerId),
            (SELECT supplierName FROM Supplier WHERE supplierId = partnerId)) AS partnerName,
          (SELECT userName FROM User WHERE userId = busiUserId) AS busiUserName`,
        ...documents,
        order: sql`busiDate DESC, docId`,
      })
    }),

    [`${report}/PageQueryForBillTotal`]: allowed(rights, call => {
      const { part, from, where } = parts(call)
      return call.db.value(sql`SELECT total(${part}) / 1e4 FROM ${from} WHERE ${where}`)
    }),
  }
}
