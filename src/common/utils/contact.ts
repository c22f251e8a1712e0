import { watch } from 'vue'
import { build } from '@/app.config'
import { dial, openApp } from '@/shell/apps'
import { copyText } from '@/shell/clipboard'
import { modal, toast } from '@/shell/feedback'
import { networkType } from '@/shell/network'
import { requestPermission } from '@/shell/permissions'
import { checkPermissionPhone } from './permissions'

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

let isMonitoring = false

/** Tells the user whenever the network is lost, from the first call to the end of the app. */
export function startMonitoringNetWork(): void {
  if (isMonitoring) return
  isMonitoring = true
  watch(networkType, type => {
    if (type === 'none') toast('当前无网络，请检查您的网络连接')
  })
}

/** Asks for the storage that sharing a picture needs; a first "no" is asked about once more. */
export async function qxcz(): Promise<void> {
  const answer = (await requestPermission('storage')) || (await requestPermission('storage'))
  if (answer !== -1) return
  await modal({
    title: '分享图片需要使用存储权限！',
    content: '您拒绝了存储权限，请去设置-应用开启存储权限。',
    cancelText: '',
  })
}
