import { refuse } from '@/common/page/refuse'
import type { Annex } from '@/common/request/upload'
import { getBranchInfo } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import { toast } from '@/shell/feedback'
import { reLaunch, redirectTo } from '@/shell/pages'
import { changedBody, saveBody } from './body'
import { dueOf, type OpenDocument } from './document'
import { mayBeSaved } from './mayBeSaved'
import { renewPrices } from './newLines'
import { refreshLines } from './refreshLines'
import { readCosts, refuseRepriced } from './repriced'
import { tellUncounted } from './scan/codes'
import { sendOnce } from './sendOnce'

interface Pressed {
  /** What the pressed button alone says. */
  says?: object
  /** Done with the saved document before the page is left. */
  then?: (id: string) => unknown
  /** The other side of a document that has two. */
  other?: OpenDocument
  beginsNext?: () => unknown
}

/** Saves an open document and leaves its page. */
export function saveDocument(
  doc: OpenDocument,
  { says = {}, then, other, beginsNext }: Pressed,
  upload: () => Promise<Annex[] | undefined>,
): Promise<void> {
  const { kind } = doc
  const { id, date } = kind.names
  const due = dueOf(doc, other)
  const bill = { ...kind, date, docId: doc.sends[id] as string | undefined }
  return sendOnce(doc, bill, {
    mayBeSaved: () => mayBeSaved(doc, other, due),
    upload,
    says(annexes) {
      const whole = saveBody(doc, says, annexes, other)
      return { whole, sent: doc.opened ? changedBody(doc, whole) : whole }
    },
    async saved(docId) {
      await then?.(docId)
      const { result, list } = kind.routes
      if (kind.leaves) await kind.leaves(docId)
      else if (result && isOn('ShowResults')) await reLaunch(result, { [id]: docId })
      else {
        toast('保存成功')
        await redirectTo(list)
      }
      tellUncounted(doc)
    },
    async refused({ invEdition, invField, invMessage }) {
      const wasAnswered = invEdition !== undefined
      const repriced = wasAnswered ? await readAnew([doc, other].filter(side => !!side)) : []
      if (repriced.length) refuseRepriced(repriced)
      else refuse(invField, invMessage || '保存失败')
    },
    beginsNext,
  })
}

/**
 * A colleague may have sold the same goods meanwhile: the cart then says what is left of them. And what the owner has
 * changed a price of costs that now; the user is told their names.
 */
async function readAnew(sides: OpenDocument[]): Promise<string[]> {
  await sides[0]!.kind.readAnew?.(sides[0]!)
  const repriced = sides.map(readCosts)
  const takesPrices = getBranchInfo().isProhibitPrice
  for (const side of sides) {
    if (side.kind.guardsStock || takesPrices) await refreshLines(side, side.warehouseId)
    if (takesPrices) await renewPrices(side)
  }
  return repriced.flatMap(names => names())
}
