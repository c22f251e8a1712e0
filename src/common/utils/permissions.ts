import { modal } from '@/shell/feedback'
import { isGranted, requestPermission, type Permission, type PermissionAnswer } from '@/shell/permissions'
import { openScanner } from '@/shell/scan'

/** Asks for one permission; whoever needs it goes on only with the answer 1. */
async function check(permission: Permission): Promise<PermissionAnswer> {
  if (await isGranted(permission)) return 1
  const answer = await requestPermission(permission)
  if (answer === -1) {
    await modal({
      title: '您已拒绝权限授权询问！',
      content: '您可以前往手机系统设置，应用配置里开启权限!',
      confirmText: '知道了',
      cancelText: '',
    })
  }
  return answer
}

export const checkPermissionCAMERA = () => check('camera')
export const checkPermissionLocation = () => check('location')
export const checkPermissionSTORAGE = () => check('storage')
export const checkPermissionREAD = () => check('storage')
/** The phone's dial pad needs no permission: the user starts the call himself. */
export const checkPermissionPhone = async (): Promise<PermissionAnswer> => 1

/** What every scan button does: camera permission, then one code; empty when there is none. */
export async function scanCode(): Promise<string> {
  return (await checkPermissionCAMERA()) === 1 ? openScanner() : ''
}
