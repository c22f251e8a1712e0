import { onScopeDispose, watch, watchEffect } from 'vue'
import { press, type Action } from '@/common/page/action'
import { useNewPictures } from '@/common/page/pictures'
import { leavesUnsaved } from '@/common/page/unsaved'
import type { Annex } from '@/common/request/upload'
import {
  getCurrentPages,
  onBackPress,
  onUnsaved,
  pageBelow,
  redirectTo,
  switchTab,
  usePage,
} from '@/shell/pages'
import { findPartner } from '../copy'
import { beginNext, type OpenDocument } from '../document'
import { useNewLines } from '../newLines'
import { usePaidFor } from '../paidFor'
import { saveDocument } from '../save'
import { areWaiting } from '../scan/lacking'

/**
 * A page on which a document is written: pickers and carts above it find the document by the key of its kind, leaving
 * with goods is asked about, and it is saved once with its pictures. Of a document with two sides the page holds both.
 */
export function useEntry(doc: OpenDocument, other?: OpenDocument, annexes?: Annex[] | null) {
  const { kind } = doc
  const { page, state } = usePage({
    documents: { ...(other && { [other.kind.key]: other }), [kind.key]: doc },
  })
  const sides = other ? [doc, other] : [doc]
  const hasLines = () => sides.some(({ lines }) => lines.length)
  const holdsGoods = () => hasLines() || sides.some(areWaiting)

  for (const side of sides) {
    useNewLines(side)
    usePaidFor(side, doc)
    // Nobody waits any longer for what was scanned last.
    onScopeDispose(() => (side.uncounted = side.uncounted.filter(({ why }) => why)))
  }
  // Goods that leave are tested as of the day on which the other side comes in.
  if (other) watchEffect(() => (other.pickedDate = doc.pickedDate), { flush: 'sync' })

  onUnsaved(holdsGoods)
  /**
   * Leaving with goods is asked about; then the user is back at the tab from which he came, or at the saved document
   * that he was changing. Where the page below holds the document too, nothing is lost on the way back.
   */
  onBackPress(async () => {
    const isOnlyPage = getCurrentPages()[0] === page
    if (!holdsGoods() && !isOnlyPage) return false
    if (Object.values(pageBelow(page)?.state.documents ?? {}).includes(doc)) return false
    const leaves = !holdsGoods() || (await leavesUnsaved('当前单据', doc.mayBeThere))
    if (kind.leaves) return !leaves
    if (leaves) void (isOnlyPage ? redirectTo(kind.routes.list) : switchTab(getCurrentPages()[0]!.route))
    return true
  })

  const pictures = doc.pictures ?? useNewPictures()
  if (annexes) pictures.begin(annexes)

  function begin(partner: OpenDocument['partner']) {
    for (const side of sides) beginNext(side, partner)
    pictures.begin()
  }
  const isNew = () => !doc.opened && !doc.sends[kind.names.id]
  // Whoever empties the cart of a bill that may be saved writes the next one; at any other time he takes out a wrong
  // line.
  watch(hasLines, has => {
    if (has || !doc.mayBeThere || !isNew()) return
    begin(doc.partner)
    // He may owe the last bill by now.
    if (doc.partner) void findPartner(doc, doc.partner)
  })
  /** What was ordered is chosen before its form: the next bill has other goods. */
  const beginsNext = kind.routes.form ? undefined : () => begin(null)

  /** A document that is written anew in its place has its pictures already. */
  async function upload() {
    const all = await pictures.upload()
    const kept = doc.sends[kind.names.id] ? annexes?.map(({ relativePath }) => relativePath) : []
    return all?.filter(({ relativePath }) => !kept?.includes(relativePath))
  }
  const save = (says?: object, then?: (id: string) => unknown) =>
    saveDocument(doc, { says, then, other, beginsNext }, upload)

  return {
    state,
    hasLines,
    pictures,
    press: (action: Action<{ doc: OpenDocument; save: typeof save }>) => press(action, { doc, save }),
  }
}
