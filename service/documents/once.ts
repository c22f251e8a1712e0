import type { Call } from '../action.ts'
import { Body } from '../body.ts'
import { annexesOf } from '../company/annexes.ts'
import { AlreadySaved, refuseIf } from '../refusal.ts'
import type { Doc, DocumentKind } from './kind.ts'
import { rewriteDocument } from './replace.ts'
import { isSame, saveDocument, sentAs } from './save.ts'

/**
 * Saves what stands on the form of a document, once: sent again, because no answer came, it is the same document. What was
 * changed on the form since is written anew, as long as its kind can be edited: a draft, or an order that nobody approved
 * yet. What has moved goods or money stays as it is, and the refusal leads to it.
 */
export function saveOnce(call: Call, kind: DocumentKind, first = saveDocument): string {
  const { body } = call
  const saved = savedBefore(call, kind)
  if (!saved) return first(call, kind)
  if (isSame(saved, sentAs(call, kind))) return saved.docId
  const isOwn = saved.sentBy !== null && saved.sentBy === body.text('newId', 50)
  refuseIf(!isOwn, '单号已存在：此单已经保存过，内容与现在不同，请到列表核对')
  // Whoever made it void writes it once more, and a finished count that was counted on is another one.
  if (saved.isWriteBack || (kind.counts && !saved.isDraft))
    return saveDocument({ ...call, body: new Body(JSON.parse(body.without(kind.code))) }, kind)
  if (!kind.replaced || kind.replaced(saved, call)) throw new AlreadySaved(saved.docId)
  return rewriteDocument({ ...call, body: withFormerPictures(call, kind, saved) }, kind, saved)
}

/** What this form wrote last; of a client that does not name its forms, a new document is known by its number alone. */
function savedBefore({ db, user, body }: Call, kind: DocumentKind): Doc | undefined {
  const [newId, code] = [body.text('newId', 50), body.text(kind.code, 50)]
  const by = (column: 'sentBy' | 'code', value: string) =>
    db.one<Doc>(
      `SELECT * FROM Doc WHERE companyId = ? AND type = ? AND ${column} = ? ORDER BY createTime DESC, code DESC`,
      user.companyId,
      kind.type,
      value,
    )
  return (
    (newId ? by('sentBy', newId) : undefined) ?? (code && !body.text(kind.id) ? by('code', code) : undefined)
  )
}

/** All pictures of a new document came with its form: what is no longer there was removed from it. */
function withFormerPictures({ db, body }: Call, kind: DocumentKind, { companyId, docId }: Doc): Body {
  return body.text(kind.id) ? body : body.over({ before: { annexList: annexesOf(db, companyId, docId) } })
}
