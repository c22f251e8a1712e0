/*
 * Describes a visit to a customer and builds the definitions of lists that show such visits.
 * `visitRows` holds the request, the card and the tap, and `visitList` spreads it before adding
 * period, menus and filters. The card calls `duration` only for a visit that has a sign-out time.
 */
import { byStore, type FieldCell } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { kvoBusiUser } from '@/components/pickers'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import type { PageResult } from '@/common/request/request'
import { customScope } from '@/common/session/dataScope'
import { getBranchInfo } from '@/common/session/scope'
import { time } from '@/common/values/filters'

/** One call of one of our people at a customer's. */
export interface Visit {
  visitId: string
  customId: string
  customName: string
  userName: string
  /** 0 until he has signed out. */
  signStatus: number
  signInTime: string
  signInAddr: string | null
  /**
   * The card goes by this field to tell an open visit, whereas the menu of `visitList` asks by
   * `signStatus`.
   */
  signOutTime: string | null
  signOutAddr: string | null
  /** Keys of the pictures, joined by ";". */
  imageUrl: string | null
  remark: string | null
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_CustomVisit_PageQuery: PageResult<Visit>
  }
}

/** "0天1小时5分30秒" */
export function duration(from: string, to: string): string {
  const seconds = Math.floor((Date.parse(to) - Date.parse(from)) / 1000)
  // `most` removes what the next larger unit has already counted; days have none above them, and a
  // remainder by Infinity changes nothing. For 3909 seconds: 0 days, 1 hour, 65 % 60 = 5 minutes,
  // 3909 % 60 = 9 seconds.
  const part = (size: number, most: number) => Math.floor(seconds / size) % most
  return `${part(86_400, Infinity)}天${part(3600, 24)}小时${part(60, 60)}分${part(1, 60)}秒`
}

/** What every list of visits has; a tap shows the record. */
export const visitRows = (show: (visit: Visit) => unknown) =>
  ({
    noun: '拜访记录',
    url: $appUrl.URL_CustomVisit_PageQuery,
    failed: '获取客户列表失败！',
    id: 'visitId',
    card: ({ customName, signInTime, signOutTime }) => ({
      title: customName,
      label: `签到 ${time(signInTime)}`,
      open: !signOutTime && '未签退',
      notes: [
        signOutTime && `签退 ${time(signOutTime)}`,
        `时长 ${signOutTime ? duration(signInTime, signOutTime) : '----'}`,
      ],
    }),
    open: show,
    flag: 'isDorefreshVisit',
    leavesTo: 'below',
  }) satisfies Partial<ListKind<Visit>>

const byVisitor: FieldCell = {
  label: '员工',
  field: 'userId',
  kind: kvoBusiUser,
  // A function, because this cell is built once when the module loads, while the session is to be
  // read when the filter is shown.
  isShown: () => getBranchInfo().isAdmin === 1,
}

export const visitList = (show: (visit: Visit) => unknown): ListKind<Visit> => ({
  ...visitRows(show),
  title: '拜访记录',
  searchHint: '客户/电话',
  scope: customScope,
  period: { begin: '今日' },
  menus: [
    {
      choices: [
        { text: '未签退', asks: { signStatus: 0 } },
        { text: '已签退', asks: { signStatus: 1 } },
        { text: '全部', asks: { signStatus: null } },
      ],
      standard: 2,
      holdsOnSearch: true,
    },
  ],
  filters: [byStore, byCustom, byVisitor],
  count: total => `拜访量：${total}`,
})
