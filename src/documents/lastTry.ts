import { $appUrl } from '@/common/request/appUrl'
import { post, type ReplyEnvelope } from '@/common/request/request'
import { getBranchInfo } from '@/common/session/scope'
import { openDocument, type BusinessType } from '@/common/trade/businessType'
import { hideLoading, modal, toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'

declare module '@/common/request/answers' {
  interface Answers {
    URL_Billno_IsSaved: boolean
  }
}

interface Sent {
  userId: string
  code: string
}

/**
 * Where the phone keeps the number of the document of a kind that was sent last, until an answer comes: it may be saved or
 * not. It is still there when somebody has ended the app because nothing went on.
 */
const place = (busiType: BusinessType) => `unanswered${busiType}`

export const noteSent = (busiType: BusinessType, code: string) =>
  storage.set(place(busiType), { userId: getBranchInfo().userId, code } satisfies Sent)

export function noteAnswer(busiType: BusinessType, reply: ReplyEnvelope): void {
  if (reply.invStaus || !reply.isUnanswered) storage.remove(place(busiType))
}

function unanswered(busiType: BusinessType): string | undefined {
  const sent = storage.get<Sent>(place(busiType))
  return sent && sent.userId === getBranchInfo().userId ? sent.code : undefined
}

export const isUnanswered = (busiType: BusinessType, code: string) => unanswered(busiType) === code

/**
 * Whether an earlier try, whose answer got lost, may have saved this document. Its own goods do not lack then, nor is what
 * it settled paid twice: the service says what became of it.
 */
export async function mayBeThere(busiType: BusinessType, code: string): Promise<boolean> {
  if (!isUnanswered(busiType, code)) return false
  const reply = await post($appUrl.URL_Billno_IsSaved, { busiType, code })
  return !reply.invStaus || reply.returnData
}

/**
 * Before a new document takes a number, the user learns what became of the last one: he may be writing it a second time.
 * True: it is there.
 */
export async function tellLastTry(busiType: BusinessType): Promise<boolean> {
  const code = unanswered(busiType)
  if (!code) return false
  const reply = await post($appUrl.URL_Billno_IsSaved, { busiType, code })
  if (!reply.invStaus) return false
  storage.remove(place(busiType))
  toast(reply.returnData ? '上一单已保存' : '上一单未保存', 3000)
  return reply.returnData
}

/**
 * The number tells the service that a second attempt is the same document, so nothing is sent without one. It came when the
 * page was opened, unless the network was away then; and if the last document is there after all, he reads that first.
 */
export async function hasNumber(doc: { code: string }, busiType: BusinessType): Promise<boolean> {
  if (doc.code) return true
  const isLastThere = await tellLastTry(busiType)
  const reply = await post($appUrl.URL_Billno_Generator, { busiType, ctype: 1 })
  if (!reply.invStaus) toast(reply.invMessage || '获取编号失败！')
  else doc.code = reply.returnData
  return reply.invStaus && !isLastThere
}

/** What was saved by an earlier try, and cannot be written anew, is a tap away. False: the refusal has another reason. */
export async function leadsToSaved(busiType: BusinessType, reply: ReplyEnvelope): Promise<boolean> {
  if (reply.invStaus || !reply.invSaved) return false
  hideLoading()
  const question = { title: reply.invMessage, content: '请核对已保存的单据', confirmText: '查看单据' }
  if (await modal(question)) openDocument(busiType, reply.invSaved)
  return true
}
