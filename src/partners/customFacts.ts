/*
 * Turns a saved customer into label and value pairs and into status tags. Entries that do not
 * apply come out as `false` instead of being left out, so whoever shows them has to skip those.
 */
import type { Facts } from '@/components/facts/facts'
import { isMultiStore, seesStores } from '@/common/session/scope'
import { formatBankcard } from '@/common/values/filters'
import type { SavedCustom } from './custom'

/** What every page about one customer tells of him. */
export const customFacts = (custom: SavedCustom): Facts => [
  seesStores() && ['门店', custom.branchName],
  ['编号', custom.customCode],
  ['分类', custom.className],
  ['电话', formatBankcard(custom.phone)],
  ['地址', custom.address],
  ['备注', custom.remark],
]

type Tag = [text: string, type?: 'primary' | 'success' | 'warning']

export function customTags(custom: SavedCustom): (false | Tag)[] {
  // Any flag other than 1, null included, reads as not shared.
  const shared = (flag: number, where: string): Tag =>
    flag === 1 ? [`已${where}共享`, 'success'] : [`未${where}共享`]
  // With several stores two sharing tags close the row, 店内 before 全局; otherwise one does, made
  // with an empty `where`.
  return [
    custom.status === 1 ? ['停用'] : ['启用', 'success'],
    custom.isDefault === 1 && ['默认', 'primary'],
    // A stopped grade gives no prices any more, and is not shown.
    custom.gradeStatus === 0 && [custom.gradeName!, 'warning'],
    custom.gradeStatus === null && ['非会员'],
    ...(isMultiStore()
      ? [shared(custom.branchShareFlag, '店内'), shared(custom.shareFlag, '全局')]
      : [shared(custom.branchShareFlag, '')]),
  ]
}
