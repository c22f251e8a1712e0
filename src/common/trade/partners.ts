import type { RefreshFlag } from '@/common/page/refreshFlag'
import { $appUrl } from '@/common/request/appUrl'
import { isOfOtherStore } from '@/common/session/scope'
import type { Numeric } from '@/common/values/numbers'
import { $businessType } from './businessType'

interface Partner {
  classId: string
  className: string
  phone: string | null
  address: string | null
  remark?: string
  branchId: string
  branchName: string
  initAmt: Numeric
  prepaidAmt: Numeric
  /** What he owes now; of a supplier, what we owe him. */
  totalAmt: Numeric
  status: number
  /** His member grade: percentages of the retail and the wholesale price; `gradeStatus` 0 = in use. */
  gradeStatus: number | null
  precent: number | null
  pfPrecent: number | null
  /** Credit terms: the most he may owe, or the day of the month on which he pays. */
  maxArrears: number | null
  repaymentDate: string | number | null
}

/** A customer as lists and pickers get him. */
export interface Custom extends Partner {
  customId: string
  customCode: string
  customName: string
  /** New sales are proposed for him. */
  isDefault: number
  isWalkIn: number
  /** Whether he bought at wholesale (0) or at retail (1) last; null before his first sale. */
  lastSaleType: 0 | 1 | null
  /** Told of the walk-in customer alone: what strangers can still pay. */
  openAmt?: number
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_CustomDetail: Custom
  }
}

export interface Supplier extends Partner {
  supplierId: string
  supplierCode: string
  supplierName: string
}

/** A customer or a supplier, where either may stand; which of the names he has follows from his kind. */
export type AnyPartner = Partner & Partial<Custom & Supplier>

/**
 * The walk-in customer is many people: none of them has a last price, pays for the others or leaves money here for them.
 */
export const isWalkIn = (partner: AnyPartner | null) => partner?.isWalkIn === 1

/** What sets customers and suppliers apart where both are listed and searched alike. */
export interface PartnerKind {
  label: string
  id: 'customId' | 'supplierId'
  name: 'customName' | 'supplierName'
  balance: string
  /** What he owed, and had paid ahead, before the business was kept here. */
  opening: [owed: string, prepaid: string]
  /** What is open between him and the company. */
  debt: string
  url: string
  /** One of them, with what he owes now. */
  detail: { url: string; failed: string }
  classes: 'CustomClass' | 'SupplierClass'
  /** For his number and his pictures. */
  busiType: number
  save: string
  update: string
  /** The mark of the lists that show him. */
  flag: RefreshFlag
  /** Each belongs to the store that wrote him down: others trade with him, and leave him as he is. */
  ofStore?: true
}

/** Whether the user can change anything about a partner; his rights are a question of their own. */
export const isOthers = ({ ofStore }: PartnerKind, partner: AnyPartner) =>
  !!ofStore && isOfOtherStore(partner)

export const customKind: PartnerKind = {
  label: '客户',
  id: 'customId',
  name: 'customName',
  balance: '当前应收',
  opening: ['期初应收', '期初预收'],
  debt: '应收欠款',
  url: $appUrl.URL_CustomQuery,
  detail: { url: $appUrl.URL_CustomDetail, failed: '查询默认客户失败！' },
  classes: 'CustomClass',
  busiType: $businessType.Custom,
  save: $appUrl.URL_CustomSave,
  update: $appUrl.URL_CustomUpdate,
  flag: 'isDorefreshReceivable',
  ofStore: true,
}

export const supplierKind: PartnerKind = {
  label: '供应商',
  id: 'supplierId',
  name: 'supplierName',
  balance: '当前应付',
  opening: ['期初应付', '期初预付'],
  debt: '应付欠款',
  url: $appUrl.URL_SupplierQuery,
  detail: { url: $appUrl.URL_SupplierDetail, failed: '获取供应商详情失败！' },
  classes: 'SupplierClass',
  busiType: $businessType.Supplier,
  save: $appUrl.URL_SupplierSave,
  update: $appUrl.URL_SupplierUpdate,
  flag: 'isDorefreshPay',
}
