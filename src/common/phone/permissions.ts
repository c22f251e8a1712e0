import { notice } from '@/common/page/notice'
import { platform } from '@/shell/device'
import { drawOver } from '@/shell/drawOver'
import Explanation from '@/shell/Explanation.vue'
import { isGranted, requestPermission, type Permission, type PermissionAnswer } from '@/shell/permissions'
import { openScanner } from '@/shell/scanner/openScanner'

const explanations: Record<Permission, { title: string; text: string }> = {
  camera: {
    title: '摄像头权限使用说明',
    text: 'Karvo云进销存申请将向您获取“摄像头”权限，以保证拍照上传、录制视频、拍照搜索、扫码开单功能正常使用',
  },
  location: {
    title: '定位权限使用说明',
    text: 'Karvo云进销存申请将向您获取“定位”权限，以保证蓝牙打印、拜访功能正常使用',
  },
  storage: {
    title: '读写存储权限使用说明',
    text: 'Karvo云进销存申请将向您获取“读写存储、照片及文件说明”权限，以保证上传图片、单据附件、相册识别条码功能正常使用',
  },
  phone: {
    title: '拨打电话权限使用说明',
    text: '申请将向您获取“拨打电话”权限，以保证咨询客服、联系客户等功能正常使用',
  },
}

/** Asks for one permission; whoever needs it goes on only with the answer 1. Android's question comes with a reason. */
async function check(permission: Permission): Promise<PermissionAnswer> {
  if (await isGranted(permission)) return 1
  const hide = platform === 'android' ? drawOver(Explanation, explanations[permission]) : () => {}
  const answer = await requestPermission(permission)
  if (answer === -1) {
    await notice({
      title: '您已拒绝权限授权询问！',
      content: '您可以前往手机系统设置，应用配置里开启权限!',
    })
  }
  hide()
  return answer
}

export const checkPermissionCAMERA = () => check('camera')
export const checkPermissionPhone = () => check('phone')
export const checkPermissionLocation = () => check('location')
/** Reading and writing are one permission. */
export const checkPermissionSTORAGE = () => check('storage')
export const checkPermissionREAD = () => check('storage')

/** What every scan button does: camera permission, then one code; empty when there is none. */
export async function scanCode(): Promise<string> {
  return (await checkPermissionCAMERA()) === 1 ? openScanner() : ''
}
