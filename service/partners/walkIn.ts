import type { Database } from '../database.ts'
import { leftAmt } from '../documents/open.ts'
import { walkInCode } from '../people/newCompany.ts'
import { types } from '../recordTypes.ts'
import { raw, sql } from '../sql.ts'
import { balance, customKind } from './partner.ts'

/**
 * The walk-in customer is whoever comes in, many people: none of them has a last price, pays for the others or leaves
 * money here for them. Whom new bills are proposed for is another question.
 */
export const isWalkIn = (db: Database, customId: string | null): boolean =>
  !!db.value(sql`SELECT isWalkIn FROM Custom WHERE customId = ${customId}`)

/**
 * Whom the company was opened with stays who he is, whatever is entered of him. Any other is whoever comes in once he
 * is the default while nothing is known of him and he has not traded yet, until something is.
 */
export function settleWalkIn(db: Database, customId: string): void {
  db.run(
    sql`UPDATE Custom SET isWalkIn = phone = '' AND gradeId IS NULL AND maxArrears IS NULL
      AND repaymentDate IS NULL
        AND initAmt = 0 AND prepaidAmt = 0 AND (isWalkIn OR (
          isDefault AND NOT EXISTS (SELECT 1 FROM Doc WHERE partnerId = customId AND isWriteBack = 0)))
      WHERE customId = ${customId} AND customCode != '${raw(walkInCode)}'`,
  )
}

/**
 * What strangers can still pay: all that is owed, or what is open of their bills where that is more. The deposit that one
 * of them left here pays for no other. Money that is still to be written off by hand has paid for what was open by then.
 */
export const strangersOwe = (db: Database, customId: string): number =>
  db.value(
    sql`WITH open AS (SELECT type, createTime, ${leftAmt} AS rest FROM Doc WHERE partnerId = ${customId})
      SELECT max(0, ${balance(customKind)}, (
        SELECT total(rest) FROM open WHERE rest > 0
          OR type = ${types.receipt} AND createTime >= (SELECT min(createTime) FROM open WHERE rest > 0)))
      FROM Custom p WHERE customId = ${customId}`,
  )
