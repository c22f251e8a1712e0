import { $appUrl } from '@/common/request/appUrl'
import { post, type PageResult } from '@/common/request/request'
import { modal, toast } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { isOn } from '@/common/session/settings'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { goodsIn } from './goodsIn'

/** A line of goods that leave stock; `avalidCount` is what can be had, in the line's own unit. */
type Line<Count extends string> = { avalidCount?: Numeric } & { [name in Count]?: Numeric }

/**
 * The guard of every stock-out, run before the document is saved. True: a line takes more than there is, the user has
 * been told, and the page stops. A company that allows negative stock is never stopped.
 */
export function getLoseInvertor<Count extends string>(lines: Line<Count>[], countField: Count): boolean {
  if (isOn('LoseInvertory')) return false
  const isShort = lines.some(line => {
    const stock = toNumber(line.avalidCount)
    return stock === 0 || toNumber(line[countField]) > stock
  })
  if (isShort) void offerWayOn()
  return isShort
}

/** Whether the company has any goods at all; also yes where nobody can tell. */
async function hasStock(): Promise<boolean> {
  const reply = await post<PageResult<object>>($appUrl.URL_Stock_PageQuery, { pageSize: 1, queryZero: 1 })
  return !reply.invStaus || reply.returnData.total > 0
}

async function offerWayOn(): Promise<void> {
  if (await hasStock()) return offerNegativeStock()
  // Whoever writes his first sale has goods on the shelf that the app does not know of yet.
  const agreed = await modal({
    title: '库存不足，无法开单！',
    content: '还没有商品入库。先把店里的商品入库，就可以开单了。',
    confirmText: '去入库',
    cancelText: '关闭',
  })
  if (agreed) await navigateTo(goodsIn)
}

async function offerNegativeStock(): Promise<void> {
  const agreed = await modal({
    title: '库存不足，无法开单！',
    content: '若继续，请开启负库存配置。',
    confirmText: '开启负库存',
    cancelText: '关闭',
  })
  if (!agreed) return
  if (storage.get('isAdmin') === 1) await navigateTo('/pages/setModule/set/Setting')
  else toast('你无权开启！请联系管理员开启负库存')
}
