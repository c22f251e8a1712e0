import { refuse } from '@/common/page/refuse'
import { $appUrl } from '@/common/request/appUrl'
import { post, type ReplyEnvelope } from '@/common/request/request'
import { getBranchInfo } from '@/common/session/scope'
import { openDocument, type BusinessType } from '@/common/trade/businessType'
import { UUID } from '@/common/values/uuid'
import { modal, toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'

/** The form on which a bill is written, as the service knows it however often it is sent. */
export interface BillForm {
  code: string
  formId: string
  /** What was sent last, but for the clock, and at which try: what is corrected since is another one. */
  tried: { count: number; says: string } | null
  /** A try got no answer, or is known to be saved. */
  mayBeThere: boolean
  isSending: boolean
}

export const newForm = (): BillForm => ({
  code: '',
  formId: UUID(),
  tried: null,
  mayBeThere: false,
  isSending: false,
})

/** What became of a try: nothing, or its document as it stands now. */
type Became = { docId: string; stands: keyof typeof standing } | null

const standing = {
  asSent: '上一单已保存',
  asBefore: '上一单已保存，之后的修改没有保存',
  void: '上一单已作废',
}

const isValid = (saved: Became) => !!saved && saved.stands !== 'void'

declare module '@/common/request/answers' {
  interface Answers {
    URL_Billno_IsSaved: Became
  }
}

/** A try, as the service is asked about it. A saved document that was changed goes by its own id. */
const tryOf = (busiType: BusinessType, { code, formId, tried }: BillForm, docId?: string) => ({
  busiType,
  code,
  formId,
  tryId: `${formId}/${tried!.count}`,
  docId,
})

interface Noted {
  userId: string
  lastTry: ReturnType<typeof tryOf>
}

/**
 * Where the phone keeps the last try of a kind until an answer comes: it may be saved or not. It is still there when
 * somebody has ended the app because nothing went on.
 */
const place = (busiType: BusinessType) => `unanswered${busiType}`

/** Notes what is about to be sent, and gives the id by which the service knows this try. */
export function noteTry(busiType: BusinessType, form: BillForm, says: string, docId?: string): string {
  if (form.tried?.says !== says) form.tried = { count: (form.tried?.count ?? 0) + 1, says }
  const lastTry = tryOf(busiType, form, docId)
  storage.set(place(busiType), { userId: getBranchInfo().userId, lastTry } satisfies Noted)
  return lastTry.tryId
}

/** A "no" to this try says nothing of an earlier one that got no answer. */
export function noteAnswer(busiType: BusinessType, form: BillForm, reply: ReplyEnvelope): void {
  const isSaved = !reply.invStaus && !!reply.invSaved
  if (isSaved || (!reply.invStaus && reply.isUnanswered)) form.mayBeThere = true
  if (isSaved || reply.invStaus || !form.mayBeThere) storage.remove(place(busiType))
  // Whatever is sent from now on is another try, also what is saved already: nobody is to take it for a bill of its
  // own.
  if (isSaved) form.tried!.says = ''
}

/**
 * Whether an earlier try has saved this very bill. Its own goods do not lack then, nor is what it settled paid twice.
 * As long as nobody can tell, it may have.
 */
export async function isThere(busiType: BusinessType, form: BillForm): Promise<boolean> {
  if (!form.mayBeThere) return false
  const reply = await post($appUrl.URL_Billno_IsSaved, tryOf(busiType, form))
  return !reply.invStaus || isValid(reply.returnData)
}

/**
 * What became of the last bill of a kind, if that got no answer and was another one. It may be the saved one `docId` that
 * is changed now.
 */
async function lastBill(busiType: BusinessType, form?: BillForm, docId?: string) {
  const { userId, lastTry } = storage.get<Noted>(place(busiType)) ?? {}
  if (!lastTry || userId !== getBranchInfo().userId || lastTry.formId === form?.formId) return 'known'
  const reply = await post($appUrl.URL_Billno_IsSaved, lastTry)
  if (!reply.invStaus) return 'unanswered'
  const saved = reply.returnData
  if (saved && saved.docId === docId) return 'known'
  const title = saved ? standing[saved.stands] : '上一单未保存'
  return { title, docId: saved?.docId, mayBeThis: isValid(saved) }
}

/** As the next form opens, its user reads what became of the last bill: he may be about to write it a second time. */
export async function tellLastBill(busiType: BusinessType): Promise<void> {
  const last = await lastBill(busiType)
  if (typeof last === 'object') toast(last.title, 3000)
}

/** A note is soon gone, and the last bill may still have been on its way: he decides when he saves. */
async function isAnother(busiType: BusinessType, form: BillForm, changedId?: string): Promise<boolean> {
  const last = await lastBill(busiType, form, changedId)
  if (last === 'known') return true
  if (last === 'unanswered') return refuse(undefined, '网络连接失败，请检查网络后再试')
  const { title, docId, mayBeThis } = last
  const look = () => {
    storage.remove(place(busiType))
    openDocument(busiType, docId!)
  }
  const goesOn = await modal({
    title,
    content: mayBeThis ? '请确认这是另一单' : docId ? '' : '如果这是另一单，请补开上一单',
    confirmText: '保存本单',
    ...(docId && { cancelText: '查看单据', otherWay: look }),
  })
  if (goesOn) storage.remove(place(busiType))
  return goesOn
}

/**
 * The number tells the service that a second attempt is the same document, so nothing is sent without one. It came when the
 * page was opened, unless the network was away then.
 */
export async function hasNumber(busiType: BusinessType, form: BillForm, docId?: string): Promise<boolean> {
  if (!(await isAnother(busiType, form, docId))) return false
  if (form.code) return true
  const reply = await post($appUrl.URL_Billno_Generator, { busiType, ctype: 1 })
  if (!reply.invStaus) return refuse(undefined, reply.invMessage || '获取编号失败！')
  form.code = reply.returnData
  return true
}
