import { raw } from '../sql.ts'
/** What lies on account `a`. */
export const balance = raw`coalesce((SELECT sum(amt) FROM MoneyMove m
  WHERE m.accountId = a.accountId AND isWriteBack = 0), 0)`
