import type { ListKind } from '@/components/list/kind'
import { customScope } from '@/common/session/dataScope'
import { customKind, supplierKind, type AnyPartner, type PartnerKind } from '@/common/trade/partners'
import { formatBankcard } from '@/common/values/filters'
import { fixed } from '@/common/values/numbers'
import { partnerList } from './list'

/** The list out of which one partner is chosen: a tap hands him over. One who is added on the way is there at once. */
const toSelect = (kind: PartnerKind) => (choose: (partner: AnyPartner) => unknown) =>
  ({
    ...partnerList(kind),
    title: `选择${kind.label}`,
    failed: '获取列表信息失败！',
    searchHint: `编号/${kind.label}/电话`,
    card: partner => ({
      title: partner[kind.name]!,
      label: partner.phone && `电话 ${formatBankcard(partner.phone)}`,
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
  }) satisfies ListKind<AnyPartner>

/** Whoever may not write documents for others finds only his own customers. */
export const customsToSelect = (choose: (partner: AnyPartner) => unknown): ListKind<AnyPartner> => ({
  ...toSelect(customKind)(choose),
  scope: customScope,
  add: { right: 'custom.add', page: '/pages/saleModule/custom/Add' },
})

export const suppliersToSelect = (choose: (partner: AnyPartner) => unknown): ListKind<AnyPartner> => ({
  ...toSelect(supplierKind)(choose),
  scope: () => ({}),
  add: { right: 'supplier.add', page: '/pages/stockModule/supplier/Add' },
})
