import { build } from '@/app.config'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { hideLoading, showLoading, toast } from '@/shell/feedback'
import { share } from '@/shell/share'

/** Pages that customers read without signing in. */
type PublicPage = 's.html' | 'sPre.html' | 'bill.html' | 'bill_p.html'

/**
 * Sends somebody the link to a page of the company's; `record` names what it shows, by the fields of its own detail.
 * Without a link nothing is sent.
 */
export async function shareLink(
  page: PublicPage,
  record: object,
  card: { title: string; text: string },
): Promise<void> {
  showLoading('加载中...')
  const soureCode = encodeURIComponent(JSON.stringify(record))
  const reply = await post($appUrl.URL__ShortUrl_GenCode, { soureCode })
  hideLoading()
  if (!reply.invStaus) return toast(reply.invMessage || '获取分享链接失败！')
  await share({ ...card, url: `${build.serviceAddress}/${page}?${reply.returnData}` })
}
