/*
 * Lists, adds and removes the pictures attached to documents, customers, suppliers and products.
 * Each action first finds the record that holds the picture and checks what the user may do with
 * it, and only then touches the pictures.
 */
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import type { Right } from '../people/menus.ts'
import { kindOf } from './kinds/index.ts'
import { documentInReach, documentToChange, readersOf } from './reach.ts'
import { customInReach, customToChange } from '../partners/custom.ts'
import { types } from '../recordTypes.ts'
import { knownRecord } from '../masterRecords.ts'
import { orRefuse, refuseIf } from '../refusal.ts'
import { annexesOf, keepAnnex } from '../company/annexes.ts'
import { raw, sql } from '../sql.ts'

/**
 * Brings four tables into one shape, so that a bare id tells what kind of record it is. Documents
 * carry their own type, the others get a fixed one. Columns of a UNION match by position, so their
 * order has to stay the same in each part.
 */
const holders = raw`SELECT docId AS busiId, companyId, type FROM Doc
  UNION ALL SELECT customId, companyId, ${types.custom} FROM Custom
  UNION ALL SELECT supplierId, companyId, ${types.supplier} FROM Supplier
  UNION ALL SELECT productId, companyId, ${types.product} FROM Product`

type Change = 'adds' | 'removes'

/**
 * Whoever may not see a record sees none of its pictures, nor adds any. They are removed by who may change the record, and
 * those of a document by who wrote it, too: one without its picture proves nothing.
 */
function holderInReach(call: Call, busiId: string, change?: Change): string {
  const { db, user } = call
  const type = orRefuse(
    db.one<{ type: number }>(
      sql`SELECT type FROM (${holders}) WHERE busiId = ${busiId} AND companyId = ${user.companyId}`,
    ),
  ).type
  const demand = (...rights: Right[]) => refuseIf(!user.may(...rights), '无此操作权限')
  // Within the company, looking at a product's pictures asks for no further right; adding and
  // removing do.
  if (type === types.product) {
    if (change) demand('product.change')
  } else if (type === types.custom) {
    if (change) customToChange(call, busiId)
    else customInReach(call, busiId)
    // Adding needs only a customer whom the user may change; removing asks for this right on top.
    if (change === 'removes') demand('custom.change')
  } else if (type === types.supplier) demand(change === 'removes' ? 'supplier.change' : 'supplier.see')
  else {
    const { createUserId } = (change ? documentToChange : documentInReach)(call, type, busiId)
    const right = kindOf(type)?.right
    refuseIf(right && !user.worksWith(readersOf(right)), '无此操作权限')
    // Whoever wrote the document skips this demand; anybody else who removes a picture has to meet
    // it.
    if (right && change === 'removes' && createUserId !== user.userId)
      demand(`${right}.change`, `${right}.void`)
  }
  return busiId
}

export const annex: Actions = {
  'Annex/List': signedIn(call => {
    const { db, user, body } = call
    const busiId = holderInReach(call, body.text('busiId'))
    // A picture of the record as a whole is filed under the record's own id, so without a detail
    // that id is used, here as in `Annex/Append`.
    return annexesOf(db, user.companyId, busiId, body.text('detailId') || busiId)
  }),

  'Annex/Append': writing.signedIn(call => {
    const { body } = call
    const busiId = holderInReach(call, body.text('busiId'), 'adds')
    const detailId = body.text('detailId') || busiId
    keepAnnex(call, { busiId, detailId, busiType: body.whole('busiType') }, body)
  }),

  /** The file itself stays: another record, such as a copy, may show the same picture. */
  'Annex/Remove': writing.signedIn(call => {
    // The holder is read from the stored picture and not from the request, so the rights are
    // checked on the record it really belongs to.
    const { annexId, busiId } = knownRecord(call, 'Annex', call.body.text('annexId'))
    holderInReach(call, busiId, 'removes')
    call.db.run(sql`DELETE FROM Annex WHERE annexId = ${annexId}`)
  }),
}
