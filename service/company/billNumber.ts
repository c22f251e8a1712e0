import { writing, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import { prefixOf, types } from '../recordTypes.ts'
import { refuseIf } from '../refusal.ts'
import { sql, type Sql } from '../sql.ts'
import { today } from '../time.ts'

/** Records whose numbers are also typed by hand: one that is taken is passed over. */
const typedNumbers: Record<number, (code: string) => Sql> = {
  [types.product]: code => sql`Product WHERE productCode = ${code} AND isDel = 0`,
  [types.custom]: code => sql`Custom WHERE customCode = ${code}`,
  [types.supplier]: code => sql`Supplier WHERE supplierCode = ${code}`,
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
      sql`INSERT INTO Billno (companyId, busiType, lastNo) VALUES (${companyId}, ${busiType}, ${first})
        ON CONFLICT DO UPDATE SET lastNo = max(lastNo + 1, excluded.lastNo) RETURNING lastNo`,
    )
    const code = prefix + String(number).padStart(4, '0')
    if (!taken || !db.one(sql`SELECT 1 FROM ${taken(code)} AND companyId = ${companyId}`)) return code
  }
}

export const billNumber: Actions = {
  'Billno/Generator': writing.signedIn(({ db, user, body }) =>
    nextNumber(db, user.companyId, body.whole('busiType')),
  ),
}
