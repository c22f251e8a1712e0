import type { Database } from '../database.ts'

/** The number of the walk-in customer whom a company is opened with. */
export const walkInCode = 'KH000'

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
