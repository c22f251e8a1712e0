import { writing, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import { prefixOf, types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { today } from '../time.ts'

/** Records whose numbers are also typed by hand: one that is taken is passed over. */
const typedNumbers: Record<number, string> = {
  [types.product]: 'SELECT 1 FROM Product WHERE companyId = ? AND productCode = ? AND isDel = 0',
  [types.custom]: 'SELECT 1 FROM Custom WHERE companyId = ? AND customCode = ?',
  [types.supplier]: 'SELECT 1 FROM Supplier WHERE companyId = ? AND supplierCode = ?',
}

/**
 * The next number of a kind, never given out twice: "KH0012" for goods and partners, "XS202506180037" for documents,
 * which begin at 1 every day. A number that is not used leaves a gap.
 */
export function nextNumber(db: Database, companyId: string, busiType: number): string {
  const prefix = prefixOf(busiType)
  refuseIf(!prefix, '没有此单据类型')
  const first = typedNumbers[busiType] ? 1 : Number(today().replaceAll('-', '')) * 10_000 + 1
  const taken = typedNumbers[busiType]
  for (;;) {
    const number = db.value(
      `INSERT INTO Billno (companyId, busiType, lastNo) VALUES (?, ?, ?)
       ON CONFLICT DO UPDATE SET lastNo = max(lastNo + 1, excluded.lastNo) RETURNING lastNo`,
      companyId,
      busiType,
      first,
    )
    const code = prefix + String(number).padStart(4, '0')
    if (!taken || !db.one(taken, companyId, code)) return code
  }
}

export const billNumber: Actions = {
  'Billno/Generator': writing.signedIn(({ db, user, body }) =>
    nextNumber(db, user.companyId, body.whole('busiType')),
  ),
}
