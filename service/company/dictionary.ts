/*
 * Keeps a company's words, grouped by `dictCode`. Any signed-in user may list them, while the
 * three actions that change them ask for the `custom.see` permission. Each statement carries the
 * user's `companyId`, and a change that touches no row is refused.
 */
import { randomUUID } from 'node:crypto'
import { signedIn, writing, type Actions } from '../action.ts'
import { refuseIf } from '../refusal.ts'
import { sql } from '../sql.ts'

/** The company's own lists of words: the labels of its customers. */
export const dictionary: Actions = {
  'Dictionary/List': signedIn(({ db, user, body }) =>
    db.all(
      sql`SELECT dictId, itemText, itemValue FROM Dictionary
        WHERE companyId = ${user.companyId} AND dictCode = ${body.text('dictCode')} ORDER BY itemText, dictId`,
    ),
  ),

  'Dictionary/Save': writing.allowed('custom.see', ({ db, user, body }) => {
    // A word sent without a value gets its own text as the value, so `itemValue` is not left blank
    // here.
    const itemText = body.required('itemText', '请填写标签名称', 50)
    const dictId = randomUUID()
    db.insert('Dictionary', {
      dictId,
      companyId: user.companyId,
      dictCode: body.required('dictCode', '缺少字典编码', 50),
      itemText,
      itemValue: body.text('itemValue', 50) || itemText,
    })
    return dictId
  }),

  'Dictionary/Update': writing.allowed('custom.see', ({ db, user, body }) => {
    const word = body.said(false, {
      itemText: () => body.required('itemText', '请填写标签名称', 50),
      itemValue: () => body.text('itemValue', 50),
    })
    // The company is part of the key, so the id of another company's word matches no row and is
    // refused just like that of a removed one.
    const key = { dictId: body.text('dictId'), companyId: user.companyId }
    refuseIf(!db.update('Dictionary', word, key), '标签不存在或已删除')
  }),

  /** Customers who carry a removed label have none from then on. */
  'Dictionary/Remove': writing.allowed('custom.see', ({ db, user, body }) => {
    const removed = db.run(
      sql`DELETE FROM Dictionary WHERE dictId = ${body.text('dictId')} AND companyId = ${user.companyId}`,
    )
    refuseIf(!removed, '标签不存在或已删除')
  }),
}
