import { markChanged, markWritten } from '@/common/page/refreshFlag'
import { refuse } from '@/common/page/refuse'
import { haveBegun } from '@/common/page/beginning'
import type { Annex } from '@/common/request/upload'
import { getBranchInfo } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import { hideLoading, showLoading, toast } from '@/shell/feedback'
import { reLaunch, redirectTo } from '@/shell/pages'
import { changedBody, saveBody } from './body'
import { refreshLines } from './copy'
import { businessDate, type OpenDocument } from './document'
import { hasNumber, leadsToSaved, noteAnswer, noteSent } from './lastTry'
import { mayBeSaved } from './mayBeSaved'
import { refuseRepriced, renewPrices } from './newLines'
import { sendMoves } from './sendMoves'

interface Pressed {
  /** What the pressed button alone says. */
  says?: object
  /** Done with the saved document before the page is left. */
  then?: (id: string) => unknown
  /** The other side of a document that has two. */
  other?: OpenDocument
}

/**
 * Saves an open document: its tests, the pictures, then the document itself, once. Whatever says no leaves the
 * page as it was.
 */
export async function saveDocument(
  doc: OpenDocument,
  { says = {}, then, other }: Pressed,
  upload: () => Promise<Annex[] | undefined>,
): Promise<void> {
  const { kind } = doc
  showLoading('正在保存！')
  try {
    await haveBegun()
    if (!(await mayBeSaved(doc, other))) return
    // Whatever was looked up for it had a mask of its own.
    showLoading('正在保存！')
    if (!(await hasNumber(doc, kind.busiType))) return
    const annexes = await upload()
    if (!annexes) return
    const body = saveBody(doc, says, annexes, other)
    noteSent(kind.busiType, doc.code)
    const reply = await sendMoves<string>(kind.save, doc.opened ? changedBody(doc, body) : body)
    // Also after a no: it may have been saved all the same, or somebody else has changed what the pages below show.
    markChanged(...kind.flags)
    noteAnswer(kind.busiType, reply)
    if (!reply.invStaus) {
      if (await leadsToSaved(kind.busiType, reply)) return
      // Whatever it is like by now, it is to be as it stands here.
      if (reply.isUnanswered && doc.opened) doc.opened = { [kind.names.lines]: [] }
      const wasAnswered = reply.invEdition !== undefined
      const repriced = wasAnswered ? await readAnew([doc, other].filter(side => !!side)) : []
      if (repriced.length) return void refuseRepriced(repriced)
      return void refuse(reply.invField, reply.invMessage || '保存失败')
    }
    markWritten(businessDate(doc), ...kind.flags)
    await then?.(reply.returnData)
    const { result, list } = kind.routes
    if (kind.leaves) return void (await kind.leaves(reply.returnData))
    if (result && isOn('ShowResults')) return await reLaunch(result, { [kind.names.id]: reply.returnData })
    toast('保存成功')
    await redirectTo(list)
  } finally {
    hideLoading()
  }
}

/**
 * A colleague may have sold the same goods meanwhile: the cart then says what is left of them. And what the owner has changed
 * a price of costs that now for who may not say otherwise; he is told their names.
 */
async function readAnew(sides: OpenDocument[]): Promise<string[]> {
  await sides[0]!.kind.readAnew?.(sides[0]!)
  const repriced: string[] = []
  for (const side of sides) {
    const takesPrices = getBranchInfo().isProhibitPrice
    if (side.kind.guardsStock || takesPrices) await refreshLines(side, side.warehouseId)
    if (takesPrices) repriced.push(...(await renewPrices(side)))
  }
  return repriced
}
