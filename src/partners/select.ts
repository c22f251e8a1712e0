import { byStore } from '@/components/list/filters'
import type { ListKind } from '@/components/list/kind'
import { customScope } from '@/common/session/dataScope'
import { customKind, supplierKind, type AnyPartner, type PartnerKind } from '@/common/trade/partners'
import { checkMobile } from '@/common/values/checkMobile'
import { fixed } from '@/common/values/numbers'

/** The list out of which one partner is chosen: a tap hands him over. */
const toSelect = (kind: PartnerKind) => (choose: (partner: AnyPartner) => unknown) =>
  ({
    title: `选择${kind.label}`,
    noun: kind.label,
    url: kind.url,
    failed: '获取列表信息失败！',
    id: kind.id,
    searchHint: `编号/${kind.label}/电话`,
    period: false,
    menus: [
      {
        choices: [
          { text: '已停用', asks: { status: 1 } },
          { text: '默认状态', asks: { status: 0 } },
        ],
        standard: 1,
      },
    ],
    filters: [
      byStore,
      { label: `${kind.label}分类`, field: 'classId', tree: kind.classes },
      {
        label: '电话',
        field: 'phone',
        hint: '请输入手机号',
        type: 'tel',
        refuses: text => !checkMobile(text) && '请输入正确的电话号码',
      },
      { label: '地址', field: 'address', hint: '请输入地址' },
    ],
    card: partner => ({
      title: partner[kind.name]!,
      label: `联系电话：${partner.phone || '无'}`,
      amount: partner.totalAmt,
      caption: kind.balance,
      isVoid: partner.status === 1,
    }),
    open: partner =>
      choose({
        ...partner,
        initAmt: fixed(partner.initAmt),
        prepaidAmt: fixed(partner.prepaidAmt),
        totalAmt: fixed(partner.totalAmt),
      }),
    leavesTo: 'below',
  }) satisfies ListKind<AnyPartner>

/** Whoever may not write documents for others finds only his own customers. One who is added on the way is there at once. */
export const customsToSelect = (choose: (partner: AnyPartner) => unknown): ListKind<AnyPartner> => ({
  ...toSelect(customKind)(choose),
  scope: customScope,
  add: { right: 'custom.add', page: '/pages/saleModule/custom/Add' },
  flag: 'isDorefreshReceivable',
})

export const suppliersToSelect = (choose: (partner: AnyPartner) => unknown): ListKind<AnyPartner> => ({
  ...toSelect(supplierKind)(choose),
  scope: () => ({}),
  add: { right: 'supplier.add', page: '/pages/stockModule/supplier/Add' },
  flag: 'isDorefreshPay',
})
