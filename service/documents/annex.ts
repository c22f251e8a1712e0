import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { documentInReach, documentToChange } from './reach.ts'
import { customInReach, customToChange } from '../partners/custom.ts'
import { types } from '../recordTypes.ts'
import { found, refuseIf } from '../refusal.ts'
import { annexesOf, keepAnnex } from '../company/annexes.ts'

const holders = `SELECT docId AS busiId, companyId, type FROM Doc UNION ALL SELECT customId, companyId, ${types.custom} FROM Custom
  UNION ALL SELECT supplierId, companyId, ${types.supplier} FROM Supplier UNION ALL SELECT productId, companyId, ${types.product} FROM Product`

/** Whoever may not see a record sees none of its pictures, nor changes them. */
function holderInReach(call: Call, busiId: string, isChange: boolean): string {
  const { db, user } = call
  const type = found(
    db.one<{ type: number }>(
      `SELECT type FROM (${holders}) WHERE busiId = ? AND companyId = ?`,
      busiId,
      user.companyId,
    ),
  ).type
  if (type === types.product) refuseIf(isChange && !user.may('product.change'), '无此操作权限')
  else if (type === types.custom) (isChange ? customToChange : customInReach)(call, busiId)
  else if (type === types.supplier) refuseIf(!user.may('supplier.see'), '无此操作权限')
  else (isChange ? documentToChange : documentInReach)(call, type, busiId)
  return busiId
}

export const annex: Actions = {
  'Annex/List': signedIn(call => {
    const { db, user, body } = call
    const busiId = holderInReach(call, body.text('busiId'), false)
    return annexesOf(db, user.companyId, busiId, body.text('detailId') || busiId)
  }),

  'Annex/Append': writing.signedIn(call => {
    const { body } = call
    const busiId = holderInReach(call, body.text('busiId'), true)
    const detailId = body.text('detailId') || busiId
    keepAnnex(call, { busiId, detailId, busiType: body.whole('busiType') }, body)
  }),

  /** The file itself stays: another record, such as a copy, may show the same picture. */
  'Annex/Remove': writing.signedIn(call => {
    const { db, user, body } = call
    const annexId = body.text('annexId')
    const picture = db.one(
      'SELECT busiId FROM Annex WHERE annexId = ? AND companyId = ?',
      annexId,
      user.companyId,
    )
    holderInReach(call, found(picture).busiId, true)
    db.run('DELETE FROM Annex WHERE annexId = ?', annexId)
  }),
}
