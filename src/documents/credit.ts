import { $appUrl } from '@/common/request/appUrl'
import { getCustomPeriodInitAmt } from '@/common/request/publicRequest'
import { post, type PageResult } from '@/common/request/request'
import { isOn } from '@/common/session/settings'
import type { Custom } from '@/common/trade/partners'
import { addMonths, today } from '@/common/values/dates'
import { toNumber } from '@/common/values/numbers'

/** Why a customer may not be sold to: what he is told when he is chosen, and what stops the save. */
export interface Lock {
  title: string
  content?: string
  /** The title that stops the save. */
  onSave: string
}

/** Who owes nothing is sold to, whatever his terms: an old sale may stay open although he paid for it with a later one. */
const owes = ({ totalAmt }: Pick<Custom, 'totalAmt'>) => toNumber(totalAmt) > 0

const title = '此客户欠款已被锁定，禁止开单！'
const oldDebts: Lock = { title, content: '还款后，自动解锁！可继续开单', onSave: title }

/** He may have paid: a sale stays open until somebody has written off the money for it. */
async function withReceipt(customId: string, lock: Lock): Promise<Lock> {
  if (!isOn('SaleWriteOff')) return lock
  const asked = { correspondingUnitId: customId, startMonth: today().slice(0, 7) }
  const reply = await post($appUrl.URL_CustomReceivable_Reconciliation, asked)
  const receipt = reply.invStaus && reply.returnData.waitingReceipt
  if (!receipt) return lock
  const code = receipt.receiveCode ? `（${receipt.receiveCode}）` : ''
  return { ...lock, content: `此客户有收款待核销${code}，核销后再试\n${lock.content}` }
}

/** What keeps a customer from getting what he ordered: sales of some months ago that he still owes. */
export async function orderLock(customId: string): Promise<Lock | null> {
  const reply = await post($appUrl.URL_CustomDetail, { customId })
  const isFree = reply.invStaus && !owes(reply.returnData)
  return !isFree && (await getCustomPeriodInitAmt(customId)) ? withReceipt(customId, oldDebts) : null
}

/** The first thing that locks a customer on credit terms, or null. */
export async function creditLock(custom: Custom, tests: 'full' | 'noLock'): Promise<Lock | null> {
  const { customId, customName, totalAmt, maxArrears, repaymentDate } = custom
  if (!owes(custom)) return null
  if (maxArrears !== null && toNumber(totalAmt) >= toNumber(maxArrears)) {
    return {
      title: `[${customName}]当前欠款超出最大欠款额度，无法开单！`,
      content: `最大欠款额度:${maxArrears}/元;当前欠款:${totalAmt}/元`,
      onSave: `[${customName}]当前欠款超出【账期】最大欠款额度，无法开单！`,
    }
  }
  if (repaymentDate === null) return null
  if (tests === 'full' && (await getCustomPeriodInitAmt(customId))) return withReceipt(customId, oldDebts)
  const payDay = dayOf(repaymentDate)
  if (dayOf(today()) < payDay || !(await owesLastMonth(customId))) return null
  return withReceipt(customId, {
    title: `[${customName}]上月存在欠款，无法开单！`,
    content: `每月:${payDay}日还款;`,
    onSave: `[${customName}]上月存在欠款，账期内无法开单！`,
  })
}

/** The day of the month, of a date or of a plain number. */
const dayOf = (date: string | number) => Number(String(date).slice(0, 10).split('-').pop())

async function owesLastMonth(customId: string): Promise<boolean> {
  const reply = await post<PageResult<object>>($appUrl.URL_Sale_PageQuery, {
    page: 1,
    pageSize: 1,
    hxStatus: 3,
    isWriteBack: 0,
    isDel: 0,
    saleTypeQueryRange: 0,
    outStatus: 1,
    busiDateStart: addMonths(today(), -1, 'first'),
    busiDateEnd: addMonths(today(), -1, 'last'),
    customId,
  })
  return reply.invStaus && reply.returnData.total > 0
}
