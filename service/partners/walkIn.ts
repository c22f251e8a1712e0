import type { Database } from '../database.ts'
import { leftAmt } from '../documents/open.ts'
import { walkInCode } from '../people/newCompany.ts'
import { types } from '../recordTypes.ts'
import { balance, customKind } from './partner.ts'

/**
 * The walk-in customer is many people: none of them has a last price, pays for the others or leaves money here for them.
 * Whom new bills are proposed for is another question.
 */
export const isWalkIn = (db: Database, customId: string | null): boolean =>
  !!db.value('SELECT isWalkIn FROM Custom WHERE customId = ?', customId)

/**
 * A store without a walk-in customer gets its own with the first default one of whom nothing is known. With a phone, a
 * grade or credit terms he is somebody, and so is who has traded before.
 */
export function settleWalkIn(db: Database, customId: string): void {
  db.run(
    `UPDATE Custom SET isWalkIn = customCode = '${walkInCode}' OR (
       phone = '' AND gradeId IS NULL AND maxArrears IS NULL AND repaymentDate IS NULL AND (isWalkIn OR (
         isDefault AND NOT EXISTS (SELECT 1 FROM PartnerMove WHERE partnerId = customId) AND NOT EXISTS (
           SELECT 1 FROM Custom own
           WHERE own.companyId = Custom.companyId AND own.branchId = Custom.branchId AND own.isWalkIn = 1
             AND own.status = 0 AND own.isDel = 0))))
     WHERE customId = ?`,
    customId,
  )
}

/**
 * What strangers can still pay: all that is owed, or what is open of their bills where that is more. The deposit that one
 * of them left here pays for no other. Money that is still to be written off by hand has paid for what was open by then.
 */
export const strangersOwe = (db: Database, customId: string): number =>
  db.value(
    `WITH open AS (SELECT type, createTime, ${leftAmt} AS rest FROM Doc WHERE partnerId = ?1)
     SELECT max(0, ${balance(customKind)}, (
       SELECT total(rest) FROM open WHERE rest > 0
         OR type = ${types.receipt} AND createTime >= (SELECT min(createTime) FROM open WHERE rest > 0)))
     FROM Custom p WHERE customId = ?1`,
    customId,
  )
