import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import { refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'

const label = 2
/** A shop without a name begins with its owner's phone above its receipts, until it has one. */
const value = raw`iif(code = 'header' AND companyName != ''
  AND value IN (SELECT loginName FROM User WHERE companyId = Company.companyId AND isAdmin = 1), companyName,
  value) AS value`

/** A company begins without any: the settings pages write them when they are first opened. */
export const printSettings: Actions = {
  'PrintSetting/List': signedIn(({ db, user, body }) =>
    db.all(
      sql`SELECT setId, code, ${value}, 0 AS status, 0 AS isDel FROM PrintSetting JOIN Company USING (companyId)
        WHERE companyId = ${user.companyId} AND type = ${body.whole('type')}
          AND busiType = ${body.whole('busiType')} ORDER BY code`,
    ),
  ),

  'PrintSetting/SaveOrUpdate': writing.signedIn(({ db, user, body }) => {
    const type = body.whole('type')
    refuseIf(!user.isAdmin && !(type === label && user.may('product.add')), '无此操作权限')
    for (const row of body.rows('settingList', 100))
      db.run(
        sql`INSERT INTO PrintSetting (setId, companyId, type, busiType, code, value)
          VALUES (${randomUUID()}, ${user.companyId}, ${type}, ${body.whole('busiType')},
          ${row.required('code', '缺少参数编码', 50)}, ${row.text('value')})
          ON CONFLICT (companyId, type, busiType, code) DO UPDATE SET value = excluded.value`,
      )
  }),
}
