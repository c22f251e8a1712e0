import { customKind, supplierKind, type PartnerKind } from '@/common/trade/partners'

/** Whom a document is written for, or found by. He is looked up on a page that leaves its choice in a field of the caller's. */
export interface PartnerChoice {
  kind: PartnerKind
  page: string
  choice: string
}

export const byCustom: PartnerChoice = {
  kind: customKind,
  page: '/pages/other/SelectCustom',
  choice: 'customValue',
}

export const bySupplier: PartnerChoice = {
  kind: supplierKind,
  page: '/pages/other/SelectSupplier',
  choice: 'supplierValue',
}
