import { signedIn, type Actions } from '../action.ts'
import { annexesOf, keepAnnex } from './annexes.ts'
import { found } from '../refusal.ts'

/** The records that pictures are added to after they were saved. */
const holders = `SELECT docId AS busiId, companyId FROM Doc UNION ALL SELECT customId, companyId FROM Custom
  UNION ALL SELECT supplierId, companyId FROM Supplier`

export const annex: Actions = {
  'Annex/List': signedIn(({ db, user, body }) => {
    const busiId = body.text('busiId')
    return annexesOf(db, user.companyId, busiId, body.text('detailId') || busiId)
  }),

  'Annex/Append': signedIn(call => {
    const { db, user, body } = call
    const busiId = body.text('busiId')
    found(db.one(`SELECT 1 FROM (${holders}) WHERE busiId = ? AND companyId = ?`, busiId, user.companyId))
    const detailId = body.text('detailId') || busiId
    keepAnnex(call, { busiId, detailId, busiType: body.whole('busiType') }, body)
  }),

  /** The file itself stays: another record, such as a copy, may show the same picture. */
  'Annex/Remove': signedIn(({ db, user, body }) => {
    const removed = db.run(
      'DELETE FROM Annex WHERE annexId = ? AND companyId = ?',
      body.text('annexId'),
      user.companyId,
    )
    found(removed || null)
  }),
}
