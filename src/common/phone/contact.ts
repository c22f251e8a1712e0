import { build } from '@/app.config'
import { dial, openApp } from '@/shell/apps'
import { copyText } from '@/shell/clipboard'
import { modal, toast } from '@/shell/feedback'
import { checkPermissionPhone } from './permissions'

/** Nobody is offered help that the build does not name. */
export const servedBy = { phone: !!build.servicePhone, messenger: !!build.serviceMessenger }
export const isServed = servedBy.phone || servedBy.messenger

/** Puts the user through to the customer service. */
export const reachService = () => (servedBy.phone ? phone() : goWeixin())

/** Calls a number, or the customer service when none is given. */
export async function phone(number?: string): Promise<void> {
  const called = number || build.servicePhone
  if (!called) return toast('暂无联系电话')
  if ((await checkPermissionPhone()) === 1) await dial(called)
}

/** Copies the customer service's messenger id and offers to open the messenger. */
export async function goWeixin(): Promise<void> {
  if (build.serviceMessenger && (await copyText(build.serviceMessenger))) toast('复制客服微信号成功！')
  const agreed = await modal({
    title: '跳转至您的微信',
    content: '同意后将打开跳转至您的微信！继续操作！',
    confirmText: '同意',
    cancelText: '不同意',
  })
  if (agreed) await openApp('weixin://')
}
