/** What lies on account `a`. */
export const balance = `coalesce((SELECT sum(amt) FROM MoneyMove m WHERE m.accountId = a.accountId AND isWriteBack = 0), 0)`
