import { byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { $appUrl } from '@/common/request/appUrl'
import { customScope } from '@/common/session/dataScope'
import { getBranchInfo } from '@/common/session/scope'
import { customKind } from '@/common/trade/partners'
import { addDays, today } from '@/common/values/dates'
import type { Position } from '@/shell/position'
import type { SavedCustom } from './custom'
import { partnerList } from './list'
import { visitRows, type Visit } from './visits'

/** Since when somebody has not been called on: captions with the days back from today. */
export const spans = { 今日: 0, 近7天: 6, 近15天: 14, 近30天: 29, 近60天: 59, 近180天: 179 }
export const sinceDay = (span: keyof typeof spans) => addDays(null, -spans[span])

const page = {
  title: '拜访',
  searchHint: '客户名称/电话',
  add: { right: 'custom.add', page: '/pages/saleModule/custom/Add' },
  count: (total: number) => `总数：${total}`,
  // The round has its own entry for the state of a customer: visited or not.
  menus: [],
} satisfies Partial<ListKind<object>>

/** Customers in use whom nobody has called on since a day. */
export const unvisited = (since: string) => ({
  visitFlag: 0,
  visitTimeStart: since,
  status: 0,
  ...customScope(),
})

/** The ones that still have to be visited; of one label, or within a kilometre of the phone, the nearest first. */
export const toVisit = (
  since: () => string,
  visit: (custom: SavedCustom) => unknown,
  { labelId, near }: { labelId?: string; near?: Position } = {},
): ListKind<SavedCustom> => ({
  ...partnerList(customKind),
  ...page,
  id: 'customId',
  empty: near ? '附近没有已定位的待拜访客户' : '这段时间都拜访过了',
  failed: '获取数据失败！',
  scope: () => ({
    ...unvisited(since()),
    ...(labelId && { labelId }),
    ...(near && { moveLoti: near.longitude, moveLati: near.latitude, distance: 1 }),
  }),
  card: ({ customName, address, labelText, loti }) => ({
    title: customName,
    tags: [
      [labelText || '无路线', labelText ? 'primary' : undefined],
      loti === null && ['未定位', 'warning'],
    ],
    notes: [address],
  }),
  open: visit,
})

/** The visits that were made since a day; whoever may not see others' work finds his own. */
export const visited = (since: () => string, show: (visit: Visit) => unknown): ListKind<Visit> => ({
  ...visitRows(show),
  ...page,
  failed: '获取数据失败！',
  period: false,
  filters: [byStore],
  scope() {
    const { isAdmin, billPermission, userId } = getBranchInfo()
    return {
      busiDateStart: since(),
      busiDateEnd: today(),
      ...(isAdmin !== 1 && !billPermission && { userId }),
    }
  },
})

export const labelCounts = $appUrl.URL_Custom_ListCountByLabelId
