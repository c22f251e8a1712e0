import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { toast } from '@/shell/feedback'
import { currentPosition } from '@/shell/position'

/** The address of the place where the phone is; null when it does not say. */
export async function currentAddress(): Promise<string | null> {
  const position = await currentPosition()
  if (!position) return null
  const { longitude: lon, latitude: lat } = position
  const reply = await post($appUrl.URL_TdMap_Geocoder, { lon, lat })
  if (reply.invStaus) return reply.returnData
  toast('获取定位地址失败！')
  return null
}
