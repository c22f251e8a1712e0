import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { modal, toast, type Question } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { maySetDate } from '@/common/session/scope'
import { isOn } from '@/common/session/settings'
import { addDays, dateText } from '@/common/values/dates'
import { toNumber, type Numeric } from '@/common/values/numbers'
import { goodsTitle } from './specifications'

/** A line of goods that leave stock; `avalidCount` is what can be had, in the line's own unit. */
type Line<Count extends string> = {
  avalidCount?: Numeric
  productName?: string
  specification?: string | null
  countedAt?: string | null
  mayHaveLeft?: boolean
} & { [name in Count]?: Numeric }

/** The first line that takes more than there is; none in a company that allows negative stock. */
export function findShort<Count extends string, Row extends Line<Count>>(
  lines: Row[],
  countField: Count,
): Row | undefined {
  if (isOn('LoseInvertory')) return
  return lines.find(line => {
    const stock = toNumber(line.avalidCount)
    return stock === 0 || toNumber(line[countField]) > stock
  })
}

/**
 * The guard of every stock-out, run before the document is saved. True: a line takes more than there is, the user has
 * been told, and the page stops.
 */
export function getLoseInvertor<Count extends string>(lines: Line<Count>[], countField: Count): boolean {
  const short = findShort(lines, countField)
  if (short) void offerWayOn(short)
  return !!short
}

/** Whether the company has any goods at all; also yes where nobody can tell. */
async function hasStock(): Promise<boolean> {
  const reply = await post($appUrl.URL_Stock_PageQuery, { pageSize: 1, queryZero: 1 })
  return !reply.invStaus || reply.returnData.total > 0
}

/** Tells which goods lack and what can be done about it; whoever does not want that is led the `otherWay`. */
export async function offerWayOn(short: Line<never>, otherWay?: Question['otherWay']): Promise<void> {
  if (await hasStock()) return offerNegativeStock(short, otherWay)
  // Whoever writes his first sale has goods on the shelf that the app does not know of yet.
  const agreed = await modal({
    title: '库存不足，无法开单！',
    content: '还没有商品入库。先把店里的商品入库，就可以开单了。',
    confirmText: '去入库',
    cancelText: '关闭',
    otherWay,
  })
  if (agreed) await navigateTo('/pages/stockModule/otherGo/Add')
}

/**
 * Last week's bills are still typed after a count: dated rightly, they take nothing from what lies there today. Neither
 * does what takes the place of a void bill.
 */
export const mayBeOlder = ({ countedAt, mayHaveLeft }: Pick<Line<never>, 'countedAt' | 'mayHaveLeft'>) =>
  mayHaveLeft || (!!countedAt && countedAt > addDays(null, -7) && maySetDate())

async function offerNegativeStock(short: Line<never>, otherWay: Question['otherWay']): Promise<void> {
  const { productName, specification } = short
  const name = productName ? `${goodsTitle({ productName, specification })}\n` : ''
  const older = mayBeOlder(short)
    ? `${dateText(short.countedAt, 'MM-dd HH:mm')}盘点过，补录盘点前的单请先改业务日期。\n`
    : ''
  const agreed = await modal({
    title: '库存不足，无法开单！',
    content: `${name}${older}若继续，请开启负库存配置。`,
    confirmText: '开启负库存',
    cancelText: '关闭',
    otherWay,
  })
  if (!agreed) return
  if (storage.get('isAdmin') === 1) await navigateTo('/pages/setModule/set/Setting')
  else toast('你无权开启！请联系管理员开启负库存')
}
