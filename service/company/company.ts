/*
 * Shows the signed-in user's company and changes its details. Both actions take the company from
 * the session and not from the request, so nobody can name another one.
 */
import { signedIn, writing, type Actions } from '../action.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

export const company: Actions = {
  'Company/Detail': signedIn(({ db, user }) =>
    db.one(
      sql`SELECT companyId, companyName, companyLogo, companyPhone, companyAddress, industry, productType
        FROM Company WHERE companyId = ${user.companyId}`,
    ),
  ),

  'Company/Update': writing.mainOnly(({ db, user, body }) => {
    // Undefined means not sent, and passes the check. The range 1 to 9 matches the nine
    // `industries` in maker.ts, whose codes are their positions from 1.
    const industry = body.has('industry') ? body.whole('industry', 1) : undefined
    refuseIf(industry !== undefined && (industry < 1 || industry > 9), '行业不存在')
    db.update(
      'Company',
      {
        companyName: body.textIfSent('companyName', 100),
        companyLogo: body.has('companyLogo') ? body.text('companyLogo') || null : undefined,
        companyPhone: body.textIfSent('companyPhone', 50),
        companyAddress: body.textIfSent('companyAddress'),
        industry,
      },
      { companyId: user.companyId },
    )
  }),
}
