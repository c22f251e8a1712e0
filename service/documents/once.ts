import { signedIn, type Actions, type Call } from '../action.ts'
import { Body } from '../body.ts'
import { annexesOf } from '../company/annexes.ts'
import { AlreadySaved, refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import type { Doc, DocumentKind } from './kind.ts'
import { rewriteDocument } from './replace.ts'
import { isKnown, saveDocument } from './save.ts'

/**
 * Saves what stands on the form of a document, once: sent again, because no answer came, it is the same document. What was
 * changed on the form since is written anew, as long as its kind can be edited: a draft, or an order that nobody approved
 * yet. What has moved goods or money stays as it is, and the refusal leads to it.
 */
export function saveOnce(call: Call, kind: DocumentKind, first = saveDocument): string {
  const { body } = call
  const saved = savedBefore(call, kind)
  if (!saved) return first(call, kind)
  if (isKnown(saved, body)) return saved.docId
  const isOwn = saved.formId !== null && saved.formId === body.text('formId', 50)
  refuseIf(!isOwn, '单号已存在：此单已经保存过，请到列表核对')
  // Whoever made it void writes it once more, and a finished count that was counted on is another one.
  if (saved.isWriteBack || (kind.counts && !saved.isDraft))
    return saveDocument({ ...call, body: new Body(JSON.parse(body.without(kind.code))) }, kind)
  if (!kind.replaced || kind.replaced(saved, call)) throw new AlreadySaved(saved.docId)
  return rewriteDocument({ ...call, body: withFormerPictures(call, kind, saved) }, kind, saved)
}

/** The latest document of a kind that has this. */
const latest = ({ db, user }: Call, type: number, column: 'formId' | 'docId' | 'code', value: string) =>
  value
    ? db.one<Doc>(
        sql`SELECT * FROM Doc WHERE companyId = ${user.companyId} AND type = ${type} AND ${raw(column)} = ${value}
          ORDER BY createTime DESC, code DESC`,
      )
    : undefined

/** What this form wrote last; of a client that does not name its forms, a new document is known by its number alone. */
const savedBefore = (call: Call, { type, id, code }: DocumentKind): Doc | undefined =>
  latest(call, type, 'formId', call.body.text('formId', 50)) ??
  (call.body.text(id) ? undefined : latest(call, type, 'code', call.body.text(code, 50)))

/** All pictures of a new document came with its form: what is no longer there was removed from it. */
function withFormerPictures({ db, body }: Call, kind: DocumentKind, { companyId, docId }: Doc): Body {
  return body.text(kind.id) ? body : body.over({ before: { annexList: annexesOf(db, companyId, docId) } })
}

export const lastTries: Actions = {
  /**
   * For a phone that heard no answer: which document a form wrote, if any, and whether it stands as it was sent with
   * this very try, is void since, or knows no more than an earlier one.
   */
  'Billno/IsSaved': signedIn(call => {
    const { body } = call
    const type = body.whole('busiType')
    const [tryId, formId] = [body.text('tryId', 50), body.text('formId', 50)]
    const doc =
      latest(call, type, 'formId', formId) ??
      latest(call, type, 'docId', body.text('docId')) ??
      latest(call, type, 'code', body.text('code', 50))
    if (!doc) return null
    // Whoever has decided on it since has read it as it was sent.
    const isLast = doc.tryId === tryId || (doc.tryId === null && doc.formId === formId)
    return { docId: doc.docId, stands: doc.isWriteBack ? 'void' : isLast ? 'asSent' : 'asBefore' }
  }),
}
