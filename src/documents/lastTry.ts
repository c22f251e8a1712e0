import { $appUrl } from '@/common/request/appUrl'
import { post, type ReplyEnvelope } from '@/common/request/request'
import { openDocument, type BusinessType } from '@/common/trade/businessType'
import { hideLoading, modal, toast } from '@/shell/feedback'

declare module '@/common/request/answers' {
  interface Answers {
    URL_Billno_IsSaved: boolean
  }
}

/**
 * What became of a document whose answer was lost is asked by its number, so nothing is sent without one. It came when the
 * page was opened, unless the network was away then.
 */
export async function hasNumber(doc: { code: string }, busiType: BusinessType): Promise<boolean> {
  if (doc.code) return true
  const reply = await post($appUrl.URL_Billno_Generator, { busiType, ctype: 1 })
  if (reply.invStaus) doc.code = reply.returnData
  else toast(reply.invMessage || '获取编号失败！')
  return reply.invStaus
}

/** The numbers of the documents that were sent last of each kind, and got no answer: they may be saved or not. */
const unanswered = new Map<BusinessType, string>()

export function noteAnswer(busiType: BusinessType, code: string, reply: ReplyEnvelope): void {
  if (!reply.invStaus && reply.isUnanswered) unanswered.set(busiType, code)
  else unanswered.delete(busiType)
}

export const isUnanswered = (busiType: BusinessType, code: string) => unanswered.get(busiType) === code

/**
 * Whether an earlier try, whose answer got lost, may have saved this document. Its own goods do not lack then, nor is what
 * it settled paid twice: the service says what became of it.
 */
export async function mayBeThere(busiType: BusinessType, code: string): Promise<boolean> {
  if (!isUnanswered(busiType, code)) return false
  const reply = await post($appUrl.URL_Billno_IsSaved, { busiType, code })
  return !reply.invStaus || reply.returnData
}

/** Before a new document takes a number, the user learns what became of the last one: he may be writing it a second time. */
export async function tellLastTry(busiType: BusinessType): Promise<void> {
  const code = unanswered.get(busiType)
  if (!code) return
  const reply = await post($appUrl.URL_Billno_IsSaved, { busiType, code })
  if (!reply.invStaus) return
  unanswered.delete(busiType)
  toast(reply.returnData ? '上一单已保存' : '上一单未保存', 3000)
}

/** What was saved by an earlier try, and cannot be written anew, is a tap away. False: the refusal has another reason. */
export async function leadsToSaved(busiType: BusinessType, reply: ReplyEnvelope): Promise<boolean> {
  if (reply.invStaus || !reply.invSaved) return false
  hideLoading()
  const question = { title: reply.invMessage, content: '请核对已保存的单据', confirmText: '查看单据' }
  if (await modal(question)) openDocument(busiType, reply.invSaved)
  return true
}
