import { haveBegun } from '@/common/page/beginning'
import { markChanged, markWritten, type RefreshFlag } from '@/common/page/refreshFlag'
import type { ReplyEnvelope } from '@/common/request/request'
import type { Annex } from '@/common/request/upload'
import { openDocument, type BusinessType } from '@/common/trade/businessType'
import { now } from '@/common/values/dates'
import { modal, showLoading, whileSaving } from '@/shell/feedback'
import { redirectTo } from '@/shell/pages'
import { hasNumber, noteAnswer, noteTry, type BillForm } from './lastTry'
import { sendMoves } from './sendMoves'

type Form = BillForm & { pickedDate: string | null }

interface Bill {
  busiType: BusinessType
  save: string
  /** The lists that show it or what it changes. */
  flags: RefreshFlag[]
  /** What its date is called. */
  date: string
  /** A saved one that is changed. */
  docId?: string
}

interface Steps {
  /** Its tests; whatever says no has told the user why. */
  mayBeSaved: () => boolean | Promise<boolean>
  upload: () => Promise<Annex[] | undefined>
  /** All that stands on the form, and what is sent of it, if that is less. */
  says: (annexes: Annex[]) => { whole: object; sent?: object }
  saved: (id: string) => unknown
  refused: (reply: Extract<ReplyEnvelope, { invStaus: false }>) => unknown
  /** Begins the next bill, where that can be written here. */
  beginsNext?: () => unknown
}

/**
 * Sends what is written on the form of a bill: its tests, the pictures, then the bill itself, once. Whatever says no
 * leaves the page as it was. Where no answer comes, the user presses again, and it is the same bill.
 */
export async function sendOnce(form: Form, bill: Bill, steps: Steps): Promise<void> {
  if (form.isSending) return
  form.isSending = true
  await whileSaving(() => send(form, bill, steps)).finally(() => (form.isSending = false))
}

async function send(
  form: Form,
  { busiType, save, flags, date, docId }: Bill,
  { mayBeSaved, upload, says, saved, refused, beginsNext }: Steps,
): Promise<void> {
  await haveBegun()
  if (!(await mayBeSaved())) return
  // Whatever was looked up for it had a mask of its own.
  showLoading('正在保存！')
  if (!(await hasNumber(busiType, form, docId))) return
  const annexes = await upload()
  if (!annexes) return
  const { whole, sent = whole } = says(annexes)
  const tryId = noteTry(busiType, form, JSON.stringify({ ...whole, [date]: form.pickedDate }), docId)
  const reply = await sendMoves<string>(save, { ...sent, tryId })
  // Also after a no: it may have been saved all the same, or somebody else has changed what the pages below show.
  markChanged(...flags)
  noteAnswer(busiType, form, reply)
  if (reply.invStaus) {
    markWritten(form.pickedDate ?? now(), ...flags)
    await saved(reply.returnData)
  } else if (reply.invSaved) await leadToSaved(busiType, reply.invSaved, reply.invMessage, beginsNext)
  else await refused(reply)
}

/**
 * What was saved by an earlier try, and cannot be written anew, is a tap away; so is the next bill. The form goes: below a
 * bill that is put right it would wait to be saved once more.
 */
async function leadToSaved(
  busiType: BusinessType,
  docId: string,
  title?: string,
  beginsNext?: () => unknown,
) {
  const goesThere = await modal({
    title,
    content: '请核对已保存的单据',
    confirmText: '查看单据',
    ...(beginsNext && { cancelText: '开新单', otherWay: beginsNext }),
  })
  if (goesThere) openDocument(busiType, docId, redirectTo)
}
