/*
 * Makes the history list for stored money or for deposits out of one StoredKind. Both ask the same
 * URL, and czType keeps them apart; noun changes the texts, and unit decides whether a card shows
 * a count or an amount. Rows come newest business date first, and the menu starts with everything
 * that is not void.
 */
import { byAccount, byHandler, byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { byCustom } from '@/components/pickers/partners'
import { $appUrl } from '@/common/request/appUrl'
import { isMultiStore } from '@/common/session/scope'
import { openDocument } from '@/common/trade/businessType'
import { left, type Numeric } from '@/common/values/numbers'
import type { StoredKind } from '.'

/**
 * amount less useAmount is what the card shows as the rest; it is worked out there and not part of
 * the row.
 */
export interface StoredRow {
  czId: string
  customName: string
  branchName: string
  projectName: string
  busiDate: string
  receive: Numeric
  discount: Numeric
  amount: Numeric
  /** What was picked up of it. */
  useAmount: Numeric
  /** 1: a part of what he paid came on top, 2: he got it back in cash. */
  discountType: number
  /** 0 nothing was picked up, 1 a part, 2 all of it. */
  czStatus: number
  /**
   * 1 means void, which the card tests before it adds most of its tags.
   */
  isWriteBack: number
  isAnnexs: number
  remark: string | null
}

export const storedList = ({ noun, czType, busiType, unit }: StoredKind): ListKind<StoredRow> => ({
  title: `${noun}历史`,
  noun: `${noun}单`,
  url: $appUrl.URL_CustomCz_PageQuery,
  failed: `获取${noun}单失败`,
  id: 'czId',
  date: 'busiDate',
  asks: { czType, sortType: 'desc', sortOrder: 'busi_date' },
  searchHint: '单号/客户/商品/整单备注',
  menus: [
    {
      choices: [
        { text: '全部', asks: { czStatus: null, isWriteBack: 0 } },
        { text: '已作废', asks: { czStatus: null, isWriteBack: 1 } },
        { text: '已全提', asks: { czStatus: 2, isWriteBack: 0 } },
        { text: '未提及部分', asks: { czStatus: 3, isWriteBack: 0 } },
      ],
      standard: 0,
    },
  ],
  filters: [byStore, byCustom, byAccount, byHandler],
  // A void row keeps its attachment tag but loses those for rebate and state. Branch name,
  // attachment and the tag for czStatus 0 appear only where isMultiStore holds.
  card(row) {
    const rest = left(row.amount, row.useAmount)
    const isVoid = row.isWriteBack === 1
    return {
      title: row.customName,
      ...(unit ? { count: rest, caption: '余存量' } : { amount: rest, caption: '余额' }),
      label: isMultiStore() ? row.branchName : undefined,
      tags: [
        isVoid && ['已作废', 'danger'],
        !isVoid && row.discountType === 1 && ['返点'],
        !isVoid && row.discountType === 2 && ['返现'],
        isMultiStore() && row.isAnnexs === 1 && ['附件'],
        isMultiStore() && !isVoid && row.czStatus === 0 && ['待入库', 'warning'],
      ],
      figures: [
        ['实收', row.receive],
        ['优惠', row.discount],
      ],
      notes: [row.projectName, row.remark],
      isVoid,
    }
  },
  // The business type comes from the kind, since the row itself does not say whether it is money
  // or goods.
  open: ({ czId }) => openDocument(busiType, czId),
  add: { refusal: '移动端赞不支持新增！' },
  flag: 'isDorefreshCustomCz',
})
