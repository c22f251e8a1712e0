import { choicePage } from '@/common/page/choice'
import {
  customKind,
  supplierKind,
  type AnyPartner,
  type Custom,
  type PartnerKind,
  type Supplier,
} from '@/common/trade/partners'

export const selectCustom = choicePage<Custom>('/pages/other/SelectCustom')
export const selectSupplier = choicePage<Supplier>('/pages/other/SelectSupplier')

/** Whom a document is written for, and whom documents are found by: looked up on a page of his kind. */
export interface PartnerChoice {
  kind: PartnerKind
  page: { open(): Promise<AnyPartner> }
}
export const byCustom: PartnerChoice = { kind: customKind, page: selectCustom }
export const bySupplier: PartnerChoice = { kind: supplierKind, page: selectSupplier }

/** A customer or a supplier, where either may stand. */
export const selectContact = choicePage<AnyPartner>('/pages/other/SelectContact')
