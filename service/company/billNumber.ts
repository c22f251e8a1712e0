import { writing, type Actions } from '../action.ts'
import type { Database } from '../database.ts'
import { refuseIf } from '../refusal.ts'
import { today } from '../time.ts'

/** What the numbers of each kind of record begin with. */
const prefixes: Record<number, string> = {
  100: 'SP',
  101: 'KH',
  102: 'GYS',
  103: 'SK',
  104: 'FK',
  105: 'SR',
  106: 'ZC',
  107: 'CZ',
  108: 'JC',
  200: 'YS',
  201: 'XS',
  202: 'XT',
  210: 'DD',
  250: 'HH',
  300: 'YG',
  301: 'JH',
  302: 'JT',
  400: 'PD',
  500: 'ZZ',
  600: 'CK',
  700: 'RK',
  800: 'ZH',
  850: 'DB',
}

/** Records whose numbers are also typed by hand: one that is taken is passed over. */
const typedNumbers: Record<number, string> = {
  100: 'SELECT 1 FROM Product WHERE companyId = ? AND productCode = ? AND isDel = 0',
  101: 'SELECT 1 FROM Custom WHERE companyId = ? AND customCode = ?',
  102: 'SELECT 1 FROM Supplier WHERE companyId = ? AND supplierCode = ?',
}

/**
 * The next number of a kind, never given out twice: "KH0012" for goods and partners, "XS202506180037" for documents,
 * which begin at 1 every day. A number that is not used leaves a gap.
 */
export function nextNumber(db: Database, companyId: string, busiType: number): string {
  const prefix = prefixes[busiType]
  refuseIf(!prefix, '没有此单据类型')
  const first = busiType < 103 ? 1 : Number(today().replaceAll('-', '')) * 10_000 + 1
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
