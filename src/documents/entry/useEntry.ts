import { ref, watch, watchEffect } from 'vue'
import { press, type Action } from '@/common/page/action'
import { useNewPictures } from '@/common/page/pictures'
import type { Annex } from '@/common/request/upload'
import { UUID } from '@/common/values/uuid'
import { modal } from '@/shell/feedback'
import {
  getCurrentPages,
  onBackPress,
  onUnsaved,
  pageBelow,
  redirectTo,
  switchTab,
  usePage,
} from '@/shell/pages'
import type { OpenDocument } from '../document'
import { isUnanswered } from '../lastTry'
import { useNewLines } from '../newLines'
import { saveDocument } from '../save'

export const leavesUnsaved = () =>
  modal({ title: '提示', content: '当前单据未保存，继续退出？', confirmText: '继续退出' })

/**
 * A page on which a document is written: pickers and carts above it find the document by the key of its kind, leaving
 * with goods is asked about, and it is saved once with its pictures. Of a document with two sides the page holds both.
 */
export function useEntry(doc: OpenDocument, other?: OpenDocument, annexes?: Annex[] | null) {
  const { kind } = doc
  const { page, state } = usePage({
    documents: { ...(other && { [other.kind.key]: other }), [kind.key]: doc },
  })
  const hasLines = () => doc.lines.length > 0 || !!other?.lines.length

  for (const side of [doc, other]) if (side) useNewLines(side)
  // Goods that leave are tested as of the day on which the other side comes in.
  if (other) watchEffect(() => (other.pickedDate = doc.pickedDate), { flush: 'sync' })

  onUnsaved(hasLines)
  /**
   * Leaving with lines is asked about; then the user is back at the tab from which he came, or at the saved document
   * that he was changing. Where the page below holds the document too, nothing is lost on the way back.
   */
  onBackPress(async () => {
    const isOnlyPage = getCurrentPages()[0] === page
    if (!hasLines() && !isOnlyPage) return false
    if (Object.values(pageBelow(page)?.state.documents ?? {}).includes(doc)) return false
    const leaves = !hasLines() || (await leavesUnsaved())
    if (kind.leaves) return !leaves
    if (leaves) void (isOnlyPage ? redirectTo(kind.routes.list) : switchTab(getCurrentPages()[0]!.route))
    return true
  })

  // Goods of the next customer: what became of the last bill is told as this one takes a number of its own.
  watch(hasLines, has => {
    const isNew = !doc.opened && !doc.sends[kind.names.id]
    if (!has && isNew && isUnanswered(kind.busiType, doc.code))
      Object.assign(doc, { code: '', newId: UUID() })
  })

  const pictures = doc.pictures ?? useNewPictures()
  if (annexes) pictures.begin(annexes)
  /** A document that is written anew in its place has its pictures already. */
  async function upload() {
    const all = await pictures.upload()
    const kept = doc.sends[kind.names.id] ? annexes?.map(({ relativePath }) => relativePath) : []
    return all?.filter(({ relativePath }) => !kept?.includes(relativePath))
  }
  const saving = ref(false)

  async function save(says?: object, then?: (id: string) => unknown) {
    if (saving.value) return
    saving.value = true
    await saveDocument(doc, { says, then, other }, upload).finally(() => (saving.value = false))
  }

  return {
    state,
    hasLines,
    pictures,
    saving,
    press: (action: Action<{ doc: OpenDocument; save: typeof save }>) => press(action, { doc, save }),
  }
}
