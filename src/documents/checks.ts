import { isOn } from '@/common/session/settings'
import { getLoseInvertor } from '@/common/trade/stockGuard'
import { toNumber } from '@/common/values/numbers'
import { modal, toast } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import type { Check } from './kind'
import type { OpenDocument } from './document'
import { serialProblem, trackingGap } from './tracking'

/** What is tested before a document is saved. Each kind lists those that it needs, in the order in which they speak. */

const told = (isFine: unknown, text: string) => {
  if (!isFine) toast(text)
  return !!isFine
}

export const toCart = ({ kind }: OpenDocument) =>
  navigateTo(kind.routes.cart, { saleAdd: kind.lastPricesFromForm ? null : 1 })

export const creditAllows: Check = async doc => {
  if (doc.lock) await modal({ title: doc.lock.onSave, confirmText: '知道了', cancelText: '' })
  return !doc.lock
}

export const hasLines: Check = doc => told(doc.lines.length, '请选择商品')

export const stockSuffices: Check = doc => !getLoseInvertor(doc.lines, 'count')

export const serialsFit: Check = ({ lines, kind }) => {
  const problem = serialProblem(lines, kind.tracking?.pieces)
  if (problem) toast(problem === 'mismatch' ? '序列号数量与数量不一致' : '请录入部分商品序列号')
  return !problem
}

export const hasAccount: Check = doc => told(doc.accountId, '请选择结算账户')

export const hasPaid: Check = doc =>
  told(doc.paid !== '' && doc.paid !== null, `请输入${doc.kind.settlement!.paid}金额`)

export const hasType: Check = doc => told(doc.typeId, '请选择业务类型')

export const countsAreSet: Check = async doc => {
  if (doc.lines.every(line => toNumber(line.count) !== 0)) return true
  if (await modal({ title: '商品数量不能为0', confirmText: '修改' })) await toCart(doc)
  return false
}

export const hasReceiver: Check = doc => told(!doc.delivery.isOn || doc.delivery.recName, '请录入送货信息')

/** Goods without their batches or serial numbers may be saved, but the user is asked. */
export const trackingIsMeant: Check = async doc => {
  const { tracking } = doc.kind
  const gap = tracking && (isOn('Batch') || isOn('Serial')) && trackingGap(doc.lines, tracking.pieces)
  if (!gap) return true
  const choose =
    gap === 'batch'
      ? tracking.batch === 'chosen'
      : doc.lines.some(line => line.isSerial === 1 && tracking.serials(line) !== 'entered')
  const [what, action] = {
    serial: ['序列号', choose ? '去选序列号' : '录序列号'],
    batch: ['批次', choose ? '去选批次' : '录批次'],
  }[gap] as [string, string]
  const verb = choose ? (gap === 'serial' ? '选择' : '选') : '录'
  const goesOn = await modal({
    title: `部分商品未${verb}${what}，是否继续保存？`,
    confirmText: '继续保存',
    cancelText: action,
  })
  if (!goesOn) await toCart(doc)
  return goesOn
}
